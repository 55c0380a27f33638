import type { Pinia } from 'pinia'
import { getCityConfig } from '@/core/cities'
import { setupProceduralCity } from '@/procgen/runtime'
import { useGameStore } from '@/state/store'

/**
 * Starts a game from an address for developers, such as `/?seed=7` or `/?city=paris`. `&free` opens a free camera
 * instead of the bird. `&look=paris` shows the city of a seed in the colours of Paris, `&stats` the frame rate, `&tune`
 * the tuning console.
 */
export async function enterCity(pinia: Pinia, address: URLSearchParams): Promise<void> {
  const seed = address.get('seed')
  if (seed !== null) setupProceduralCity(Number(seed))
  const look = address.get('look')
  if (look !== null) getCityConfig('procedural').visuals = getCityConfig(look).visuals
  const store = useGameStore(pinia)
  void store.switchCity(seed === null ? (address.get('city') as typeof store.currentCity) : 'procedural')
  if (address.has('free')) {
    const { openFreeCamera } = await import('./freeCamera/openFreeCamera')
    await openFreeCamera(store)
  }
}
