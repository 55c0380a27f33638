import { rectangle, type Shape } from './Sculptor'

/** A tower that grows narrower all the way up, or a steeple when it is slender. */
export const spire: Shape = (s, { width, depth, height }) => {
  if (height > 120) {
    s.loft([
      { y: 0, outline: rectangle(0, 0, width, depth) },
      { y: 0.78 * height, outline: rectangle(0, 0, 0.28 * width, 0.28 * depth) },
      { y: height, outline: rectangle(0, 0, 0.06 * width, 0.04 * depth) },
    ])
    return
  }
  const side = Math.min(width, depth, 0.24 * height)
  const front = depth / 2 - side / 2
  if (depth > 1.6 * side) s.gabled(0, -side / 2, width, depth - side, 0, 0.2 * height, 0.32 * height, 'z')
  s.box(0, front, side, side, 0, 0.52 * height)
  s.pyramid(0, front, 0.9 * side, 0.9 * side, 0.52 * height, height)
}
