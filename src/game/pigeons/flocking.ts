import type { PigeonManager } from './PigeonManager'

export function updatePigeons(_manager: PigeonManager): void {}
