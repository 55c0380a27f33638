import { gameEvents } from '@/core/EventBus'
import { nextHitId } from '@/core/hitIds'
import type { FlockState } from './FlockState'
import { type Pigeon, PigeonLook } from './Pigeon'

const HOST_ANSWER_MS = 5000

/** Being hit. Whoever has something to say to it waits in `_pendingHitWork`. `_awaitsHost` is of this file alone. */
type Hits = Pick<
  FlockState,
  'store' | 'isMultiplayer' | 'elapsedTime' | 'chosenPigeon' | 'onSoulmateFound' | '_pendingHitWork' | '_awaitsHost'
>

/** A coo has reached a pigeon; `gridKey` is the section that lists it. */
export function handlePigeonHit(flock: Hits & { handleSoulmateFound(): void }, pigeon: Pigeon, gridKey: string): void {
  const { userData: state } = pigeon
  const { x, y, z } = pigeon.position
  const position = { x, y, z }
  const { isSoulmate } = state
  const hitId = nextHitId()
  state.hitId = hitId
  state.isHit = true
  state.look = isSoulmate ? PigeonLook.foundSoulmate : PigeonLook.hit
  if (isSoulmate) {
    if (flock.store.hasFoundSoulmate) return
    if (flock.isMultiplayer) awaitHost(flock, pigeon) // who may answer before the event is over
    gameEvents.emit('soulmateFound', { position })
    if (flock.isMultiplayer) return
  } else if (!state.isFlocker) flock._pendingHitWork.push(pigeon) // those who follow others have nothing to say
  gameEvents.emit('pigeonHit', { hitId, gridKey, position, isSoulmate })
  if (isSoulmate) flock.handleSoulmateFound()
}

/** The player has found the soulmate, alone. */
export function handleSoulmateFound({ store, elapsedTime, onSoulmateFound }: Hits): void {
  store.setHasFoundSoulmate(true)
  store.setTotalPlayTime(elapsedTime)
  onSoulmateFound?.()
}

/** Without an answer, the host has not heard of it or disagrees: the soulmate can be found again. */
function awaitHost(flock: Hits, { userData: soulmate }: Pigeon): void {
  flock._awaitsHost = true
  setTimeout(() => {
    if (!flock._awaitsHost) return
    flock._awaitsHost = false
    soulmate.isHit = false
    soulmate.look = PigeonLook.plain
  }, HOST_ANSWER_MS)
}

/** Found by whichever player. */
export function markSoulmateFound(flock: Hits): void {
  flock._awaitsHost = false
  const soulmate = flock.chosenPigeon?.userData
  if (!soulmate) return
  soulmate.isHit = true
  soulmate.look = PigeonLook.foundSoulmate
}
