/** Movement of a clue over the screen, in CSS pixels. */
export interface ClueDrift {
  x: number
  y: number
  /** Horizontal speed after the clue has left its pigeon, in pixels per frame. */
  velocityX: number
  /** Vertical speed after the clue has left its pigeon, in pixels per frame. */
  velocityY: number
  scale: number
  readonly largestScale: number
  /** When the clue left its pigeon, in milliseconds; null while it follows the pigeon. */
  detachedAt: number | null
  isPlaced: boolean
}

interface Box {
  width: number
  height: number
}

/** Share of the window at each edge in which a clue leaves its pigeon, so that it stays readable. */
const OUTER_SHARE = 0.15
const MARGIN = 8
const FADE_MS = 1500

export const newDrift = (largestScale = 1.4): ClueDrift => ({
  x: 0,
  y: 0,
  velocityX: 0,
  velocityY: 0,
  scale: 1,
  largestScale,
  detachedAt: null,
  isPlaced: false,
})

/** Moves the clue with its pigeon. `point` is where the pigeon is on the screen, null when it is out of sight. */
export function followPigeon(drift: ClueDrift, point: { x: number; y: number } | null, window: Box, now: number): void {
  if (drift.detachedAt !== null) return
  if (!point) {
    drift.detachedAt = now
    return
  }
  const { x, y } = drift.isPlaced ? drift : point
  drift.x = point.x
  drift.y = point.y
  drift.isPlaced = true
  const isOuter = (at: number, size: number) => at < OUTER_SHARE * size || at > (1 - OUTER_SHARE) * size
  if (!isOuter(point.x, window.width) && !isOuter(point.y, window.height)) return
  drift.detachedAt = now
  drift.velocityX = 0.3 * (point.x - x)
  drift.velocityY = 0.3 * (point.y - y)
}

/** Moves a clue that has left its pigeon: slower and slower, while it grows. */
export function glide(drift: ClueDrift, dt: number): void {
  if (drift.detachedAt === null) return
  drift.velocityX *= 0.95
  drift.velocityY *= 0.95
  drift.x += drift.velocityX
  drift.y += drift.velocityY
  drift.scale = Math.min(drift.largestScale, drift.scale + 0.02 * dt)
}

export function keepInside(drift: ClueDrift, text: Box, window: Box): void {
  const keep = (at: number, size: number, room: number) => {
    const edge = (size * drift.scale) / 2 + MARGIN
    return Math.min(room - edge, Math.max(edge, at))
  }
  drift.x = keep(drift.x, text.width, window.width)
  drift.y = keep(drift.y, text.height, window.height)
}

/** Opacity of a clue: 1 while it follows its pigeon, then falling to 0. */
export const driftOpacity = ({ detachedAt }: ClueDrift, now: number): number =>
  detachedAt === null ? 1 : Math.max(0, 1 - (now - detachedAt) / FADE_MS)
