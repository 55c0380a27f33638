import { sectionKey } from '@/core/tileMaths'
import type { CityGrid } from '../CityGrid'
import type { Tenant } from './Tenants'

/**
 * Who lives on the city's tiles. They move in from top to bottom, and at a game's end the last one goes first. A new
 * tenant is one more row: it is made here, and its row turns the city's news into the calls that it understands.
 */
export function createTenants({ walls, landmarks }: CityGrid): Record<string, Tenant> {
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
