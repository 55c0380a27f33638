/*
 * Sends a feather clue from the bird towards the soulmate, either on demand or when a check made
 * during play finds one due. The check measures how far the bird is from the soulmate's grid
 * section and leaves the decision to `isFeatherDue`, together with the `offers` record that lasts
 * as long as this game. Both paths write their target into one shared vector.
 */
import { Vector3 } from 'three'
import { ClueGenerator } from '../clues/ClueGenerator'
import type { GameContext } from '../context'
import { isFeatherDue, noOffers } from '../feather/offerFeather'
import type { GameWorld } from '../GameWorld'

export interface FeatherHelp {
  /** Call once per frame of play: shows a feather when one is due. */
  offer(world: GameWorld): void
  /** Shows a feather now. */
  triggerFeatherClue(): void
}

/** Shows players who have searched for long the way to the soulmate now and then, by a feather. */
export function useFeather(game: GameContext): FeatherHelp {
  const { store, view, options, clock } = game
  const offers = noOffers()
  const goal = new Vector3()

  function triggerFeatherClue() {
    const { playerManager, gridSectionManager, featherClue } = game.world ?? {}
    const bird = playerManager?.playerObject
    if (!bird || !featherClue || !store.soulmateGridSection) return
    const soulmate = gridSectionManager?.chosenPigeon
    // The pigeon's own position is used once there is one; until then the middle of its section
    // serves as the goal.
    if (soulmate) goal.copy(soulmate.position)
    else middleOfItsSection(bird.position.y)
    featherClue.trigger(bird.position, goal)
  }

  function middleOfItsSection(height: number) {
    const { pointWidth } = store.worldConfig.grid
    const { x, z } = store.soulmateGridSection ?? { x: 0, z: 0 }
    // Adding half a section leads from its corner to its middle: index 2 with a width of 100 gives
    // 250.
    goal.set((x + 0.5) * pointWidth, height, (z + 0.5) * pointWidth)
  }

  return {
    triggerFeatherClue,
    offer({ playerManager: { playerObject: bird } }) {
      const now = performance.now()
      if (now < offers.nextCheckAt) return
      const isSearching = store.cluesEnabled && !store.hasFoundSoulmate && store.soulmateGridSection
      const isSteering = !view.isAutoplayEnabled && !view.isPerched
      if (!bird || !isSearching || !isSteering || options.isMultiplayer) return
      // With the goal at the bird's height the distance is purely horizontal, and it is counted in
      // section widths.
      middleOfItsSection(bird.position.y)
      const distance = goal.distanceTo(bird.position) / store.worldConfig.grid.pointWidth
      const isGettingWarmer = () => ClueGenerator.getDistanceTrend(distance) === 'warmer'
      const seeker = { now, playSeconds: clock.elapsedTime, distance, store, isGettingWarmer }
      if (isFeatherDue(offers, seeker)) triggerFeatherClue()
    },
  }
}
