import { rectangle, type Shape } from './Sculptor'

/** Steps, a hall, and a wide roof that hangs over on all sides. */
export const temple: Shape = (s, { width, depth, height }) => {
  const foot = 0.1 * height
  s.box(0, 0, width, depth, 0, foot)
  s.box(0, 0, 0.72 * width, 0.66 * depth, foot, 0.5 * height)
  s.loft([
    { y: 0.46 * height, outline: corners(width, depth) },
    { y: 0.72 * height, outline: corners(0.66 * width, 0.5 * depth) },
    { y: height, outline: corners(0.6 * width, 0.02) },
  ])
}

const corners = (width: number, depth: number) => rectangle(0, 0, width, depth)
