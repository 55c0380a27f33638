import { Color } from 'three'
import { screenColor } from './screenColor'

/** Of what is left of the way, for each sixtieth of a second. */
const SPEED = 0.003
/** So near to its aim the colour looks for another one. */
const ARRIVED = 0.01

/** A colour that wanders from one tone to the next, so slowly that nobody sees it move. */
export class SkyDrift {
  /** As the screen shows it: the tones are so dark that their linear values hardly differ. */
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
