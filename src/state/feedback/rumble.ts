import { isMobile } from '@/core/device/DevicePerformance'
import { desktopShell } from '@/host/desktopShell'
import { phoneBridge } from '@/host/phoneBridge'

/** What the player has in their hands. */
interface InputDevice {
  device: 'gamepad' | 'keyboard'
  gamepad?: Gamepad | null
}

type Provider = () => InputDevice

let inputDevice: Provider | undefined

/** The running game tells here which device is in use. Returns what ends that, unless another game has taken over. */
export function registerRumbleDeviceProvider(provider: Provider): () => void {
  inputDevice = provider
  return () => {
    if (inputDevice === provider) inputDevice = undefined
  }
}

/** A discovery: two short beats. */
export function successFeedback(): void {
  phoneBridge()?.notifySuccess().catch(ignore)
  rumbleGamepad(0.45, 120)
  setTimeout(() => rumbleGamepad(0.45, 120), 200)
}

/** The soulmate: one long one. */
export function heavyFeedback(): void {
  phoneBridge()?.heavyImpact().catch(ignore)
  rumbleGamepad(1, 400)
}

/** `magnitude` is 0 to 1, `duration` milliseconds. Only for who plays with a gamepad, and never on phones. */
export async function rumbleGamepad(magnitude: number, duration: number): Promise<void> {
  if (isMobile()) return
  const { device, gamepad } = inputDevice?.() ?? {}
  if (device !== 'gamepad') return
  const level = Math.round(65535 * Math.min(1, Math.max(0, magnitude)))
  const answer = await desktopShell()?.steam?.inputVibrate?.(level, level, duration).catch(ignore)
  if (!answer?.success) rumbleStandardGamepad(magnitude, duration, gamepad)
}

/** The player's own gamepad if it can, else the first that can. */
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
