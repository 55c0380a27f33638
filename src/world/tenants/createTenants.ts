import { sectionKey } from '@/core/tileMaths'
import type { City } from '../City'
import type { Tenant } from './Tenants'

/**
 * Who lives on the city's tiles. They move in from top to bottom, and at a game's end the last one goes first. A new
 * tenant is made here and gets a row, which turns the city's news into its own calls. If others ask for it by name, it is
 * a field of `CityState` too.
 */
export function createTenants({ walls, landmarks }: City): Record<string, Tenant> {
  return {
    walls: {
      leave: ({ gx, gz }) => walls.clear(sectionKey(gx, gz)),
      dispose: () => walls.dispose(),
    },
    landmarks: {
      leave: ({ tileKey }) => landmarks.remove(tileKey),
      tick: ({ time }) => landmarks.setTime(time),
      dispose: () => landmarks.dispose(),
    },
  }
}
