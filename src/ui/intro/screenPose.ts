/** The pigeon that flies in front of the screens. */
export interface PigeonScreenPose {
  /** CSS pixels from the window's top left corner. */
  x: number
  y: number
  /** CSS pixels along the longest side of the bird. */
  sizePx: number
  /** Radians: over to one side, and the head up. */
  bank: number
  pitch: number
  /** 0 to 1. */
  opacity: number
}

/** Where the globe leaves the bird, and the map finds it: shares of the window, and CSS pixels. */
export const HAND_OVER = {
  x: 0.5,
  y: 0.4,
  /** Larger in a large window. */
  get sizePx(): number {
    return Math.max(150, 0.18 * Math.min(innerWidth, innerHeight))
  },
} as const
