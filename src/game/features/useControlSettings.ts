/*
 * Carries the player's control and comfort settings from the store into the input handler, the
 * player manager and its camera. A setting passed to `follow` ends up both in a list that `apply`
 * replays on a new world and in a Vue watcher that forwards later changes. Two more watchers stand
 * outside that list: one for the comfort vignette, and one that chooses the Steam action set.
 */
import { watch } from 'vue'
import { isSteamBuild } from '@/core/device/platform'
import { SteamInputState } from '@/input/steam/SteamInputState'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'

export interface ControlSettings {
  /** Applies all these settings to a new world. */
  apply(world: GameWorld): void
}

/** Applies the player's settings for controls and comfort as soon as they change. */
export function useControlSettings(game: GameContext): ControlSettings {
  const { store, view } = game
  const settings: ((world: GameWorld) => void)[] = []

  // The watcher is not immediate and does nothing while there is no world, so a change made before
  // then reaches the game only through `apply`, which calls `setting()` afresh.
  function follow<T>(setting: () => T, apply: (world: GameWorld, value: T) => void) {
    settings.push((world) => apply(world, setting()))
    watch(setting, (value) => game.world && apply(game.world, value))
  }

  follow(
    () => store.controlMode,
    ({ inputHandler }, mode) => inputHandler.setControlMode(mode),
  )
  follow(
    () => store.keyBindings,
    ({ inputHandler }, keys) => inputHandler.setKeyBindings(keys),
  )
  follow(
    () => store.invertYAxis,
    ({ inputHandler }, on) => inputHandler.setInvertYAxis(on),
  )
  follow(
    () => store.invertLookY,
    ({ inputHandler }, on) => inputHandler.setInvertLookY(on),
  )
  follow(
    () => store.mouseAltitude,
    ({ inputHandler }, on) => inputHandler.setMouseAltitude(on),
  )
  follow(
    () => store.mouseTurn,
    ({ inputHandler }, on) => inputHandler.setMouseTurn(on),
  )
  follow(
    () => store.rightStickAltitude,
    ({ inputHandler }, on) => inputHandler.setRightStickAltitude(on),
  )
  // The store holds a percentage and the handler takes a factor, so 150 is passed on as 1.5.
  follow(
    () => store.lookSensitivity,
    ({ inputHandler }, percent) => inputHandler.setLookSensitivity(percent / 100),
  )
  follow(
    () => store.speakToCoo,
    // Without a microphone the setting switches itself off.
    ({ inputHandler }, on) => inputHandler.setSpeakToCoo(on, () => store.setSpeakToCoo(false)),
  )
  follow(
    () => isSteamBuild() && store.gamepadInputMode === 'steam',
    ({ inputHandler }, on) => inputHandler.setSteamInputMode(on),
  )
  follow(
    () => store.turnSensitivity,
    ({ playerManager }, percent) => playerManager.setTurnSensitivity(percent / 100),
  )
  follow(
    () => store.flightMouseLook,
    ({ playerManager }, on) => playerManager.cameraController?.setFlightLook(on),
  )
  follow(
    () => store.cameraDistance,
    ({ playerManager }, percent) => playerManager.cameraController?.setDistanceScale(percent / 100),
  )
  follow(
    () => store.reducedMotion,
    ({ playerManager }, on) => playerManager.cameraController?.setReducedMotion(on),
  )
  // Both settings lead to the same call, and `apply` does not repeat it for a new world.
  watch([() => store.reducedMotion, () => store.comfortVignette], () => game.graphics.applyComfortVignette())

  /** Tells Steam whether a menu or the flight is shown, so that it maps the right buttons. */
  watch(
    () => {
      if (!isSteamBuild() || store.gamepadInputMode !== 'steam') return null
      // Vue runs the callback only when the returned name changes, so going from the pause menu to
      // the postcard stays at 'Menu' and sends nothing to Steam.
      const isMenu = view.showInstructions || store.isPaused || view.showGameOver || view.showPostcard
      return isMenu ? 'Menu' : 'Gameplay'
    },
    (actionSet) => {
      if (!actionSet) return SteamInputState.destroyInstance()
      const steam = SteamInputState.getInstance()
      steam.start()
      steam.setActionSet(actionSet)
    },
    { immediate: true },
  )

  return {
    apply: (world) => {
      for (const apply of settings) apply(world)
    },
  }
}
