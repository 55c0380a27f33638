import { Color } from 'three'
import { screenColor } from './screenColor'

/** Share of the remaining way that the colour moves in a sixtieth of a second. */
const SPEED = 0.003
/** Distance to its target at which the colour chooses another target. */
const ARRIVED = 0.01

/** A colour that wanders from one tone to the next, so slowly that nobody sees it move. */
export class SkyDrift {
  /** The present colour in sRGB values: linear values of such dark tones would hardly differ. */
  readonly color = new Color()
  readonly #target = new Color()
  #tones: readonly string[] = []

  begin(color: string, tones: readonly string[]): void {
    screenColor(this.color, color)
    this.#tones = tones
    this.#choose()
  }

  step(dt: number): void {
    const { color } = this
    const { r, g, b } = this.#target
    if (Math.hypot(r - color.r, g - color.g, b - color.b) < ARRIVED) this.#choose()
    else color.lerp(this.#target, Math.min(1, SPEED * dt * 60))
  }

  #choose(): void {
    screenColor(this.#target, this.#tones[Math.floor(Math.random() * this.#tones.length)])
  }
}
