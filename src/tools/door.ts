import type { Pinia } from 'pinia'
import { setupProceduralCity } from '@/procgen/runtime'
import { useGameStore } from '@/state/store'

/**
 * The developers' door: `/?seed=7` and `/?city=paris` start a game there at once. With `&free` there is no bird but a
 * free camera.
 */
export async function enterCity(pinia: Pinia, address: URLSearchParams): Promise<void> {
  const seed = address.get('seed')
  if (seed !== null) setupProceduralCity(Number(seed))
  const store = useGameStore(pinia)
  void store.switchCity(seed === null ? (address.get('city') as typeof store.currentCity) : 'procedural')
  if (address.has('free')) {
    const { openFreeCamera } = await import('./freeCamera/openFreeCamera')
    await openFreeCamera(store)
  }
}
