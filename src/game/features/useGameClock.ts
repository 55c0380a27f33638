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

export function useGameClock(game: GameContext): GameClock {
  const { store, view } = game
  const { DEFAULT_DELTA_TIME, MAX_DELTA_TIME } = GameConstants.PERFORMANCE
  let last = performance.now()
  return {
    deltaTime: DEFAULT_DELTA_TIME,
    elapsedTime: 0,

    update() {
      const now = performance.now()
      const measured = (now - last) / 1000
      last = now
      if (store.isPaused) return
      this.deltaTime = Math.min(measured, MAX_DELTA_TIME)
      if (view.gameplayActive && !view.showGameOver) this.elapsedTime += this.deltaTime
      view.playSeconds = Math.floor(this.elapsedTime)
      game.graphics.countFrame(measured)
    },

    resync() {
      last = performance.now()
      this.deltaTime = DEFAULT_DELTA_TIME
    },
  }
}
