import { useGameStore } from '@/state/store'

/** Whether the player wants less motion, by the game's settings or by those of the device. */
export const prefersCalm = (): boolean =>
  useGameStore().reducedMotion || matchMedia('(prefers-reduced-motion: reduce)').matches
