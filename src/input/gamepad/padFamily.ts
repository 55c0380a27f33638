import { desktopShell } from '@/host/desktopShell'
import type { DeviceState } from '../DeviceState'
import type { GamepadType } from './padState'

/**
 * Family of a gamepad, which decides the symbols that are shown for its buttons. Browsers put the maker's name or USB
 * number into the id.
 */
export function padFamily(id: string): GamepadType {
  if (/054c|dualsense|dualshock|playstation|sony/i.test(id)) return 'playstation'
  if (/057e|nintendo|joy-con|pro controller/i.test(id)) return 'nintendo'
  if (/045e|xbox|xinput/i.test(id)) return 'xbox'
  return 'generic'
}

export function steamPadFamily(type: string): GamepadType {
  if (/ps|playstation|dualsense|dualshock|sony/i.test(type)) return 'playstation'
  if (/switch|nintendo|joycon|joy-con/i.test(type)) return 'nintendo'
  if (/xbox|xinput|deck|steam/i.test(type)) return 'xbox'
  return 'generic'
}

/** Asks Steam for the controller's family, once after Steam Input is switched on. Without an answer nothing changes. */
export async function askSteamPadFamily(input: Pick<DeviceState, '_pad' | '_gamepadType'>): Promise<void> {
  if (input._pad.steamTypeAsked) return
  input._pad.steamTypeAsked = true
  try {
    const answer = await desktopShell()?.steam?.inputControllerType?.()
    const type = answer?.type ?? ''
    if (!/^(none|unknown)?$/i.test(type)) input._gamepadType = steamPadFamily(type)
  } catch {}
}
