import { Howl, Howler, type HowlOptions } from 'howler'

/**
 * Whether nothing may be heard, because the player of a phone or tablet has left the page: it would go on in a pocket.
 * Computers play on: their players wait for others in another tab, and hear them join.
 */
export const isPutAway = (): boolean => document.hidden && matchMedia('(pointer: coarse)').matches

/** Music or wind. Once started it plays whenever the browser allows it, and pauses while the page is put away. */
export class LongSound extends Howl {
  readonly #isStreamed: boolean
  /** Whether it was told to play, and has neither begun nor been refused yet. A second call would play it twice. */
  #isStarting = false

  constructor(options: HowlOptions) {
    super(options)
    this.#isStreamed = options.html5 ?? false
  }

  start(): this {
    const settle = () => void this.settle()
    this.on('load', settle)
    this.on('unlock', settle) // after the first click or touch: until then browsers refuse sound
    this.on('playerror', () => {
      this.#isStarting = false
    })
    this.on('play', () => {
      this.#isStarting = false
      settle()
    })
    settle()
    return this
  }

  /** Plays or pauses the sound, as it should be now. Call it when the page is put away or comes back. */
  async settle(): Promise<void> {
    const isSettled = () => this.state() !== 'loaded' || this.playing() !== isPutAway()
    if (this.#isStarting || isSettled()) return
    if (this.playing()) {
      this.pause()
      return
    }
    this.#isStarting = true
    // Howler waits for the first click, too, but then plays even if the page has been put away.
    if (!this.#isStreamed) await Howler.ctx?.resume().catch(() => {})
    if (isSettled()) this.#isStarting = false
    else this.play()
  }
}
