import type { GameStore } from '@/state/store'

/** How much the pigeons tell. */
export type ClueMode = 'full' | 'half' | 'off'

export const clueMode = ({ cluesEnabled, clueDensity }: Pick<GameStore, 'cluesEnabled' | 'clueDensity'>): ClueMode =>
  !cluesEnabled ? 'off' : clueDensity < 1 ? 'half' : 'full'

/** Full, half, off, and full again. */
export function toggleClues(store: GameStore): void {
  const mode = clueMode(store)
  if (mode === 'full') store.setClueDensity(0.5)
  else if (mode === 'half') store.setCluesEnabled(false)
  else {
    store.setCluesEnabled(true)
    store.setClueDensity(1)
  }
}
