import { clamp } from '@/core/maths'

const { max, min, round } = Math

const STATS_MIN_SCALE = 0.85
const SLIDE_MIN_SCALE = 0.35
const PHOTO_STATS_GAP = 16
const EDGE_MARGIN = 8

/** Unscaled heights in CSS pixels. */
export interface Measured {
  window: { width: number; height: number }
  /** The photo row, 0 without one, and the title below it. */
  stack: number
  photo: number
  stats: number
  /** From the window's lower edge up to the statistics. */
  statsBottom: number
}

/**
 * The photo rests a little below the middle, then makes room: it rises by `slide` and shrinks, so that it stands above the
 * statistics. These shrink too where the window is low.
 */
export function layoutEnding({ window: { width, height }, stack, photo, stats, statsBottom }: Measured) {
  const base = round(clamp(0.03 * height, 8, 22))
  const target = round(clamp(0.08 * height, 44, 120)) // of the stack's upper edge
  const top = (height - stack) / 2 + base
  let slide = clamp(target - top, -round(clamp(0.24 * height, 110, 190)), -round(clamp(0.12 * height, 70, 120)))
  let scale = width <= 400 ? 0.62 : width <= 600 ? 0.68 : 0.72

  /** Where the photo's lower edge is before the slide. The stack shrinks about its middle. */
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
