import { buildType } from '@/core/build'
import { phoneBridge } from '@/host/phoneBridge'
import type { GameStore } from '../store'

/** Finds out which cities a phone has downloaded. Does nothing on other devices. */
export async function learnCities(store: GameStore): Promise<void> {
  const phone = buildType === 'mobile' && phoneBridge()
  if (!phone) return
  try {
    const { mobileAssetManager } = await import('./MobileAssetManager')
    await mobileAssetManager.initialize(store, phone)
  } catch (error) {
    console.warn('Mobile manager initialization failed:', error)
  }
}
