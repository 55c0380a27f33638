import type { GameContext } from '../context'

export interface Pause {
  canPause(): boolean
  toggle(): void
  pause(): void
  resume(): void
}

export function usePause(game: GameContext): Pause {
  const { store, view } = game
  const canPause = () => view.gameplayActive && !view.isIntroFading && !view.showGameOver && !view.showPostcard

  function pause() {
    if (!canPause()) return
    store.pauseGame()
    game.pointer.release()
  }

  function resume() {
    store.unpauseGame()
    game.pointer.request()
  }

  return {
    canPause,
    pause,
    resume,
    toggle() {
      if (!canPause() || game.pointer.hasJustPaused()) return
      if (store.isPaused) {
        game.pointer.stampPause()
        resume()
      } else pause()
    },
  }
}
