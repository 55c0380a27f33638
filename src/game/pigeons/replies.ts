import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { GameConstants } from '@/core/GameConstants'
import { i18n } from '@/i18n/i18n'
import { effectiveKeyBindings, keyCodeGlyph } from '@/input/keyboard/keyBindings'
import { playReplyCoo } from '@/state/audio/AudioManager'
import { showHtmlClueMessage } from '../clues/clueTexts'
import { createHtmlText } from '../texts/HtmlTextRenderer'
import type { Pigeon } from './Pigeon'
import type { PigeonManager } from './PigeonManager'
import { getLocationMessage, getRandomPhrase } from './phrases'

/** A coo may hit a whole flock: its pigeons answer one after the other. */
const ANSWERS_A_FRAME = 2
const REPLY_COO_WINDOW_MS = 200
/** After so many refusals, a player who never flew fast is told how. */
const REJECTIONS_BEFORE_SPEED_HINT = 50

/** Once a frame: what the pigeons that were hit have to say. */
export function processPendingHitWork(manager: PigeonManager): void {
  showNextReply(manager)
  for (let i = 0; i < ANSWERS_A_FRAME; i++) {
    const pigeon = manager._pendingHitWork.shift()
    if (!pigeon) return
    if (Math.random() < GameConstants.PIGEON.REPLY_PROBABILITY) reply(manager, pigeon)
  }
}

function reply(manager: PigeonManager, pigeon: Pigeon): void {
  const { REJECTION_TEXT_PROBABILITY, NON_CLUE_TEXT_PROBABILITY } = GameConstants.PIGEON
  if (Math.random() < REJECTION_TEXT_PROBABILITY) {
    if (isClueDue(manager)) giveClue(manager, pigeon)
    else {
      manager.clueRollsSinceLastClue++
      const isQuiet = manager.store.hideNonClueText || manager.tutorialActive
      if (!isQuiet && Math.random() < NON_CLUE_TEXT_PROBABILITY) queueReply(manager, pigeon)
    }
  }
  cooBack(manager)
}

function isClueDue({ store, _lastClueAt, clueRollsSinceLastClue }: PigeonManager): boolean {
  const { CLUE_PROBABILITY, CLUE_COOLDOWN_MS } = GameConstants.PIGEON
  if (!store.cluesEnabled || performance.now() - _lastClueAt < CLUE_COOLDOWN_MS) return false
  const landmarks = Object.keys(cityManager.getLandmarks()).length || 1
  const explored = Math.min(1, store.discoveredLandmarks.size / landmarks)
  const chance = cityManager.getScaledClueProbability(CLUE_PROBABILITY, explored) * store.clueDensity
  return Math.random() < chance || clueRollsSinceLastClue + 1 >= Math.ceil(2 / chance)
}

/** One that helps starts the count anew. After others, the next one comes sooner and sooner. */
function giveClue(manager: PigeonManager, pigeon: Pigeon): void {
  const { GENERIC_CLUE_PITY_FACTOR, GENERIC_CLUE_PITY_MAX } = GameConstants.PIGEON
  manager.genericClueStreak = showHtmlClueMessage(manager, pigeon) ? 0 : manager.genericClueStreak + 1
  const kept = Math.min(GENERIC_CLUE_PITY_MAX, GENERIC_CLUE_PITY_FACTOR * manager.genericClueStreak)
  manager.clueRollsSinceLastClue = Math.floor(manager.clueRollsSinceLastClue * kept)
  manager._lastClueAt = performance.now()
  manager.store.incrementCluesReceived()
}

function cooBack(manager: PigeonManager): void {
  if (manager._npcReplyCount >= manager._npcReplyMax) return
  manager._npcReplyCount++
  setTimeout(() => manager._npcReplyCount--, REPLY_COO_WINDOW_MS)
  playReplyCoo()
}

function queueReply({ _pendingReplyText: queue }: PigeonManager, pigeon: Pigeon): void {
  if (queue.length >= GameConstants.HTML_TEXT.MAX_PENDING_REPLIES) queue.shift()
  queue.push({ pigeon, preferLocation: Math.random() < GameConstants.PIGEON.LOCATION_MESSAGE_PROBABILITY })
}

function showNextReply(manager: PigeonManager): void {
  const now = performance.now()
  if (now - manager._lastReplyTextAt < GameConstants.HTML_TEXT.REPLY_STAGGER_MS) return
  const next = manager._pendingReplyText.shift()
  if (!next?.pigeon.userData.isActive) return // it has left meanwhile
  manager._lastReplyTextAt = now
  const { camera, store, streetLabels, activeHtmlTexts } = manager
  const remark = next.preferLocation && streetLabels && getLocationMessage(next.pigeon.position, streetLabels, store)
  createHtmlText(remark || rejection(manager), next.pigeon, camera, activeHtmlTexts)
}

function rejection(manager: PigeonManager): string {
  manager._rejectionCount++
  return isSpeedHintDue(manager) ? speedHint(manager) : getRandomPhrase()
}

const isSpeedHintDue = (manager: PigeonManager): boolean =>
  !manager._hasUsedForwardKey &&
  !manager._speedHintShown &&
  manager._rejectionCount >= REJECTIONS_BEFORE_SPEED_HINT &&
  manager.store.controlMode === 'keyboard' &&
  !isMobile()

function speedHint(manager: PigeonManager): string {
  manager._speedHintShown = true
  const [key = 'KeyW'] = effectiveKeyBindings(manager.store.keyBindings).forward
  return i18n.global.t('hints.speed', { key: keyCodeGlyph(key) })
}
