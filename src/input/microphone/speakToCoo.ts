import type { DeviceCalls, DeviceState } from '../DeviceState'
import { MicCooListener } from './MicCooListener'

type Microphone = Pick<DeviceState, '_mic'> & Pick<DeviceCalls, 'isPlayBlocked' | 'triggerCoo'>

/**
 * Switches cooing by microphone on or off. At most one microphone is open, however often the player switches while the
 * browser still asks for permission.
 */
export async function speakToCoo(input: Microphone, enabled: boolean, onFailure?: () => void): Promise<void> {
  if (!enabled) {
    input._mic?.stop()
    input._mic = null
    return
  }
  if (input._mic) return
  const mic = new MicCooListener(() => {
    if (!input.isPlayBlocked()) input.triggerCoo()
  })
  input._mic = mic
  const listening = await mic.start()
  if (listening || input._mic !== mic) return
  input._mic = null
  onFailure?.()
}
