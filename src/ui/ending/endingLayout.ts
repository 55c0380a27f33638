import { clamp } from '@/core/maths'

const { max, min, round } = Math

const STATS_MIN_SCALE = 0.85
const SLIDE_MIN_SCALE = 0.35
const PHOTO_STATS_GAP = 16
const EDGE_MARGIN = 8

/** Measured sizes in CSS pixels, before anything is scaled. */
export interface Measured {
  window: { width: number; height: number }
  /** Height of the photo's row, which is 0 without a photo, plus the title below it. */
  stack: number
  photo: number
  stats: number
  /** Distance from the window's lower edge up to the statistics. */
  statsBottom: number
}

/** Whether the birds have their place between the photo and the statistics, as on phones held upright. */
export const hasBirdsInMiddle = (width: number, height: number): boolean => width <= 600 && width < height

/**
 * Lays out the ending. The photo first rests `base` pixels below the middle. Then it makes room for the statistics: it
 * moves by `slide`, which is negative for upwards, and shrinks by `scale`. In low windows the statistics shrink too.
 */
export function layoutEnding({ window: { width, height }, stack, photo, stats, statsBottom }: Measured) {
  const base = round(clamp(0.03 * height, 8, 22))
  const target = round(clamp(0.08 * height, 44, 120)) // for the upper edge of the stack
  const top = (height - stack) / 2 + base
  let slide = clamp(target - top, -round(clamp(0.24 * height, 110, 190)), -round(clamp(0.12 * height, 70, 120)))
  let scale = width <= 400 ? 0.62 : width <= 600 ? 0.68 : 0.72
  if (hasBirdsInMiddle(width, height)) slide = target - top - (stack * (1 - scale)) / 2

  /** Lower edge of the shrunken photo before it moves by `slide`. The stack shrinks about its middle. */
  const photoBottom = () => height / 2 + base + (photo - stack / 2) * scale
  const floor = height - statsBottom
  if (photo > 0) {
    const room = floor - STATS_MIN_SCALE * stats - PHOTO_STATS_GAP
    scale = max(SLIDE_MIN_SCALE, min(scale, (room - EDGE_MARGIN) / photo))
    slide = min(slide, room - photoBottom())
    slide = max(slide, EDGE_MARGIN - height / 2 - base + (stack * scale) / 2)
  }
  slide = round(slide)

  const ceiling = photo > 0 ? photoBottom() + slide : 0
  const belowPhoto = (floor - ceiling - PHOTO_STATS_GAP) / stats
  const fitting = (floor - EDGE_MARGIN) / stats
  return { base, slide, scale, statsScale: min(1, fitting, max(min(1, belowPhoto), STATS_MIN_SCALE)) }
}
