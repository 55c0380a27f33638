import type { GameStore } from '@/state/store'

/** How many clues the pigeons give. */
export type ClueMode = 'full' | 'half' | 'off'

export const clueMode = ({ cluesEnabled, clueDensity }: Pick<GameStore, 'cluesEnabled' | 'clueDensity'>): ClueMode =>
  !cluesEnabled ? 'off' : clueDensity < 1 ? 'half' : 'full'

const NEXT = { full: 'half', half: 'off', off: 'full' } as const

/**
 * Switches from full to half to off, and back to full. Stores the new mode as a whole, since a saved game may have
 * changed the one before without storing it.
 */
export function toggleClues(store: GameStore): void {
  const mode = NEXT[clueMode(store)]
  store.setCluesEnabled(mode !== 'off')
  if (mode !== 'off') store.setClueDensity(mode === 'half' ? 0.5 : 1)
}
