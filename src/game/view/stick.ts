export interface Stick {
  x: number
  y: number
}

/** Pixels from the centre to the edge. */
const REACH = 50

/** A finger so many pixels from the centre: where the thumb is drawn, and how far the stick is pushed (-1..1). */
export function stickAt(x: number, y: number): { offset: Stick; stick: Stick } {
  const scale = Math.min(1, REACH / Math.hypot(x, y))
  const offset = { x: x * scale, y: y * scale }
  return { offset, stick: { x: offset.x / REACH, y: offset.y / REACH } }
}
