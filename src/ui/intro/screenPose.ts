/** Pose of the pigeon that flies in front of the screens. */
export interface PigeonScreenPose {
  /** CSS pixels from the window's top left corner. */
  x: number
  y: number
  /** CSS pixels along the longest side of the bird. */
  sizePx: number
  /** Tilt to one side, in radians. */
  bank: number
  /** Tilt of the head upwards, in radians. */
  pitch: number
  /** Opacity from 0 to 1. */
  opacity: number
}

/**
 * Where the bird passes from the globe to the intro map: `x` and `y` as shares of the window, the size in CSS pixels.
 */
export const HAND_OVER = {
  x: 0.5,
  y: 0.4,
  /** Size of the bird, which grows with the window. */
  get sizePx(): number {
    return Math.max(150, 0.18 * Math.min(innerWidth, innerHeight))
  },
} as const
