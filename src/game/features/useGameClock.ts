import { GameConstants } from '@/core/GameConstants'
import type { GameContext } from '../context'

export interface GameClock {
  /** Seconds of the current frame, capped. */
  deltaTime: number
  /** Seconds played. */
  elapsedTime: number
  /** Once a frame, before anything else of it. */
  update(): void
  /** The next frame counts from now: nobody played through a stall. */
  resync(): void
}

export function useGameClock({ store, view }: GameContext): GameClock {
  const { DEFAULT_DELTA_TIME, MAX_DELTA_TIME } = GameConstants.PERFORMANCE
  let last = performance.now()
  return {
    deltaTime: DEFAULT_DELTA_TIME,
    elapsedTime: 0,

    update() {
      const now = performance.now()
      if (!store.isPaused) {
        this.deltaTime = Math.min((now - last) / 1000, MAX_DELTA_TIME)
        if (!view.showGameOver) this.elapsedTime += this.deltaTime
        view.playSeconds = Math.floor(this.elapsedTime)
      }
      last = now
    },

    resync() {
      last = performance.now()
      this.deltaTime = DEFAULT_DELTA_TIME
    },
  }
}
