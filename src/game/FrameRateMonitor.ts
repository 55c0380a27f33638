const WARM_UP = 3
const WINDOW = 12
const LEAST_FRAMES = 120
const SLOW_FRAME = 1 / 30
/** A longer frame says that the page was busy elsewhere. */
const LONGEST_FRAME = 0.25

/** Below either, a phone is better off with fewer pixels. */
const LEAST_RATE = 45
const MOST_SLOW_FRAMES = 0.28

export interface FrameRate {
  avgFps: number
  /** Share of the frames. */
  slowRatio: number
  isSlow: boolean
}

/** Watches the first seconds of play, once. Times are seconds. */
export class FrameRateMonitor {
  active = false
  #warmUp = 0
  #seconds = 0
  #frames = 0
  #slowFrames = 0

  reset(): void {
    this.active = true
    this.#warmUp = this.#seconds = this.#frames = this.#slowFrames = 0
  }

  /** Takes one frame. Answers when it has seen enough, and then rests. */
  add(dt: number): FrameRate | null {
    if (!this.active || !(dt > 0 && dt <= LONGEST_FRAME)) return null
    if (this.#warmUp < WARM_UP) {
      this.#warmUp += dt
      return null
    }
    this.#seconds += dt
    this.#frames++
    if (dt > SLOW_FRAME) this.#slowFrames++
    if (this.#seconds < WINDOW || this.#frames < LEAST_FRAMES) return null
    this.active = false
    const avgFps = this.#frames / this.#seconds
    const slowRatio = this.#slowFrames / this.#frames
    return { avgFps, slowRatio, isSlow: avgFps < LEAST_RATE || slowRatio >= MOST_SLOW_FRAMES }
  }
}
