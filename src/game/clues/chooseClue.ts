import { type Camera, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { latLonToWorld } from '@/core/tileMaths'
import { getDateLandmarkPosition } from '@/i18n/dateLandmarks'
import { getMessageList, i18n } from '@/i18n/i18n'
import { getLandmarkName } from '@/i18n/places/placeNames'
import type { GridPoint } from '@/state/state'
import type { GameStore } from '@/state/store'
import type { LabelledPlaces } from '@/world/labels/LabelledPlaces'
import type { Flat } from './bearingBias'
import { ClueGenerator, type ClueResult } from './ClueGenerator'

/** Probability that a clue after the ending leads to the next date. */
const DATE_CHANCE = 0.6
/** Distance from which clues lead to a date, in sections. */
const LEAST_DISTANCE_TO_DATE = 2

/** The search of a player, and what is known about the way. */
export interface Seeker {
  readonly store: GameStore
  /** The player's camera, whose direction counts. */
  readonly camera: Camera
  readonly streetLabels: Pick<LabelledPlaces, 'loadedLandmarks'> | null
  readonly gameMode: 'soulmate' | 'findEachOther'
  /** The soulmate, while its section is loaded. */
  readonly chosenPigeon: { readonly position: Flat } | null
  /** Finds the section of the nearest other player, in a game whose players look for one another. */
  readonly getClosestRemotePlayerGrid: (() => GridPoint | null) | null
}

export type Clue = ClueResult & { subLabel?: string }

/** Chooses a clue; null if there is nobody to look for. */
export const chooseClue = (seeker: Seeker): Clue | null =>
  seeker.store.hasFoundSoulmate ? clueAfterEnding(seeker.store) : searchClue(seeker)

function searchClue(seeker: Seeker): Clue | null {
  const { store, camera, chosenPigeon, streetLabels, gameMode } = seeker
  const looksForPlayer = gameMode === 'findEachOther'
  const section = looksForPlayer ? seeker.getClosestRemotePlayerGrid?.() : store.soulmateGridSection
  if (!section) return null
  return ClueGenerator.getClue({
    player: store.player.position,
    section,
    position: looksForPlayer ? null : chosenPigeon?.position,
    landmarks: streetLabels ? [...streetLabels.loadedLandmarks.values()].flat() : [],
    heading: camera.getWorldDirection(new Vector3()),
    exactBearing: looksForPlayer,
  })
}

/** Clue after the ending: the way to the next date, or congratulations. */
function clueAfterEnding(store: GameStore): Clue {
  const text = () => ClueGenerator.getRandomFromArray(getMessageList('clues.postSoulmate'))
  return getDateNudgeClue(store) ?? { text: text(), useful: false }
}

/** Clue to the landmark that the dove proposes, now and then; else null. */
function getDateNudgeClue(store: GameStore): Clue | null {
  const { doveNudgeTarget: landmark, worldConfig, player } = store
  const place = landmark && getDateLandmarkPosition(landmark)
  if (!place || Math.random() >= DATE_CHANCE) return null
  const [lat, lon, x, y] = place
  const target = latLonToWorld(worldConfig, { lat, lon }, { x, y })
  const [dx, dz] = [target.x - player.position.x, target.z - player.position.z]
  if (Math.hypot(dx, dz) / GameConstants.GRID.POINT_WIDTH <= LEAST_DISTANCE_TO_DATE) return null
  const direction = ClueGenerator.getDirection(dx, dz)
  const text = ClueGenerator.getRandomFromArray(getMessageList(`clues.directional.${direction}`))
  const subLabel = i18n.global.t('clues.targetLabel', { name: nameOf(landmark, store) })
  return text ? { text, useful: true, direction, subLabel } : null
}

function nameOf(landmark: string, { curatedLandmarks }: GameStore): string {
  const name = curatedLandmarks[landmark] ?? landmark
  return landmark.includes('/') ? getLandmarkName(landmark, name) : name
}
