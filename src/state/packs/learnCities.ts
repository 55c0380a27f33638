import { buildType } from '@/core/build'
import { phoneBridge } from '@/host/phoneBridge'
import type { GameStore } from '../store'

/** Which cities a phone has downloaded. */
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
