import type { SteamBridge } from './steam'

/** Functions that the desktop app offers to the page. Older apps lack some, so call each of them with `?.`. */
export interface DesktopShell {
  reportStartupMilestone?(name: string, details?: object): void
  reportRendererError?(kind: string, details?: object): void

  /** Switches full screen on or off. The window opens in full screen. */
  toggleFullScreen?(): void
  setAlwaysOnTop?(onTop: boolean): void
  /** Opens a web page in the player's own browser. */
  openExternalLink?(address: string): void
  closeApp?(): void

  isSteamEnabled?(): boolean
  isSteamDeck?(): boolean
  /** Language of the Steam client: "en", "zh_tw"… */
  getSteamLanguage?(): string
  activateAchievement?(id: string): void
  /** Shows Steam's on-screen keyboard beside a text field, whose rectangle is in whole CSS pixels. */
  showGamepadKeyboard?(field: { keyboardMode: 'SingleLine'; x: number; y: number; width: number; height: number }): void
  steam?: SteamBridge
}

/** The functions of the desktop app, undefined in a browser: `desktopShell()?.closeApp?.()`. */
export const desktopShell = (): DesktopShell | undefined => (globalThis as { desktopShell?: DesktopShell }).desktopShell
