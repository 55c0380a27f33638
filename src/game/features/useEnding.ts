import type { Object3D } from 'three'
import { appBus } from '@/core/appBus'
import { heavyFeedback } from '@/state/feedback/rumble'
import type { GameContext } from '../context'
import { achievementsOf, clueMode } from '../ending/record'
import { captureSnapshot } from '../ending/snapshot'

export interface Ending {
  /** Call when the soulmate has been found, by this player or in a game with others by another one. */
  handleSoulmateFound(finder?: { isLocalFinder: boolean }): void
  /** Opens the screen of the ending while the bird flies on by itself. `isEarned`: this player has earned it. */
  celebrate(isEarned: boolean): void
  takeSnapshot(other?: Object3D | null): Promise<void>
  /** Closes the screen of the ending: the player flies on. */
  handleContinueGame(): void
}

export function useEnding(game: GameContext): Ending {
  const { store, view, options, leaving, disposables } = game
  let wasEarned = false

  async function takeSnapshot(other?: Object3D | null) {
    if (!game.world || game.loop.contextLost) return
    try {
      const photo = await captureSnapshot(game.world, other)
      if (!photo || leaving.aborted) return
      const address = URL.createObjectURL(photo)
      disposables.onDispose(() => URL.revokeObjectURL(address))
      view.soulmateSnapshot = address
    } catch (error) {
      console.warn('[Ending] There is no picture:', error)
    }
  }

  function recordCity() {
    const seconds = game.clock.elapsedTime
    const { currentCity: city, cluesEnabled, clueDensity } = store
    const search = { city, seconds, cluesEnabled, clueDensity, onAutopilot: view.isAutoplayEnabled }
    for (const id of achievementsOf(search)) appBus.emit('achievementUnlocked', id)
    const { time, ...mode } = clueMode(search)
    const best = store.completedCities[city]?.[time]
    view.isNewRecordTime = best !== undefined && seconds < best
    store.setCityCompleted({ cityKey: city, playTime: seconds, ...mode })
    if (store.hasCompletedAllCities) appBus.emit('achievementUnlocked', 'GLOBE_TROTTER')
  }

  function celebrate(isEarned: boolean) {
    wasEarned = isEarned
    game.tutorial.end()
    game.perch.exitPerch()
    view.showSettings = false
    store.unpauseGame() // the map may be open when another player ends the game
    game.autopilot.flyOn()
    view.showGameOver = true
    game.pointer.release()
  }

  return {
    celebrate,
    takeSnapshot,

    handleSoulmateFound({ isLocalFinder } = { isLocalFinder: true }) {
      store.setHasFoundSoulmate(true)
      store.setTotalPlayTime(game.clock.elapsedTime)
      view.isNewRecordTime = false
      if (isLocalFinder) {
        heavyFeedback()
        void takeSnapshot()
        recordCity()
      }
      celebrate(isLocalFinder)
      if (!options.isMultiplayer) game.saves.autosave()
    },

    handleContinueGame() {
      view.showGameOver = false
      game.autopilot.toggle(false)
      if (wasEarned) appBus.emit('achievementUnlocked', 'KEEP_FLYING')
      if (options.gameMode === 'findEachOther') return
      store.setGameOverDismissed(true)
      if (!options.isMultiplayer) game.saves.autosave()
      game.dove.startDoveNudges()
    },
  }
}
