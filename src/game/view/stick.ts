export interface Stick {
  x: number
  y: number
}

/** Distance from the centre of the joystick to its edge, in pixels. */
const REACH = 50

/** For a finger at this distance from the centre, in pixels: offset of the drawn thumb, and the input from -1 to 1. */
export function stickAt(x: number, y: number): { offset: Stick; stick: Stick } {
  const scale = Math.min(1, REACH / Math.hypot(x, y))
  const offset = { x: x * scale, y: y * scale }
  return { offset, stick: { x: offset.x / REACH, y: offset.y / REACH } }
}
