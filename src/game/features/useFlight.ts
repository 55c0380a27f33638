import { isMobile } from '@/core/device/DevicePerformance'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerObject } from '@/flight/bird/PlayerObject'
import { advanceSwoop, proximityScale, settleSwoop, startSwoop } from '@/flight/swoop'
import { addFlightPoint } from '@/state/flightHistory'
import {
  updatePlayerMouseHeightOffset,
  updatePlayerPosition,
  updatePlayerRotation,
  updatePlayerVelocity,
} from '@/state/pose'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'

/** Interval at which phones update the bird's position in the store, which the HUD reads. */
const PHONE_POSE_MS = 50

export interface Flight {
  /** Scale of the bird: smaller on a phone held upright. */
  portraitScale: number
  /** Moves the bird. Call once per frame, unless the game is paused. */
  update(world: GameWorld, dt: number): void
  updateCamera(world: GameWorld, dt: number): void
  /** Extends the bird's trail. Call every second frame. */
  updateTrail(world: GameWorld): void
}

/** Moves the bird, and updates what depends on it: the city that rises in a dive, the flown path, the HUD. */
export function useFlight(game: GameContext): Flight {
  const { store, view, options } = game
  const onPhone = isMobile()
  const swoop = startSwoop()
  let lastPose = 0

  function chooseControls({ inputHandler, playerManager, allActivePigeons }: GameWorld) {
    const { autopilot } = game
    if (view.isAutoplayEnabled && !view.showGameOver && inputHandler.isManualFlightInputActive()) {
      autopilot.toggle(false)
    }
    if (!autopilot.manager.isEnabled()) {
      playerManager.setAutoplayAltitudeIntent(null)
      if (autopilot.isCooDue()) inputHandler.triggerCoo()
      return inputHandler.getInputState()
    }
    autopilot.manager.observeClueFlash(store.clueDirectionFlash)
    const wish = autopilot.manager.update(playerManager.playerObject, allActivePigeons, store.worldConfig.world)
    playerManager.setAutoplayAltitudeIntent(wish.altitudeY)
    if (wish.pressingSpace) inputHandler.triggerCoo()
    return wish
  }

  /** Raises the city in a dive, since the bird keeps its height. Pigeons and seeds are carried up a little. */
  function raiseWorld({ cityGrid, playerManager, pigeonManager, pickupManager }: GameWorld) {
    cityGrid.setSwoopOffset(swoop.raise)
    playerManager.cameraController?.setSwoopIntensity(swoop.intensity)
    pigeonManager.swoopFollowOffset = pickupManager.swoopFollowOffset = swoop.drift
  }

  function scaleBirds({ playerManager, pigeonManager, pickupManager, remotePlayerManager }: GameWorld) {
    const scale = proximityScale(swoop, playerManager)
    playerManager.setProximityScale(scale * flight.portraitScale)
    playerManager.cameraController?.setProximityScale(scale)
    pigeonManager.setProximityScale(scale)
    pickupManager.setProximityScale(scale)
    remotePlayerManager?.setProximityScale(scale)
  }

  function rest(world: GameWorld, dt: number) {
    view.isSlowLookActive = false
    if (swoop.intensity === 0) return
    settleSwoop(swoop, world.playerManager, dt)
    raiseWorld(world)
    world.pigeonManager.resetSwoopFollow()
    world.pickupManager.resetSwoopFollow()
  }

  function tellPose({ playerManager }: GameWorld, { position, rotation, velocity }: PlayerObject) {
    const now = performance.now()
    if (onPhone && now - lastPose < PHONE_POSE_MS) return
    lastPose = now
    updatePlayerPosition(store, position)
    updatePlayerRotation(store, rotation)
    updatePlayerVelocity(store, velocity)
    updatePlayerMouseHeightOffset(store, playerManager.getMouseHeightOffset())
  }

  const flight: Flight = {
    portraitScale: 1,

    update(world, dt) {
      const { playerManager } = world
      const bird = playerManager.playerObject
      playerManager.setDeltaTime(dt)
      if (!view.gameplayActive) return rest(world, dt)
      if (view.isPerched) {
        view.isSlowLookActive = false
        return game.perch.update(world, dt)
      }
      const controls = chooseControls(world)
      view.isSlowLookActive = controls.movingBackward && !game.autopilot.manager.isEnabled()
      playerManager.updatePlayer(controls)
      advanceSwoop(swoop, playerManager, controls.movingBackward, dt)
      raiseWorld(world)
      scaleBirds(world)
      game.perch.update(world, dt)
      if (!bird) return
      addFlightPoint(bird.position.x, bird.position.z, store.currentCity)
      tellPose(world, bird)
      if (options.isMultiplayer && options.gameMode === 'soulmate') world.pigeonManager.interpolateSoulmate(dt)
    },

    updateCamera({ playerManager: { cameraController } }, dt) {
      cameraController?.setIntroZoom(view.showInstructions)
      cameraController?.update(dt)
    },

    updateTrail({ playerManager, inputHandler }) {
      if (!view.gameplayActive || view.isPerched) return // no trail yet: the bird may still be moved elsewhere
      const { trailManager, playerObject } = playerManager
      const wind = playerManager.getWindInfo()
      if (wind) trailManager?.setWindBoost(wind.effect, GameConstants.WIND.MAX_EFFECT)
      trailManager?.updatePlayerTrail(playerObject, inputHandler)
    },
  }
  return flight
}
