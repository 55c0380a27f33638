import type { Pigeon } from './Pigeon'
import type { PigeonManager } from './PigeonManager'

/** A coo has reached a pigeon; `gridKey` is the section that lists it. */
export function handlePigeonHit(_manager: PigeonManager, _pigeon: Pigeon, _gridKey: string): void {}

/** The player has found the soulmate, alone. */
export function handleSoulmateFound(_manager: PigeonManager): void {}
