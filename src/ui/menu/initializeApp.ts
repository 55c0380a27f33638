import { buildType } from '@/core/build'
import { desktopShell } from '@/host/desktopShell'
import { phoneBridge } from '@/host/phoneBridge'
import { loadGraphicsSettings } from '@/state/graphicsSettings'
import type { GameStore } from '@/state/store'

/** Loads records and settings and sets up the window, during the splash screen. Nothing waits for it. */
export async function initializeApp(store: GameStore, onBackButton: () => void): Promise<void> {
  await store.initializeStore()
  store.loadControlSettings()
  store.loadFullScreenSetting()
  store.loadCluesEnabled()
  store.loadClueDensity()
  store.loadReducedMotion()

  const shell = desktopShell()
  if (!store.isFullScreen) shell?.toggleFullScreen?.() // the window of the desktop app opens in full screen
  if (loadGraphicsSettings().alwaysOnTopEnabled) shell?.setAlwaysOnTop?.(true)

  const phone = buildType === 'mobile' && phoneBridge()
  if (!phone) return
  await phone.clearStatusBar().catch(() => {})
  if (phone.platform === 'android') await phone.onBackButton(onBackButton).catch(() => {})
}
