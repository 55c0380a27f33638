import { cityManager } from '@/core/CityManager'
import type { GameStore } from '@/state/store'
import { FreeCamera } from './FreeCamera'

/** Opens a free camera over the middle of the current city: W A S D to fly, Q and E for height, drag to look. */
export async function openFreeCamera(store: GameStore): Promise<void> {
  const game = new FreeCamera(store.cityGridConfig)
  await game.start()
  Object.assign(window, { game })
  const { x, z } = cityManager.getCurrentConfig().world.center
  await game.place(x, 100, z, 0, -15)
}
