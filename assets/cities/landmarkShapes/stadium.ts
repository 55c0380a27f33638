import { ellipse, type Shape } from './Sculptor'

/** Stands around a field, open in the middle. */
export const stadium: Shape = (s, { width, depth, height }) => {
  const ring = (share: number, y: number) => ({ y, outline: ellipse(0, 0, width * share, depth * share, 32) })
  s.loft([ring(0.96, 0), ring(1, 0.8 * height), ring(0.94, height), ring(0.66, 0.86 * height), ring(0.55, 0.4)])
}
