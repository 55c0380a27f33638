import { isMobile } from '@/core/device/DevicePerformance'
import { phoneBridge } from '@/host/phoneBridge'
import { type GraphicsSettings, loadGraphicsSettings, saveGraphicsSettings } from './graphicsSettings'

/** Orientation in which a phone's screen is held. */
export type OrientationLock = NonNullable<GraphicsSettings['orientationLock']>

export const ORIENTATION_LOCKS: readonly OrientationLock[] = ['any', 'landscape', 'portrait']

/** True if the game can lock the orientation on this phone. In a browser this needs a page that fills the screen. */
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

/** Locks the orientation now. If the browser can't or refuses, nothing happens. */
export function lockScreenOrientation(lock: OrientationLock): void {
  const orientation = globalThis.screen?.orientation as Partial<ScreenOrientation> & {
    lock?(orientation: OrientationLock): Promise<void>
  }
  if (lock === 'any') orientation?.unlock?.()
  else orientation?.lock?.(lock).catch(() => {})
}

/** Changes to the next of the three options, and stores it. */
export function cycleOrientationLock(): OrientationLock {
  const next = ORIENTATION_LOCKS[(ORIENTATION_LOCKS.indexOf(readOrientationLock()) + 1) % ORIENTATION_LOCKS.length]
  writeOrientationLock(next)
  lockScreenOrientation(next)
  return next
}

export function applyStoredOrientationLock(): void {
  if (isMobile()) lockScreenOrientation(readOrientationLock())
}
