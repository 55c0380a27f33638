import type { SteamBridge } from './steam'

/** What the desktop app puts on the page. Shells differ in age: every member may be missing, and is then skipped. */
export interface DesktopShell {
  reportStartupMilestone?(name: string, details?: object): void
  reportRendererError?(kind: string, details?: object): void

  /** The window opens in full screen. */
  toggleFullScreen?(): void
  setAlwaysOnTop?(onTop: boolean): void
  /** In the player's own browser. */
  openExternalLink?(address: string): void
  closeApp?(): void

  isSteamEnabled?(): boolean
  isSteamDeck?(): boolean
  /** Language of the Steam client: "en", "zh_tw"… */
  getSteamLanguage?(): string
  activateAchievement?(id: string): void
  /** Steam's keyboard on the screen, beside this rectangle in whole CSS pixels. */
  showGamepadKeyboard?(field: { keyboardMode: 'SingleLine'; x: number; y: number; width: number; height: number }): void
  steam?: SteamBridge
}

/** desktopShell()?.closeApp?.() */
export const desktopShell = (): DesktopShell | undefined => (globalThis as { desktopShell?: DesktopShell }).desktopShell
