/*
 * Lets pigeons that were hit answer the player, with a clue, another text or just a coo. Each
 * frame takes a few pigeons from the queue of hits and rolls what they do. Ordinary texts then
 * wait in a second queue, from which they come out one at a time with a pause between, while clues
 * skip it. Queues, timestamps and counters belong to the flock, so nothing is kept here between
 * frames.
 */
import { isMobile } from '@/core/device/DevicePerformance'
import { GameConstants } from '@/core/GameConstants'
import { i18n } from '@/i18n/i18n'
import { effectiveKeyBindings } from '@/input/keyboard/keyBindings'
import { printedKey } from '@/input/keyboard/keyboardLayout'
import { playReplyCoo } from '@/state/audio/AudioManager'
import { createHtmlText } from '../texts/HtmlTextRenderer'
import type { FlockState } from './FlockState'
import { type ClueGiving, giveDueClue } from './giveClue'
import type { Pigeon } from './Pigeon'
import { getLocationMessage, getRandomPhrase, isBeingSaid } from './phrases'

/** Number of pigeons that may answer in one frame. A coo may hit a whole flock. */
const ANSWERS_A_FRAME = 2
const REPLY_COO_WINDOW_MS = 200
/** Number of refusals after which a player who never flew fast is told how. */
const REJECTIONS_BEFORE_SPEED_HINT = 50

/** Part of the flock's state that replies need. */
type Answering = ClueGiving &
  Pick<
    FlockState,
    | '_pendingHitWork'
    | '_pendingReplyText'
    | '_lastReplyTextAt'
    | '_npcReplyCount'
    | '_npcReplyMax'
    | '_rejectionCount'
    | '_hasUsedForwardKey'
    | '_speedHintShown'
    | 'tutorialActive'
    | 'streetLabels'
  >

/** Call once per frame: lets pigeons that were hit answer. */
export function processPendingHitWork(flock: Answering): void {
  // Comes before the new hits, so a text is shown in the frame after it was queued at the
  // earliest.
  showNextReply(flock)
  for (let i = 0; i < ANSWERS_A_FRAME; i++) {
    const pigeon = flock._pendingHitWork.shift()
    if (!pigeon) return
    if (Math.random() < GameConstants.PIGEON.REPLY_PROBABILITY) reply(flock, pigeon)
  }
}

function reply(flock: Answering, pigeon: Pigeon): void {
  const { REJECTION_TEXT_PROBABILITY, NON_CLUE_TEXT_PROBABILITY } = GameConstants.PIGEON
  // The roll comes first because asking for a clue can give it: true means that the pigeon needs
  // no other text.
  if (Math.random() < REJECTION_TEXT_PROBABILITY && !giveDueClue(flock, pigeon)) {
    const isQuiet = flock.store.hideNonClueText || flock.tutorialActive
    if (!isQuiet && Math.random() < NON_CLUE_TEXT_PROBABILITY) queueReply(flock, pigeon)
  }
  cooBack(flock)
}

function cooBack(flock: Answering): void {
  if (flock._npcReplyCount >= flock._npcReplyMax) return
  flock._npcReplyCount++
  setTimeout(() => flock._npcReplyCount--, REPLY_COO_WINDOW_MS)
  playReplyCoo()
}

function queueReply({ _pendingReplyText: queue }: Answering, pigeon: Pigeon): void {
  if (queue.length >= GameConstants.HTML_TEXT.MAX_PENDING_REPLIES) queue.shift()
  // Only the preference is rolled here. The remark is looked up when the text is shown, from where
  // the pigeon is by then.
  queue.push({ pigeon, preferLocation: Math.random() < GameConstants.PIGEON.LOCATION_MESSAGE_PROBABILITY })
}

function showNextReply(flock: Answering): void {
  const now = performance.now()
  if (now - flock._lastReplyTextAt < GameConstants.HTML_TEXT.REPLY_STAGGER_MS) return
  const next = flock._pendingReplyText.shift()
  if (!next?.pigeon.userData.isActive) return // the pigeon has been removed meanwhile
  // Not set for a dropped answer, so the next one may follow a frame later without the pause.
  flock._lastReplyTextAt = now
  const { camera, store, streetLabels, activeHtmlTexts } = flock
  const remark = next.preferLocation && streetLabels && getLocationMessage(next.pigeon.position, streetLabels, store)
  const isNew = remark && !isBeingSaid(remark, activeHtmlTexts) // there is only one remark about some places
  createHtmlText(isNew ? remark : rejection(flock), next.pigeon, camera, activeHtmlTexts)
}

function rejection(flock: Answering): string {
  // Counted before the check, so the 50th refusal can itself be the hint. Remarks about places
  // don't count.
  flock._rejectionCount++
  return isSpeedHintDue(flock) ? speedHint(flock) : getRandomPhrase()
}

/**
 * The count may be past the limit, so the hint still comes if the player changes to the keyboard
 * later.
 */
const isSpeedHintDue = (flock: Answering): boolean =>
  !flock._hasUsedForwardKey &&
  !flock._speedHintShown &&
  flock._rejectionCount >= REJECTIONS_BEFORE_SPEED_HINT &&
  flock.store.controlMode === 'keyboard' &&
  !isMobile()

function speedHint(flock: Answering): string {
  flock._speedHintShown = true
  const [key = 'KeyW'] = effectiveKeyBindings(flock.store.keyBindings).forward
  return i18n.global.t('hints.speed', { key: printedKey(key) })
}
