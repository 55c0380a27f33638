import { onMounted } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import { refreshKeepAwake } from '@/state/feedback/keepAwake'
import type { GameContext } from '../context'

/** A focus that is lost so soon was lost by the start itself. */
const SETTLING_MS = 1500

/** Nobody flies while the player looks elsewhere. */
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
