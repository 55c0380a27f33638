/** A star of the briefing's sky, at an angle and distance from the middle of the window. Lengths are CSS pixels. */
export interface Star {
  angle: number
  /** Distance from the middle while the stars rest. */
  distance: number
  speed: number
  size: number
}

const DOT = 2.5
const LONGEST_STREAK = 350
/** How far the stars turn with the globe: 0 is not at all, 1 as far as the globe. */
const TURN_SHARE = 0.3

export const createStars = (count: number, reach: number): Star[] =>
  Array.from({ length: count }, () => ({
    angle: Math.random() * 2 * Math.PI,
    distance: Math.random() * reach,
    speed: 0.75 + 0.5 * Math.random(),
    size: 0.5 + 0.5 * Math.random(),
  }))

/**
 * Draws the stars at rest, except those behind the globe. `hidden` is the globe's radius, `turn` its angle in radians.
 */
export function drawStars(context: CanvasRenderingContext2D, stars: Star[], hidden: number, turn: number): void {
  for (const { angle, distance, size } of stars) {
    if (distance < hidden + 10) continue
    const a = angle + TURN_SHARE * turn
    drawDot(context, Math.cos(a) * distance, Math.sin(a) * distance, size)
  }
}

/**
 * Draws the stars while they shoot outwards, ever faster. `share` is the progress from 0 to 1, `reach` the distance
 * from the middle to beyond the corners.
 */
export function drawWarp(
  context: CanvasRenderingContext2D,
  stars: Star[],
  hidden: number,
  turn: number,
  share: number,
  reach: number,
): void {
  const eased = share === 0 ? 0 : 2 ** (10 * share - 10)
  for (const { angle, distance, speed, size } of stars) {
    const head = distance + 2.5 * reach * eased * speed
    if (head < hidden) continue
    const x = Math.cos(angle + TURN_SHARE * turn)
    const y = Math.sin(angle + TURN_SHARE * turn)
    const tail = Math.max(hidden, head - LONGEST_STREAK * eased * speed)
    if (head - tail > 2) {
      const ink = context.createLinearGradient(x * tail, y * tail, x * head, y * head)
      ink.addColorStop(0, 'rgb(0 0 0 / 0)')
      ink.addColorStop(0.4, 'rgb(0 0 0 / 0.5)')
      ink.addColorStop(1, 'black')
      context.strokeStyle = ink
      context.lineWidth = Math.max(1, 1.5 * size)
      context.beginPath()
      context.moveTo(x * tail, y * tail)
      context.lineTo(x * head, y * head)
      context.stroke()
    }
    drawDot(context, x * head, y * head, size)
  }
}

function drawDot(context: CanvasRenderingContext2D, x: number, y: number, size: number): void {
  context.fillStyle = 'black'
  context.fillRect(x - (DOT * size) / 2, y - (DOT * size) / 2, DOT * size, DOT * size)
}
