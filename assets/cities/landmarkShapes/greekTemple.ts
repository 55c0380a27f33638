/*
 * Stacks a stepped base, an inner block ringed by columns, and a gable, which meet at the shared
 * heights `steps` and `beam`.
 */
import { colonnade, sides } from './parts'
import type { Shape } from './Sculptor'

/** A temple with columns on all sides under one long gable. */
export const greekTemple: Shape = (s, { width, depth, height }) => {
  s.solid()
  const steps = 0.1 * height
  const gable = 0.15 * width
  const beam = height - gable - 0.1 * height
  const thick = Math.min(2.2, 0.05 * width)
  s.hipped(0, 0, width, depth, 0, 0.2 * steps, steps, 0.06 * width)
  const [x, z] = [0.42 * width, depth / 2 - 0.08 * width]
  s.box(0, 0, 1.5 * x, 2 * z - 0.24 * width, steps, beam)
  // Keeps the long rows roughly 4.4 column widths apart, with 4 as the least count. At a width of
  // 20 and a depth of 50, `z` is 23.4 and `thick` is 1, which gives 11.
  const along = Math.max(4, Math.round(z / 2.2 / thick))
  for (const side of sides) {
    colonnade(s, [-x, side * z], [x, side * z], 8, thick, steps, beam)
    colonnade(s, [side * x, -z], [side * x, z], along, thick, steps, beam)
  }
  s.gabled(0, 0, 2 * x + 1.6 * thick, 2 * z + 1.6 * thick, beam, height - gable, height, 'z')
}
