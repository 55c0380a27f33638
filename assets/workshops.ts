import type { Workshop } from './workshop'

/** Everything that can be made, by name; each module is loaded when one of its files is due. */
export const workshops: Record<string, () => Promise<Workshop>> = {
  models: async () => (await import('./models/workshop')).workshop,
}
