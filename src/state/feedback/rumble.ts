import { isMobile } from '@/core/device/DevicePerformance'
import { desktopShell } from '@/host/desktopShell'
import { phoneBridge } from '@/host/phoneBridge'

/** The device with which the player is playing. */
interface InputDevice {
  device: 'gamepad' | 'keyboard'
  gamepad?: Gamepad | null
}

type Provider = () => InputDevice

let inputDevice: Provider | undefined

/** Sets the function that knows the device in use. Returns a function that removes it, unless it has been replaced. */
export function registerRumbleDeviceProvider(provider: Provider): () => void {
  inputDevice = provider
  return () => {
    if (inputDevice === provider) inputDevice = undefined
  }
}

/** Vibrates twice, shortly, for a discovery. */
export function successFeedback(): void {
  phoneBridge()?.notifySuccess().catch(ignore)
  rumbleGamepad(0.45, 120)
  setTimeout(() => rumbleGamepad(0.45, 120), 200)
}

/** Vibrates once, for long, when the soulmate is found. */
export function heavyFeedback(): void {
  phoneBridge()?.heavyImpact().catch(ignore)
  rumbleGamepad(1, 400)
}

/** Vibrates the gamepad in use, never on phones. `magnitude` is 0 to 1, `duration` in milliseconds. */
export async function rumbleGamepad(magnitude: number, duration: number): Promise<void> {
  if (isMobile()) return
  const { device, gamepad } = inputDevice?.() ?? {}
  if (device !== 'gamepad') return
  const level = Math.round(65535 * Math.min(1, Math.max(0, magnitude)))
  const answer = await desktopShell()?.steam?.inputVibrate?.(level, level, duration).catch(ignore)
  if (!answer?.success) rumbleStandardGamepad(magnitude, duration, gamepad)
}

/** Vibrates the player's gamepad if it can, else the first one that can. */
function rumbleStandardGamepad(magnitude: number, duration: number, own?: Gamepad | null): void {
  const connected = navigator.getGamepads?.() ?? []
  const candidates = own ? [connected[own.index] ?? own, ...connected] : connected
  candidates
    .find((pad) => pad?.vibrationActuator)
    ?.vibrationActuator.playEffect('dual-rumble', {
      duration,
      strongMagnitude: magnitude,
      weakMagnitude: 0.6 * magnitude,
    })
    .catch(ignore)
}

const ignore = () => undefined
