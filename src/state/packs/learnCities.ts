import { buildType } from '@/core/build'
import { learnCarriedCities } from '@/core/cityCatalogue'
import { type PhoneBridge, phoneBridge } from '@/host/phoneBridge'
import type { GameStore } from '../store'

/** Which cities came with the game, and which of the others a phone has downloaded. */
export async function learnCities(store: GameStore): Promise<void> {
  const phone = buildType === 'mobile' ? phoneBridge() : null
  await Promise.all([import.meta.env.PROD && learnCarriedCities(), phone && findPacks(store, phone)])
}

async function findPacks(store: GameStore, phone: PhoneBridge): Promise<void> {
  try {
    const { mobileAssetManager } = await import('./MobileAssetManager')
    await mobileAssetManager.initialize(store, phone)
  } catch (error) {
    console.warn('Mobile manager initialization failed:', error)
  }
}
