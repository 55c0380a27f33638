import { vi } from 'vitest'
import { fakePage } from './fakePage'
import { InputHandler } from './InputHandler'
import { playerCooSound } from './microphone/playerCooSound'

/** A game for tests, which only records what its input handler calls. */
export function fakeFlight() {
  const page = fakePage()
  const input = new InputHandler()
  const game = { showInstructions: false, isPaused: false, showGameOver: false }
  const calls: string[] = []
  const note = (name: string) => () => {
    calls.push(name)
  }
  input.setHandlers({
    onCoo: note('coo'),
    onPause: note('pause'),
    onLand: note('land'),
    onToggleAutoplay: note('autoplay'),
    onToggleLabels: note('labels'),
    onToggleUI: note('ui'),
    onControllerDisconnected: note('controller lost'),
  })
  input.registerEventListenersWithState(() => game)
  const sounding = vi.spyOn(playerCooSound, 'playing').mockReturnValue(false)
  vi.spyOn(playerCooSound, 'play').mockReturnValue(1)

  return {
    page,
    input,
    game,
    sounding,
    /** Names of the handlers that were called since the last time, in order. */
    calls: () => calls.splice(0),
    press: (code: string, repeat = false) => page.send('keydown', { code, repeat }),
    release: (code: string) => page.send('keyup', { code }),
  }
}
