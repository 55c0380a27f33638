import type { CameraState } from './CameraState'
import { type CameraConfigChanges, mergeCameraConfig } from './cameraConfig'

type Configured = Pick<CameraState, 'config' | '_defaultConfig' | 'baseOffset' | 'inputHandler'>

/** Applies new settings. If they change the distance, their base offset is ignored. */
export function configure(view: Configured, changes: CameraConfigChanges | undefined): void {
  if (!changes) {
    console.warn('CameraController: applyConfig was called with an undefined config. No changes were applied.')
    return
  }
  const { baseOffset } = view
  const config = mergeCameraConfig(view._defaultConfig, changes)
  if (config.distance !== view.config.distance) {
    if (baseOffset.lengthSq() === 0) baseOffset.z = -1
    const { x, y, z } = baseOffset.setLength(config.distance)
    config.baseOffset = { x, y, z }
  } else if (!baseOffset.copy(config.baseOffset).equals(view.config.baseOffset)) {
    config.distance = baseOffset.length()
  }
  view.config = config
  limitLookAround(view)
}

/** Tells the input devices how far the view around a braking bird may turn. */
export function limitLookAround({ config, inputHandler }: Pick<Configured, 'config' | 'inputHandler'>): void {
  const { maxHorizontal, maxVerticalUp, maxVerticalDown } = config.lookAround
  inputHandler?.setLookAroundLimits?.({ maxHorizontal, maxVerticalUp, maxVerticalDown })
}
