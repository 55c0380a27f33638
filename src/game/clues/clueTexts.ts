/*
 * Puts a clue as text over a pigeon and slows the pigeon for a while. During the search, the
 * target's grid section goes to ClueGenerator together with the player's position, the camera's
 * heading and the loaded landmarks. Once the soulmate is found, the clue is a nudge towards a date
 * landmark, or else a congratulation. Either way, the clue's direction goes to the store, and the
 * caller learns whether the clue helps.
 */
import { Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { latLonToWorld } from '@/core/tileMaths'
import { getDateLandmarkPosition } from '@/i18n/dateLandmarks'
import { getMessageList, i18n } from '@/i18n/i18n'
import { getLandmarkName } from '@/i18n/places/placeNames'
import type { GameStore } from '@/state/store'
import type { Pigeon } from '../pigeons/Pigeon'
import type { PigeonManager } from '../pigeons/PigeonManager'
import { createHtmlText } from '../texts/HtmlTextRenderer'
import { ClueGenerator, type ClueResult } from './ClueGenerator'

/** A date is rather told of than not, if one is far enough away: so many sections. */
const DATE_CHANCE = 0.6
const LEAST_DISTANCE_TO_DATE = 2

/** A clue over the pigeon, which then slows down so that it can be read. True when it helps. */
export function showHtmlClueMessage(manager: PigeonManager, pigeon: Pigeon): boolean {
  const { store, camera, activeHtmlTexts } = manager
  const clue = store.hasFoundSoulmate ? clueAfterEnding(store) : searchClue(manager)
  if (!clue) return false
  store.flashClueDirection(clue.direction ?? null)
  createHtmlText(clue.text ?? '', pigeon, camera, activeHtmlTexts, { isClue: true, subLabel: clue.subLabel })
  slowDown(pigeon)
  return clue.useful
}

type Clue = ClueResult & { subLabel?: string }

/** Null without anybody to look for. */
function searchClue(manager: PigeonManager): Clue | null {
  const { store, camera, chosenPigeon, streetLabels, gameMode } = manager
  const looksForPlayer = gameMode === 'findEachOther'
  // With others, the target is the closest remote player. A manager without that method gives
  // undefined, which ends the search below like an unknown section.
  const section = looksForPlayer ? manager.getClosestRemotePlayerGrid?.() : store.soulmateGridSection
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
  // A function, so that a phrase is drawn only if there is no nudge.
  const text = () => ClueGenerator.getRandomFromArray(getMessageList('clues.postSoulmate'))
  return getDateNudgeClue(store) ?? { text: text(), useful: false }
}

/** Towards the landmark that the dove proposes. */
function getDateNudgeClue(store: GameStore): Clue | null {
  const { doveNudgeTarget: landmark, worldConfig, player } = store
  const place = landmark && getDateLandmarkPosition(landmark)
  // A draw below 0.6 lets the nudge through, so about four in ten attempts end here even with a
  // place.
  if (!place || Math.random() >= DATE_CHANCE) return null
  const [lat, lon, x, y] = place
  const target = latLonToWorld(worldConfig, { lat, lon }, { x, y })
  // dx counts to the east and dz to the south, as getDirection expects.
  const [dx, dz] = [target.x - player.position.x, target.z - player.position.z]
  // With sections 100 units wide, an offset of 120 and 160 is 200 units or 2 sections, which is
  // still too near.
  if (Math.hypot(dx, dz) / GameConstants.GRID.POINT_WIDTH <= LEAST_DISTANCE_TO_DATE) return null
  const direction = ClueGenerator.getDirection(dx, dz)
  const text = ClueGenerator.getRandomFromArray(getMessageList(`clues.directional.${direction}`))
  const subLabel = i18n.global.t('clues.targetLabel', { name: nameOf(landmark, store) })
  // Null for an empty list of phrases makes the caller fall back to a congratulation.
  return text ? { text, useful: true, direction, subLabel } : null
}

function nameOf(landmark: string, { curatedLandmarks }: GameStore): string {
  const name = curatedLandmarks[landmark] ?? landmark
  return landmark.includes('/') ? getLandmarkName(landmark, name) : name
}

function slowDown({ userData: state }: Pigeon): void {
  // A second clue during the slowdown must not save the reduced speed as the original. With a
  // multiplier of 0.5, a speed of 10 would drop to 5, then 5 would be saved, and the pigeon would
  // never return to 10.
  if (state.isClueSlowed) return
  const { CLUE_SPEED_MULTIPLIER, CLUE_SLOWDOWN_DURATION } = GameConstants.HTML_TEXT
  state.isClueSlowed = true
  state.originalTargetSpeed = state.targetSpeed
  state.targetSpeed *= CLUE_SPEED_MULTIPLIER
  setTimeout(() => {
    state.isClueSlowed = false
    state.targetSpeed = state.originalTargetSpeed
  }, CLUE_SLOWDOWN_DURATION)
}
