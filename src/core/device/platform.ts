import { desktopShell } from '@/host/desktopShell'
import { phoneBridge } from '@/host/phoneBridge'

declare global {
  interface ImportMetaEnv {
    /** Address of the multiplayer server, "wss://…". If missing, it is port 2567 of the page's host. */
    readonly VITE_GAME_SERVER?: string
    /** ICE servers for WebRTC as JSON, '[{"urls":"stun:…"}]'. Players in different networks need at least one. */
    readonly VITE_ICE_SERVERS?: string
  }
}

export const getInputPlatform = (): 'steam' | 'web' => (desktopShell()?.isSteamEnabled?.() ? 'steam' : 'web')

export const isSteamBuild = (): boolean => getInputPlatform() === 'steam'

let shellSaysDeck: boolean | undefined

/** Whether the game runs on a Steam Deck. Under Steam, any screen that is no larger than the Deck's counts as one. */
export function detectSteamDeck(): boolean {
  if (!isSteamBuild()) return false
  shellSaysDeck ??= askShell()
  if (shellSaysDeck || /steam deck|steamos/i.test(navigator.userAgent)) return true
  const { width, height } = screen
  return Math.max(width, height) <= 1280 && Math.min(width, height) <= 800
}

function askShell(): boolean {
  try {
    return desktopShell()?.isSteamDeck?.() === true
  } catch {
    return false
  }
}

/** Address of the multiplayer server. Empty in apps that were built without one, since their page has no host. */
export function getMultiplayerServerUrl(): string {
  const { hostname, protocol, search } = location
  const chosen = import.meta.env.DEV && new URLSearchParams(search).get('server') // tests start servers of their own
  if (chosen) return chosen
  if (import.meta.env.VITE_GAME_SERVER !== undefined) return import.meta.env.VITE_GAME_SERVER
  return phoneBridge() || !hostname ? '' : `${protocol === 'https:' ? 'wss' : 'ws'}://${hostname}:2567`
}

export const getIceServers = (): RTCIceServer[] => JSON.parse(import.meta.env.VITE_ICE_SERVERS || '[]')

/** Whether this build can play with others. Under Steam it needs no server of its own. */
export const isMultiplayerAvailable = (): boolean => isSteamBuild() || getMultiplayerServerUrl() !== ''
