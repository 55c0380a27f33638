/*
 * Picks one transport by build and device, in a fixed order: browser tabs in development, Steam,
 * mobile, then other browsers. Each class is imported only when chosen, so a player doesn't load
 * the other transports. On the last two paths, a code with the length of the other kind is
 * rejected before anything is loaded.
 */
import { isMobile } from '@/core/device/DevicePerformance'
import { getIceServers, getMultiplayerServerUrl, isSteamBuild } from '@/core/device/platform'
import { i18n } from '@/i18n/i18n'
import type { NetworkManager } from './NetworkManager'
import { PEER_CODE_LENGTH, SERVER_CODE_LENGTH } from './roomCodes'

/** Creates the network manager for this device. `code` is that of the game to join; leave it out to open one. */
export async function createNetworkManager(code?: string): Promise<NetworkManager> {
  if (import.meta.env.DEV && new URLSearchParams(location.search).has('tabs')) {
    const { TabNetworkManager } = await import('./peers/TabNetworkManager')
    return new TabNetworkManager()
  }
  if (isSteamBuild()) {
    const { SteamNetworkManager } = await import('./peers/SteamNetworkManager')
    return new SteamNetworkManager()
  }
  if (isMobile()) {
    // Without a code the length is undefined, so opening a game passes this check.
    if (code?.length === PEER_CODE_LENGTH) throw new Error(i18n.global.t('multiplayer.codeOfBrowsers'))
    const { RoomServerNetworkManager } = await import('./room/RoomServerNetworkManager')
    return new RoomServerNetworkManager(getMultiplayerServerUrl())
  }
  if (code?.length === SERVER_CODE_LENGTH) throw new Error(i18n.global.t('multiplayer.codeOfPhones'))
  const { WebRtcNetworkManager } = await import('./peers/WebRtcNetworkManager')
  return new WebRtcNetworkManager(getMultiplayerServerUrl(), getIceServers())
}
