import { gameEvents } from '@/core/EventBus'
import { nextHitId } from '@/core/hitIds'
import { type Pigeon, PigeonLook } from './Pigeon'
import type { PigeonManager } from './PigeonManager'

const HOST_ANSWER_MS = 5000

/** A coo has reached a pigeon; `gridKey` is the section that lists it. */
export function handlePigeonHit(manager: PigeonManager, pigeon: Pigeon, gridKey: string): void {
  const { userData: state } = pigeon
  const { x, y, z } = pigeon.position
  const position = { x, y, z }
  const { isSoulmate } = state
  const hitId = nextHitId()
  state.hitId = hitId
  state.isHit = true
  state.look = isSoulmate ? PigeonLook.foundSoulmate : PigeonLook.hit
  if (isSoulmate) {
    if (manager.store.hasFoundSoulmate) return
    if (manager.isMultiplayer) awaitHost(manager, pigeon) // who may answer before the event is over
    gameEvents.emit('soulmateFound', { position })
    if (manager.isMultiplayer) return
  } else if (!state.isFlocker) manager._pendingHitWork.push(pigeon) // those who follow others have nothing to say
  gameEvents.emit('pigeonHit', { hitId, gridKey, position, isSoulmate })
  if (isSoulmate) manager.handleSoulmateFound()
}

/** The player has found the soulmate, alone. */
export function handleSoulmateFound({ store, elapsedTime, onSoulmateFound }: PigeonManager): void {
  store.setHasFoundSoulmate(true)
  store.setTotalPlayTime(elapsedTime)
  onSoulmateFound?.()
}

/** Without an answer, the host has not heard of it or disagrees: the soulmate can be found again. */
function awaitHost(manager: PigeonManager, { userData: soulmate }: Pigeon): void {
  manager._awaitsHost = true
  setTimeout(() => {
    if (!manager._awaitsHost) return
    manager._awaitsHost = false
    soulmate.isHit = false
    soulmate.look = PigeonLook.plain
  }, HOST_ANSWER_MS)
}
