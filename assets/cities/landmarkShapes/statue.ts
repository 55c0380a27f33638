/*
 * Stacks a plinth of 0.45 of the height and a figure on it, and ignores the landmark's depth.
 */
import type { Shape } from './Sculptor'

/** A figure on a plinth, with one arm raised. */
export const statue: Shape = (s, { width, height }) => {
  s.solid()
  const foot = 0.45 * height
  const tall = height - foot
  s.box(0, 0, width, width, 0, 0.15 * foot)
  s.box(0, 0, 0.7 * width, 0.7 * width, 0.15 * foot, foot)
  s.turned(
    0,
    0,
    16,
    [0.34 * tall, foot],
    [0.22 * tall, foot + 0.5 * tall],
    [0.3 * tall, foot + 0.74 * tall],
    [0.1 * tall, foot + 0.8 * tall],
  )
  s.dome(0, 0, 0.16 * tall, foot + 0.86 * tall, 0.09 * tall, 8)
  // The hand sets the full height; the head ends at 0.95 of the figure.
  s.beam([0.12 * tall, foot + 0.7 * tall, 0], [0.26 * tall, height, 0.06 * tall], 0.07 * tall)
}
