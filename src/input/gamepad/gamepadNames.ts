/** Buttons of a standard gamepad, by position: A is the bottom face button, B the right one. */
export const GAMEPAD_BUTTONS = {
  A: 0,
  B: 1,
  X: 2,
  Y: 3,
  LB: 4,
  RB: 5,
  LT: 6,
  RT: 7,
  BACK: 8,
  START: 9,
  L_STICK: 10,
  R_STICK: 11,
  DPAD_UP: 12,
  DPAD_DOWN: 13,
  DPAD_LEFT: 14,
  DPAD_RIGHT: 15,
} as const

/** Axes of a standard gamepad: x grows to the right, y towards the player. */
export const GAMEPAD_AXES = { LEFT_X: 0, LEFT_Y: 1, RIGHT_X: 2, RIGHT_Y: 3 } as const

export function firstConnectedPad(): Gamepad | null {
  const pads = navigator.getGamepads?.() ?? [] // `getGamepads` is missing on pages without a secure origin
  for (const pad of pads) if (pad?.connected) return pad
  return null
}
