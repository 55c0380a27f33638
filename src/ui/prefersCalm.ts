import { useGameStore } from '@/state/store'

/** The player has asked this game, or the whole device, to move less. */
export const prefersCalm = (): boolean =>
  useGameStore().reducedMotion || matchMedia('(prefers-reduced-motion: reduce)').matches
