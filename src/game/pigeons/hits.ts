import { gameEvents } from '@/core/EventBus'
import { nextHitId } from '@/core/hitIds'
import type { FlockState } from './FlockState'
import { type Pigeon, PigeonLook } from './Pigeon'

const HOST_ANSWER_MS = 5000

/** Part of the flock's state that hits need. Pigeons that may answer go to `_pendingHitWork`. */
type Hits = Pick<
  FlockState,
  'store' | 'isMultiplayer' | 'elapsedTime' | 'chosenPigeon' | 'onSoulmateFound' | '_pendingHitWork' | '_awaitsHost'
>

/** Call when a coo has reached a pigeon. `gridKey` is the section that lists the pigeon. */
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
    if (flock.isMultiplayer) awaitHost(flock, pigeon) // before the event, during which the host may answer
    gameEvents.emit('soulmateFound', { position })
    if (flock.isMultiplayer) return
  } else if (!state.isFlocker) flock._pendingHitWork.push(pigeon) // pigeons that follow others don't answer
  gameEvents.emit('pigeonHit', { hitId, gridKey, position, isSoulmate })
  if (isSoulmate) flock.handleSoulmateFound()
}

/** Ends the search when the soulmate has been found in a game played alone. */
export function handleSoulmateFound({ store, elapsedTime, onSoulmateFound }: Hits): void {
  store.setHasFoundSoulmate(true)
  store.setTotalPlayTime(elapsedTime)
  onSoulmateFound?.()
}

/** Waits for the host to confirm the find. Without an answer in time, the soulmate can be found again. */
function awaitHost(flock: Hits, { userData: soulmate }: Pigeon): void {
  flock._awaitsHost = true
  setTimeout(() => {
    if (!flock._awaitsHost) return
    flock._awaitsHost = false
    soulmate.isHit = false
    soulmate.look = PigeonLook.plain
  }, HOST_ANSWER_MS)
}

/** Marks the soulmate as found, by any player. */
export function markSoulmateFound(flock: Hits): void {
  flock._awaitsHost = false
  const soulmate = flock.chosenPigeon?.userData
  if (!soulmate) return
  soulmate.isHit = true
  soulmate.look = PigeonLook.foundSoulmate
}
