import { GameConstants } from '@/core/GameConstants'
import type { GameContext } from '../context'

export interface GameClock {
  /** Duration of the current frame in seconds, capped. */
  deltaTime: number
  /** Time of play in seconds. */
  elapsedTime: number
  /** Call once per frame, before everything else. */
  update(): void
  /** Measures the next frame from now, so that a long interruption doesn't count as play. */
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
