import { gameEvents } from '@/core/EventBus'
import { SteamInputState } from '@/input/steam/SteamInputState'
import { releaseKeepAwake } from '@/state/feedback/keepAwake'
import type { GameContext } from './context'
import { setHtmlTextsVisible } from './texts/HtmlTextRenderer'

/** Ends a game, in this order. Its page listeners have ended with `leaving`; its watchers end with the component. */
export function tearDown(game: GameContext): void {
  game.loop.stop()
  setHtmlTextsVisible(true)
  void releaseKeepAwake()
  SteamInputState.destroyInstance()
  game.world = null
  game.disposables.dispose()
  gameEvents.clear()
}
