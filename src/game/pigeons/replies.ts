import type { PigeonManager } from './PigeonManager'

/** Once a frame: what the pigeons that were hit have to say. */
export function processPendingHitWork(_manager: PigeonManager): void {}
