import type { GameStateRecord, InputDevice } from '@/input/heldControls'
import type { InputHandler } from '@/input/InputHandler'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'

export interface Controls {
  /** What the input devices ask before they fly. */
  readonly gameState: GameStateRecord
  /** Once a frame, paused or not. */
  update(world: GameWorld): void
}

export function useControls(game: GameContext): Controls {
  const { store, view } = game
  let lastDevice: InputDevice = 'keyboard'
  const gameState = {
    /** The briefing, the intro map, a world in the making: play has not begun. */
    get showInstructions() {
      return !view.gameplayActive
    },
    get isPaused() {
      return store.isPaused
    },
    get showGameOver() {
      return view.showGameOver
    },
  }

  /** Whoever picks up the pad does not need the mouse pointer. */
  function noticeGamepad(input: InputHandler) {
    const device = input.getLastInputDevice()
    if (device === 'gamepad' && lastDevice !== device && input.shouldProcessInput(gameState)) game.pointer.request()
    lastDevice = device
  }

  return {
    gameState,
    update({ inputHandler, pigeonManager }) {
      inputHandler.updateGamepadState(gameState)
      noticeGamepad(inputHandler)
      inputHandler.updateFlightLookIdle()
      inputHandler.updateKeyboardFlightIntent()
      inputHandler.updateScrollAltitude()
      if (inputHandler.inputState.movingForward) pigeonManager?.markForwardKeyUsed() // no need for a hint
      if (inputHandler.isMovementInputActive()) game.tutorial.onPlayerMoved()
      game.idle.noticeHeldInput()
    },
  }
}
