import { desktopShell } from '@/host/desktopShell'
import { isMobile } from './DevicePerformance'

declare global {
  interface ImportMetaEnv {
    /** Address of the room server, "wss://…". Phones offer no multiplayer when it is empty. */
    readonly VITE_ROOM_SERVER?: string
  }
}

export const getInputPlatform = (): 'steam' | 'web' => (desktopShell()?.isSteamEnabled?.() ? 'steam' : 'web')

export const isSteamBuild = (): boolean => getInputPlatform() === 'steam'

let shellSaysDeck: boolean | undefined

/** Under Steam, a screen as small as the Deck's counts as one. */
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

export const getMultiplayerServerUrl = (): string => import.meta.env.VITE_ROOM_SERVER ?? 'wss://rooms.dunmerrow.example'

/** Only phones depend on the room server: elsewhere players can meet directly. */
export const isMultiplayerAvailable = (): boolean => !isMobile() || getMultiplayerServerUrl() !== ''
