import type { PigeonScreenPose } from '@/ui/intro/screenPose'

/** Distance of the camera from the globe's middle, in units of the globe's scene. */
export const CAMERA_DISTANCE = 3.5
/** Vertical field of view of the globe's camera, in degrees. */
export const FIELD_OF_VIEW = 45
const HALF_HEIGHT = Math.tan((FIELD_OF_VIEW * Math.PI) / 360)

/** Units of the globe's scene per unit of the bird's model. */
const MODEL_SCALE = 0.025
const REST_Z = 0.3
const LEAVE_TIME = 0.55

/** Where the bird flies when a game begins: `x` and `y` as shares of the window, the size in CSS pixels. */
export interface Goal {
  readonly x: number
  readonly y: number
  readonly sizePx: number
}

/** Where the bird flies before a saved game: to the place where the game's own bird then appears on a white page. */
export const birdOnWhite = (): Goal => ({ x: 0.5, y: 0.57, sizePx: 0.31 * innerHeight })

const easeInOut = (t: number) => (t < 0.5 ? 2 * t * t : 1 - (2 - 2 * t) ** 2 / 2)

/**
 * Writes into `pose` how the bird hovers in front of the globe, `seconds` after it has appeared. Once a game begins it
 * flies to `goal`: `leaving` counts the seconds since then, and is 0 before. `picture` is the globe's canvas on the
 * page.
 */
export function hover(
  pose: PigeonScreenPose,
  picture: { left: number; top: number; width: number; height: number },
  modelSize: number,
  seconds: number,
  leaving: number,
  goal: Goal,
): void {
  const x = 0.15 * Math.sin(0.4 * seconds)
  const y = 0.1 * Math.sin(0.6 * seconds) + 0.05 * Math.cos(0.3 * seconds)
  const z = REST_Z + 0.08 * Math.sin(0.25 * seconds)
  const ahead = CAMERA_DISTANCE - z
  const half = HALF_HEIGHT * ahead
  const away = easeInOut(Math.min(1, leaving / LEAVE_TIME))
  const towards = (from: number, to: number) => from + (to - from) * away

  pose.x = towards(picture.left + (x / half + 1) * (picture.width / 2), goal.x * innerWidth)
  pose.y = towards(picture.top + (1 - y / half) * (picture.height / 2), goal.y * innerHeight)
  const distance = Math.hypot(x, y, ahead)
  pose.sizePx = towards(((modelSize * MODEL_SCALE) / (2 * HALF_HEIGHT * distance)) * picture.height, goal.sizePx)
  pose.bank = 0.08 * Math.cos(0.4 * seconds) * (1 - away)
}
