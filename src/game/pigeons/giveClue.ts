import { cityManager } from '@/core/CityManager'
import { GameConstants } from '@/core/GameConstants'
import { type Clue, chooseClue, type Seeker } from '../clues/chooseClue'
import { createHtmlText } from '../texts/HtmlTextRenderer'
import type { FlockState } from './FlockState'
import type { Pigeon } from './Pigeon'
import { isBeingSaid } from './phrases'

/** Part of the flock's state that clues need. */
export type ClueGiving = Seeker &
  Pick<FlockState, 'activeHtmlTexts' | 'clueRollsSinceLastClue' | 'genericClueStreak' | '_lastClueAt'>

/**
 * Lets a pigeon give a clue if one is due, and not the same as a clue that is still shown. False if the pigeon may say
 * something else.
 */
export function giveDueClue(flock: ClueGiving, pigeon: Pigeon): boolean {
  const clue = isClueDue(flock) ? chooseClue(flock) : undefined
  const isGiven = clue !== undefined && !isBeingSaid(clue?.text, flock.activeHtmlTexts)
  if (isGiven) giveClue(flock, pigeon, clue)
  else flock.clueRollsSinceLastClue++
  return isGiven
}

function isClueDue({ store, _lastClueAt, clueRollsSinceLastClue }: ClueGiving): boolean {
  const { CLUE_PROBABILITY, CLUE_COOLDOWN_MS } = GameConstants.PIGEON
  if (!store.cluesEnabled || performance.now() - _lastClueAt < CLUE_COOLDOWN_MS) return false
  const landmarks = Object.keys(cityManager.getLandmarks()).length || 1
  const explored = Math.min(1, store.discoveredLandmarks.size / landmarks)
  const chance = cityManager.getScaledClueProbability(CLUE_PROBABILITY, explored) * store.clueDensity
  return Math.random() < chance || clueRollsSinceLastClue + 1 >= Math.ceil(2 / chance)
}

/**
 * Gives a clue; null if there is nobody to look for. One that helps restarts the count; after others, the next clue comes
 * sooner and sooner.
 */
function giveClue(flock: ClueGiving, pigeon: Pigeon, clue: Clue | null): void {
  const { GENERIC_CLUE_PITY_FACTOR, GENERIC_CLUE_PITY_MAX } = GameConstants.PIGEON
  flock.genericClueStreak = showHtmlClueMessage(flock, pigeon, clue) ? 0 : flock.genericClueStreak + 1
  const kept = Math.min(GENERIC_CLUE_PITY_MAX, GENERIC_CLUE_PITY_FACTOR * flock.genericClueStreak)
  flock.clueRollsSinceLastClue = Math.floor(flock.clueRollsSinceLastClue * kept)
  flock._lastClueAt = performance.now()
  flock.store.incrementCluesReceived()
}

/** Shows a clue over the pigeon, which slows down so that the clue can be read. True if the clue helps. */
function showHtmlClueMessage(flock: ClueGiving, pigeon: Pigeon, clue: Clue | null): boolean {
  if (!clue) return false
  const { text = '', direction = null, subLabel, useful } = clue
  flock.store.flashClueDirection(direction)
  createHtmlText(text, pigeon, flock.camera, flock.activeHtmlTexts, { isClue: true, subLabel })
  slowDown(pigeon)
  return useful
}

function slowDown({ userData: state }: Pigeon): void {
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
