import { Surface } from './Surface'
import { mirrored } from './skeleton'

type Part = (surface: Surface) => void

/** Builds a bird from parts in its middle and parts on its left, which are mirrored to the right. */
export function wholeBird(middle: readonly Part[], left: readonly Part[]): Surface {
  const bird = new Surface()
  for (const add of middle) add(bird)
  const side = new Surface()
  for (const add of left) add(side)
  bird.add(side)
  bird.mirror(side, mirrored)
  return bird
}
