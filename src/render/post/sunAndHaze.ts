import { type Camera, MathUtils, Vector2, Vector3 } from 'three'

const { clamp } = MathUtils

/** Position and visibility of the sun's glow in the picture. */
export interface SunGlow {
  /** Screen coordinates from 0 to 1, starting at the bottom left. */
  readonly at: Vector2
  /** 0: the sun is in front of the camera, 1: behind it. */
  behind: number
}

export const startSunGlow = (): SunGlow => ({ at: new Vector2(0.5, 0.65), behind: 0 })

const seen = new Vector3()

/**
 * Updates the glow for a frame. It follows the camera with a delay and wanders a little. `sun` is the sun's direction,
 * `time` is in seconds.
 */
export function followSun(glow: SunGlow, sun: Vector3, camera: Camera, time: number): void {
  const { x: right, y: up, z: back } = seen.copy(sun).transformDirection(camera.matrixWorldInverse)
  const x = clamp(0.5 + 0.55 * right + 0.35 * Math.sin(0.015 * time), 0.05, 0.95)
  const y = clamp(0.5 + 0.55 * up + 0.2 * Math.cos(0.011 * time), 0.25, 0.9)
  glow.at.x += (x - glow.at.x) * 0.12
  glow.at.y += (y - glow.at.y) * 0.12
  const behind = back > -0.1 ? clamp(1 + 10 * back, 0, 1) : 0
  glow.behind += (behind - glow.behind) * 0.06
}

/** Strength of the blur near a perching bird. It changes smoothly within about a second. */
export class PerchHaze {
  amount = 0
  target = 0
  #lastTime = 0 // s

  update(time: number): number {
    const dt = this.#lastTime ? Math.min(0.1, time - this.#lastTime) : 0
    this.#lastTime = time
    this.amount += (this.target - this.amount) * (1 - Math.exp(-4 * dt))
    return this.amount
  }
}
