import { onMounted } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import { refreshKeepAwake } from '@/state/feedback/keepAwake'
import type { GameContext } from '../context'

/** How long after the start of play a lost focus is ignored: the start itself can cause it. */
const SETTLING_MS = 1500

/** Pauses the game, or on phones only its picture, while the page is hidden or has lost the focus. */
export function useTabVisibility(game: GameContext): void {
  const { store, view, options, leaving } = game

  function settle(isInactive: boolean) {
    view.isTabInactive = isInactive
    game.clock.resync()
    game.world?.inputHandler.reset()
  }

  function leave() {
    settle(true)
    if (isMobile()) game.picture.rest('away')
    else if (
      store.autoPauseOnFocusLoss &&
      !options.isMultiplayer &&
      !view.isAutoplayEnabled &&
      !store.isPaused &&
      performance.now() - game.entry.playingSince >= SETTLING_MS
    ) {
      game.pause.pause()
    }
  }

  function comeBack() {
    settle(false)
    game.picture.wake('away')
    void refreshKeepAwake()
  }

  onMounted(() => {
    const options = { signal: leaving }
    document.addEventListener('visibilitychange', () => (document.hidden ? leave() : comeBack()), options)
    window.addEventListener('blur', leave, options)
    window.addEventListener('focus', comeBack, options)
    window.addEventListener('pageshow', comeBack, options)
  })
}
