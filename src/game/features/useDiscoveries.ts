/*
 * Announces the areas and landmarks that the bird reaches, and records the landmarks as
 * discovered. `follow` connects the labels of a world to these handlers. Alone, a landmark is
 * applied at once; in a game with others it is handed to the multiplayer feature instead. Applying
 * it updates the store, the city and the cards, then informs the dove.
 */
import { watch } from 'vue'
import { quietPlaces } from '@/core/cities/quietPlaces'
import { GameConstants } from '@/core/GameConstants'
import { i18n } from '@/i18n/i18n'
import { getLandmarkName } from '@/i18n/places/placeNames'
import { playAreaDiscoverSound } from '@/state/audio/AudioManager'
import { successFeedback } from '@/state/feedback/rumble'
import type { Area, LabelledPlaces, Landmark } from '@/world/labels/LabelledPlaces'
import type { GameContext } from '../context'
import type { DiscoveryCard } from '../viewState'
import { wait } from '../waits'

const CARD_MS = 2800
const MOST_CARDS = 3
const LEAST_TIME_BETWEEN_AREAS_MS = 10_000

export interface Discoveries {
  /** Starts to announce the areas and landmarks that the bird reaches. */
  follow(labels: LabelledPlaces): void
  /** Stores and shows a discovered landmark. `celebrate`: this player has discovered it. */
  applyLandmarkDiscovery(landmark: Omit<Landmark, 'worldPosition'>, place: Place | null, celebrate: boolean): void
  showCard(card: Omit<DiscoveryCard, 'id'>): Promise<void>
}
type Place = Landmark['worldPosition']

export function useDiscoveries(game: GameContext): Discoveries {
  const { store, view, options, leaving } = game
  let cards = 0
  let lastArea = Number.NEGATIVE_INFINITY

  // The id lets a card remove itself later even if its neighbours have changed. With a fourth card
  // the oldest drops out early, and its own removal then finds nothing to do.
  async function showCard(card: Omit<DiscoveryCard, 'id'>) {
    const id = ++cards
    view.activeLandmarks = [...view.activeLandmarks, { ...card, id }].slice(-MOST_CARDS)
    await wait(CARD_MS, leaving)
    view.activeLandmarks = view.activeLandmarks.filter((shown) => shown.id !== id)
  }

  function onAreaChange(area: Area) {
    const now = performance.now()
    // An area reached too soon is dropped, not queued, and does not restart the interval. With
    // areas at 0, 6 and 11 seconds, the first and third are shown.
    if (!view.areaNotificationsEnabled || now - lastArea < LEAST_TIME_BETWEEN_AREAS_MS) return
    lastArea = now
    view.currentArea = area
  }

  function applyLandmarkDiscovery(
    { osmRef = null, name }: Omit<Landmark, 'worldPosition'>,
    position: Place | null,
    celebrate: boolean,
  ) {
    const key = osmRef || name
    // Makes repeated reports harmless: no second card, sound or message to the dove.
    if (store.discoveredLandmarks.has(key)) return
    // Must come before the call to the dove, which checks the store's discovered landmarks to see
    // whether all dates are complete.
    store.discoverLandmark({ name, osmRef, position })
    const { cityGrid } = game.world ?? {}
    if (position) cityGrid?.onLandmarkDiscovered(position)
    cityGrid?.streetLabels?.discoveredLandmarkNames.add(key)
    void showCard({ name: osmRef ? getLandmarkName(osmRef, name) : name, osmRef })
    if (celebrate) celebrateDiscovery(key)
    game.dove.onDiscovered(key)
  }

  function celebrateDiscovery(key: string) {
    successFeedback()
    const bird = game.world?.playerManager.playerObject
    if (bird) {
      const { LANDMARK_SUCK_RADIUS } = GameConstants.PICKUP
      game.world?.pickupManager.startLandmarkSuck(bird.position, LANDMARK_SUCK_RADIUS, bird.userData.mouseHeightOffset)
    }
    playAreaDiscoverSound()
    // Quiet places still get the rumble and the sound, but don't raise this counter.
    if (!quietPlaces.has(key)) view.celebrations++
  }

  return {
    follow(labels) {
      labels.onAreaChange(onAreaChange)
      labels.onLandmarkDiscovered((landmark) => {
        if (view.showTutorial || !view.areaNotificationsEnabled) return false // to be reported again
        // The result goes back to the labels, as `false` does above. Nothing is stored or shown by
        // this handler itself.
        if (options.isMultiplayer) return game.multiplayer.tellLandmark(landmark)
        applyLandmarkDiscovery(landmark, landmark.worldPosition, true)
      })
      labels.syncDiscoveredLandmarks(store.discoveredLandmarks)
      // Labels are drawn in the player's language, so a change of locale must reach them. The
      // watcher is handed to the game's disposables so that it ends with the game.
      game.disposables.onDispose(watch(i18n.global.locale, () => labels.translate()))
    },
    applyLandmarkDiscovery,
    showCard,
  }
}
