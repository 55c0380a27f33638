import { Surface } from './Surface'
import { mirrored } from './skeleton'

type Part = (surface: Surface) => void

/** A bird bound to the skeleton. Its right side is the mirror image of the left one. */
export function wholeBird(middle: readonly Part[], left: readonly Part[]): Surface {
  const bird = new Surface()
  for (const add of middle) add(bird)
  const side = new Surface()
  for (const add of left) add(side)
  bird.add(side)
  bird.mirror(side, mirrored)
  return bird
}
