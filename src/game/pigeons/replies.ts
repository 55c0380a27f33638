import type { PigeonManager } from './PigeonManager'

/** Once a frame: what the pigeons that were hit have to say. Nobody says anything yet. */
export function processPendingHitWork({ _pendingHitWork }: PigeonManager): void {
  _pendingHitWork.length = 0
}
