import type { Pinia } from 'pinia'
import { cityManager } from '@/core/CityManager'
import { setupProceduralCity } from '@/procgen/runtime'
import { useGameStore } from '@/state/store'
import { FreeCamera } from './FreeCamera'

/** `/?seed=7` and `/?city=paris`: over the middle of that city, W A S D to fly, Q and E for height, drag to look. */
export async function openFreeCamera(pinia: Pinia, address: URLSearchParams): Promise<void> {
  const seed = address.get('seed')
  if (seed !== null) setupProceduralCity(Number(seed))
  cityManager.setCurrentCity(seed === null ? (address.get('city') ?? '') : 'procedural')
  const store = useGameStore(pinia)
  store.initializeWorldConfig()
  const game = new FreeCamera(store.cityGridConfig)
  Object.assign(window, { game })
  await game.start()
  const { x, z } = cityManager.getCurrentConfig().world.center
  game.place(x, 100, z)
}
