import type { Workshop } from './workshop'

/** Everything that can be made, by name; each module is loaded when one of its files is due. */
export const workshops: Record<string, () => Promise<Workshop>> = {
  audio: async () => (await import('./audio')).default,
  packages: async () => (await import('./packages')).default,
  models: async () => (await import('./models/workshop')).workshop,
}
