import { isMobile } from '@/core/device/DevicePerformance'
import { phoneBridge } from '@/host/phoneBridge'
import { type GraphicsSettings, loadGraphicsSettings, saveGraphicsSettings } from './graphicsSettings'

/** How a phone's screen may turn. */
export type OrientationLock = NonNullable<GraphicsSettings['orientationLock']>

export const ORIENTATION_LOCKS: readonly OrientationLock[] = ['any', 'landscape', 'portrait']

/** Whether this phone lets the game hold its screen. A browser does so only for a page that fills the screen. */
export const isOrientationLockAvailable = (): boolean =>
  isMobile() &&
  'lock' in (screen.orientation ?? {}) &&
  (phoneBridge() !== null || matchMedia('(display-mode: standalone), (display-mode: fullscreen)').matches)

export function readOrientationLock(): OrientationLock {
  const { orientationLock } = loadGraphicsSettings()
  return ORIENTATION_LOCKS.find((lock) => lock === orientationLock) ?? 'any'
}

export function writeOrientationLock(orientationLock: OrientationLock): void {
  saveGraphicsSettings({ ...loadGraphicsSettings(), orientationLock })
}

/** Now. A browser that can't, or won't, leaves the screen as it is. */
export function lockScreenOrientation(lock: OrientationLock): void {
  const orientation = globalThis.screen?.orientation as Partial<ScreenOrientation> & {
    lock?(orientation: OrientationLock): Promise<void>
  }
  if (lock === 'any') orientation?.unlock?.()
  else orientation?.lock?.(lock).catch(() => {})
}

/** The next of the three, at once and for all games to come. */
export function cycleOrientationLock(): OrientationLock {
  const next = ORIENTATION_LOCKS[(ORIENTATION_LOCKS.indexOf(readOrientationLock()) + 1) % ORIENTATION_LOCKS.length]
  writeOrientationLock(next)
  lockScreenOrientation(next)
  return next
}

export function applyStoredOrientationLock(): void {
  if (isMobile()) lockScreenOrientation(readOrientationLock())
}
