import { watch } from 'vue'
import type { Vec3 } from '@/core/cities/values'
import { materialsOf } from '@/flight/bird/skins'
import type { RoofPoint } from '@/flight/landingPlace'
import { i18n } from '@/i18n/i18n'
import { playAreaDiscoverSound } from '@/state/audio/AudioManager'
import { successFeedback } from '@/state/feedback/rumble'
import { canLand } from '@/world/roofs/Rooftops'
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'

/** How many sections farther pigeons are loaded for the view from a roof. */
const PERCH_EXTRA_LOAD_RADIUS = 2
/** How fast the bird fades: exponential rate per second. */
const FADE_RATE = 10
/** Pitch of the view above which the hint fades, in radians: a player who looks around doesn't need it. */
const HINT_FADES = 0.35
/** Pitch of the view below which the hint comes back, in radians. */
const HINT_RETURNS = 0.25

export interface Perch {
  /** Where the bird sits on a roof, in a city that no dive has raised; null in flight. */
  place: Vec3 | null
  /** Lands on the roof that is offered, or takes off again. */
  handleLandAction(): void
  /** Takes off, if the bird has landed. */
  exitPerch(): void
  /** Offers roofs for landing, and fades a bird that has landed. Call once per frame, after the bird has moved. */
  update(world: GameWorld, dt: number): void
}

/**
 * Lets the bird land on a roof. Its object stays in the air and fades, while the camera looks out from the roof's edge.
 * The dive doesn't end either: the city stays as high as it was raised.
 */
export function usePerch(game: GameContext): Perch {
  const { store, view, options } = game
  const isOffered = canLand() && options.gameMode === 'soulmate'
  let birdOpacity = 1

  /** Switches all that is different on a roof; `roof` is null for flight. */
  function settle(world: GameWorld, roof: RoofPoint | null) {
    const isPerched = roof !== null
    view.isPerched = isPerched
    world.playerManager.cameraController?.setPerch(isPerched, roof)
    world.postProcessingManager.setPerch(isPerched)
    world.pickupManager.setSeedsVisible(!isPerched && !view.gamificationHidden)
    world.planeTrails.setActive(isPerched)
    world.soulmateDove?.setHidden(isPerched)
    world.headwind.mesh.visible = !isPerched
  }

  function enterPerch(world: GameWorld) {
    const { playerManager: flight, cityGrid, inputHandler, gridSectionManager } = world
    const { playerObject: bird, _landingCandidate: roof } = flight
    if (!bird || !roof) return
    const heading = bird.rotation.y
    const edge = cityGrid.findRoofEdge(roof.x, roof.z, roof.roofY, Math.sin(heading), Math.cos(heading))
    settle(world, edge)
    perch.place = { x: edge.x, y: roof.ry, z: edge.z }
    view.showLandingPrompt = false
    world.roofHighlight.update(null)
    flight.trailManager?.clear()
    game.pointer.request()
    inputHandler.centerVirtualPointer()
    gridSectionManager.loadSectionsInRadius(store.worldConfig.grid.initialLoadRadius + PERCH_EXTRA_LOAD_RADIUS)
    discoverRoofIfNew(roof.roofId)
  }

  function exitPerch() {
    const { world } = game
    if (!world || !view.isPerched) return
    const { playerManager: flight, gridSectionManager, inputHandler } = world
    settle(world, null)
    perch.place = null
    gridSectionManager.unloadTransientSections()
    gridSectionManager.unloadSectionsBeyond(store.worldConfig.grid.unloadThreshold)
    inputHandler.consumeRollRequest() // keys pressed on the roof must not start a trick now
    inputHandler.consumeClapRequest()
    flight.triggerWingClap()
  }

  function discoverRoofIfNew(roofId: string) {
    if (store.discoveredRoofs.has(roofId)) return
    store.discoverRoof({ roofId })
    const { discoveredRoofsCount: count, totalRoofs: total } = store
    const label = i18n.global.t('landmark.rooftopDiscovered')
    void game.discoveries.showCard({ label, name: total > 0 ? `${count} / ${total}` : `${count}` })
    successFeedback()
    playAreaDiscoverSound()
    view.celebrations++
  }

  function offerRoof({ playerManager, roofHighlight, inputHandler }: GameWorld) {
    const roof = isOffered && !view.showGameOver ? playerManager.getLandingCandidate() : null
    roofHighlight.update(roof)
    view.showLandingPrompt = roof !== null
    if (roof) view.landingPad = inputHandler.getLastInputDevice() === 'gamepad' ? inputHandler.getGamepadType() : null
  }

  /** Fades the bird, and with it what blocks the view from the roof. */
  function fade({ playerManager: { playerObject }, cityGrid }: GameWorld, dt: number) {
    const target = view.isPerched ? 0 : 1
    const model = playerObject?.children[0]
    if (!model || birdOpacity === target) return
    birdOpacity += (target - birdOpacity) * (1 - Math.exp(-FADE_RATE * dt))
    if (Math.abs(target - birdOpacity) < 0.01) birdOpacity = target
    model.visible = birdOpacity > 0
    for (const material of materialsOf(model)) material.opacity = birdOpacity
    cityGrid.setPerchFade(1 - birdOpacity)
  }

  watch(
    () => store.isPaused,
    () => game.world?.inputHandler.consumePerchLookDelta(), // mouse movements in the menu must not turn the view
  )

  const perch: Perch = {
    place: null,
    exitPerch,

    handleLandAction() {
      if (view.isPerched) exitPerch()
      else if (game.world) enterPerch(game.world)
    },

    update(world, dt) {
      fade(world, dt)
      if (!view.isPerched) offerRoof(world)
      const pitch = world.playerManager.cameraController?.getPerchPitch() ?? 0
      view.perchHintFaded = pitch > (view.perchHintFaded ? HINT_RETURNS : HINT_FADES)
    },
  }
  return perch
}
