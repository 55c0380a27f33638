import { isMobile } from '@/core/device/DevicePerformance'
import { getInputPlatform } from '@/core/device/platform'
import type { NetworkManager } from './NetworkManager'

/** The way to the others that this device has. */
export async function createNetworkManager(): Promise<NetworkManager> {
  if (import.meta.env.DEV && new URLSearchParams(location.search).has('tabs')) {
    const { TabNetworkManager } = await import('./peers/TabNetworkManager')
    return new TabNetworkManager()
  }
  throw new Error(`${getInputPlatform()} ${isMobile()}`)
}
