import { GameConstants } from '@/core/GameConstants'
import { AutoplayManager } from '@/flight/AutoplayManager'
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

export interface Flight {
  readonly autopilot: AutoplayManager
  /** Once a frame, unless the game is paused. */
  update(world: GameWorld): void
  updateCamera(world: GameWorld): void
  /** Every second frame. */
  updateTrail(world: GameWorld): void
}

/** The bird's own step, and all that follows from it: the city that rises in a dive, the path flown, the pose that others read. */
export function useFlight(game: GameContext): Flight {
  const { store, view, clock } = game
  const swoop = startSwoop()
  const autopilot = new AutoplayManager()

  function raiseWorld(world: GameWorld) {
    const { pigeonManager, pickupManager, remotePlayerManager, playerManager, cityGrid } = world
    cityGrid.setSwoopOffset(swoop.raise)
    if (pigeonManager) pigeonManager.swoopFollowOffset = swoop.drift
    if (pickupManager) pickupManager.swoopFollowOffset = swoop.drift
    if (remotePlayerManager) remotePlayerManager.citySwoopOffset = swoop.raise
    playerManager.cameraController?.setSwoopIntensity(swoop.intensity)
  }

  function scaleBirds(world: GameWorld) {
    const scale = proximityScale(swoop, world.playerManager)
    world.playerManager.setProximityScale(scale)
    world.playerManager.cameraController?.setProximityScale(scale)
    world.pigeonManager?.setProximityScale(scale)
    world.pickupManager?.setProximityScale(scale)
    world.remotePlayerManager?.setProximityScale(scale)
  }

  function chooseControls({ inputHandler, playerManager, allActivePigeons }: GameWorld) {
    if (autopilot.isEnabled()) {
      autopilot.observeClueFlash(store.clueDirectionFlash)
      const wish = autopilot.update(playerManager.playerObject, allActivePigeons, store.worldConfig.world)
      playerManager.setAutoplayAltitudeIntent(wish.altitudeY)
      return wish
    }
    playerManager.setAutoplayAltitudeIntent(null)
    return inputHandler.getInputState()
  }

  return {
    autopilot,

    update(world) {
      const { playerManager, inputHandler } = world
      const dt = clock.deltaTime
      playerManager.setDeltaTime(dt)
      if (!view.gameplayActive) {
        view.isSlowLookActive = false
        if (swoop.intensity > 0) {
          settleSwoop(swoop, playerManager, dt)
          world.pigeonManager?.resetSwoopFollow()
          world.pickupManager?.resetSwoopFollow()
          raiseWorld(world)
        }
        return
      }
      const controls = chooseControls(world)
      const braking = controls.movingBackward
      view.isSlowLookActive = braking && !autopilot.isEnabled()
      if (autopilot.isEnabled() && controls.pressingSpace) inputHandler.triggerCoo()

      playerManager.updatePlayer(controls)
      advanceSwoop(swoop, playerManager, braking, dt)
      raiseWorld(world)
      scaleBirds(world)

      const bird = playerManager.playerObject
      if (!bird) return
      addFlightPoint(bird.position.x, bird.position.z, store.currentCity)
      updatePlayerPosition(store, bird.position)
      updatePlayerRotation(store, bird.rotation)
      updatePlayerVelocity(store, bird.velocity)
      updatePlayerMouseHeightOffset(store, playerManager.getMouseHeightOffset())
    },

    updateCamera({ playerManager: { cameraController } }) {
      cameraController?.setIntroZoom(view.showInstructions)
      cameraController?.update(clock.deltaTime)
    },

    updateTrail({ playerManager, inputHandler }) {
      const { trailManager, playerObject } = playerManager
      const wind = playerManager.getWindInfo()
      if (wind) trailManager?.setWindBoost(wind.effect, GameConstants.WIND.MAX_EFFECT)
      trailManager?.updatePlayerTrail(playerObject, inputHandler)
    },
  }
}
