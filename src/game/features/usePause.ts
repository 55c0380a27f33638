import { watch } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import type { GameContext } from '../context'
import { fitRenderer, screenPixelRatio } from '../stage'
import { setHtmlTextsVisible } from '../texts/HtmlTextRenderer'

export interface Pause {
  /** Play has begun, and nothing else is in front of it. */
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
    game.idle.show() // nothing fades under the menu, nor right after it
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
  if (isMobile()) watch(() => store.isPaused && view.gameplayActive, savePhoneMemory, { flush: 'post' })

  /** The map in the pause menu needs the memory that the picture of the world takes. */
  function savePhoneMemory(isPaused: boolean) {
    if (!game.world) return
    const { renderer, camera, windowManager, postProcessingManager: effects } = game.world
    if (isPaused) {
      windowManager.stopListening()
      renderer.setPixelRatio(1)
      renderer.setSize(8, 8, false)
      effects.setSize(8, 8, 1)
      return
    }
    fitRenderer(renderer)
    effects.setSize(innerWidth, innerHeight, screenPixelRatio())
    camera.aspect = innerWidth / innerHeight
    camera.updateProjectionMatrix()
    windowManager.startListening()
  }

  return {
    canPause,
    pause,
    resume,
    toggle() {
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
