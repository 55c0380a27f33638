import { watch } from 'vue'
import type { GameContext } from '../context'
import { setHtmlTextsVisible } from '../texts/HtmlTextRenderer'

export interface Pause {
  /** True if play has begun and no other screen is in front of it. */
  canPause(): boolean
  toggle(): void
  pause(): void
  resume(): void
  onControllerLost(): void
}

export function usePause(game: GameContext): Pause {
  const { store, view, options } = game
  const canPause = () => view.gameplayActive && !view.isIntroFading && !view.showGameOver && !view.showPostcard

  function pause() {
    if (!canPause()) return
    store.pauseGame()
    game.pointer.release()
    game.idle.show() // the HUD must not fade under the menu, nor right after it
  }

  function resume() {
    view.showSettings = false
    store.unpauseGame()
    game.pointer.request()
  }

  watch(
    () => !view.gameplayActive || store.isPaused || view.showPostcard || view.showGameOver,
    (isQuiet) => setHtmlTextsVisible(!isQuiet),
    {
      immediate: true,
    },
  )

  return {
    canPause,
    pause,
    resume,
    toggle() {
      if (view.showPostcard) return game.dove.handlePostcardContinue()
      if (!canPause() || game.pointer.hasJustPaused()) return
      if (!store.isPaused) return pause()
      game.pointer.stampPause()
      resume()
    },
    onControllerLost() {
      if (!options.isMultiplayer && !view.isAutoplayEnabled && !store.isPaused) pause()
    },
  }
}
