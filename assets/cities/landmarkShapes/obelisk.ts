/*
 * Raises a tapering, pointed shaft from a low, wider base.
 */
import { rectangle, type Shape } from './Sculptor'

export const obelisk: Shape = (s, { width, height }) => {
  s.solid()
  // At a height of 100, a width of 20 is cut to 13.
  const thick = Math.min(width, 0.13 * height)
  s.box(0, 0, 1.8 * thick, 1.8 * thick, 0, 0.12 * height)
  s.loft([
    { y: 0.12 * height, outline: rectangle(0, 0, thick, thick) },
    { y: 0.92 * height, outline: rectangle(0, 0, 0.66 * thick, 0.66 * thick) },
    { y: height, outline: rectangle(0, 0, 0.05, 0.05) },
  ])
}
