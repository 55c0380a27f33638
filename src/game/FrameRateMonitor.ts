/** Seconds at the start that aren't measured. */
const WARM_UP = 3
/** Seconds that are measured at least. */
const WINDOW = 12
const LEAST_FRAMES = 120
const SLOW_FRAME = 1 / 30
/** Seconds from which a frame isn't counted: the page was busy with something else. */
const LONGEST_FRAME = 0.25

/** Average frames per second below which a phone is slow. */
const LEAST_RATE = 45
/** Share of slow frames from which a phone is slow. */
const MOST_SLOW_FRAMES = 0.28

export interface FrameRate {
  avgFps: number
  /** Share of the frames that took longer than `SLOW_FRAME`. */
  slowRatio: number
  isSlow: boolean
}

/** Measures the frame rate once, over the first seconds of play. Times are in seconds. */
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

  /** Adds one frame. Returns the result once when there are enough of them, else null. */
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
