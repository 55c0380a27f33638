import type { GameStateRecord, InputDevice } from '@/input/heldControls'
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
    get showInstructions() {
      return view.showInstructions
    },
    get isPaused() {
      return store.isPaused
    },
    get showGameOver() {
      return view.showGameOver
    },
  }

  /** Whoever picks up the pad does not need the mouse pointer. */
  function noticeGamepad(device: InputDevice) {
    const isNew = device === 'gamepad' && lastDevice !== 'gamepad'
    lastDevice = device
    if (isNew && !store.isPaused && !view.showInstructions && !view.showGameOver) game.pointer.request()
  }

  return {
    gameState,
    update({ inputHandler, pigeonManager }) {
      inputHandler.updateGamepadState(gameState)
      noticeGamepad(inputHandler.getLastInputDevice())
      inputHandler.updateFlightLookIdle()
      inputHandler.updateKeyboardFlightIntent()
      inputHandler.updateScrollAltitude()
      if (inputHandler.inputState.movingForward) pigeonManager?.markForwardKeyUsed() // no need for a hint
      if (inputHandler.isMovementInputActive()) game.tutorial.onPlayerMoved()
      game.idle.noticeHeldInput()
    },
  }
}
