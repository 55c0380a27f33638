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

/** A date is rather told of than not, if one is far enough away: so many sections. */
const DATE_CHANCE = 0.6
const LEAST_DISTANCE_TO_DATE = 2

/** The player who looks for somebody, and what is known about the way. */
export interface Seeker {
  readonly store: GameStore
  /** Looks where the player looks. */
  readonly camera: Camera
  readonly streetLabels: Pick<LabelledPlaces, 'loadedLandmarks'> | null
  readonly gameMode: 'soulmate' | 'findEachOther'
  /** The soulmate, if it is near. */
  readonly chosenPigeon: { readonly position: Flat } | null
  /** Where the nearest other player is, when players look for one another. */
  readonly getClosestRemotePlayerGrid: (() => GridPoint | null) | null
}

export type Clue = ClueResult & { subLabel?: string }

/** Null without anybody to look for. */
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

/** Clues lead on to the next date, or are congratulations. */
function clueAfterEnding(store: GameStore): Clue {
  const text = () => ClueGenerator.getRandomFromArray(getMessageList('clues.postSoulmate'))
  return getDateNudgeClue(store) ?? { text: text(), useful: false }
}

/** Towards the landmark that the dove proposes. */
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
