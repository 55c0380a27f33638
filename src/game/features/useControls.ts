import type { GameStateRecord, InputDevice } from '@/input/heldControls'
import type { InputHandler } from '@/input/InputHandler'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'

export interface Controls {
  /** State of the game that input devices check before they steer the bird. */
  readonly gameState: GameStateRecord
  /** Reads the input devices. Call once per frame, even while paused. */
  update(world: GameWorld): void
}

export function useControls(game: GameContext): Controls {
  const { store, view } = game
  let lastDevice: InputDevice = 'keyboard'
  const gameState = {
    /** True until play begins: during the briefing and the intro map, and while the world is being built. */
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

  /** Locks the mouse pointer when the player changes to a gamepad. */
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
      if (inputHandler.inputState.movingForward) pigeonManager?.markForwardKeyUsed() // stops the hint about it
      if (inputHandler.isMovementInputActive()) game.tutorial.onPlayerMoved()
      game.idle.noticeHeldInput()
    },
  }
}
