import { rectangle, type Shape } from './Sculptor'

/** A tower with a broader foot, and a top a little narrower than its shaft. */
export const tower: Shape = (s, { width, depth, height }) => {
  const outline = (share: number) => rectangle(0, 0, width * share, depth * share)
  const foot = Math.min(12, 0.12 * height)
  s.prism(outline(1), 0, foot)
  s.prism(outline(0.9), foot, 0.92 * height)
  s.prism(outline(0.72), 0.92 * height, height)
}
