/*
 * Stacks plinth, pedestal, tapering shaft, capital and a rough statue, whose heights are shares of
 * the whole and meet without gaps.
 */
import type { Shape } from './Sculptor'

/** A column on a plinth, with a statue on top. */
export const column: Shape = (s, { width, height }) => {
  s.solid()
  // The smaller limit wins: 10 wide and 40 high gives 4, not 5. Half the width at most keeps the
  // pedestal, 1.7 times as thick, on the plinth.
  const thick = Math.min(0.5 * width, 0.1 * height)
  s.box(0, 0, width, width, 0, 0.06 * height)
  s.box(0, 0, 1.7 * thick, 1.7 * thick, 0.06 * height, 0.18 * height)
  s.turned(0, 0, 16, [thick, 0.18 * height], [0.84 * thick, 0.82 * height])
  s.box(0, 0, 1.4 * thick, 1.4 * thick, 0.82 * height, 0.86 * height)
  s.turned(0, 0, 16, [0.5 * thick, 0.86 * height], [0.62 * thick, 0.94 * height], [0.2 * thick, height])
}
