import type { CameraController } from '@/flight/camera/CameraController'

/** Applies the camera settings of the game: calmer and farther from the bird than the controller's defaults. */
export function applyCameraPreset(controller: CameraController, isPortrait: boolean): void {
  controller.applyConfig({
    ...controller.getConfig(),
    followSpeed: 2.1,
    lookSpeed: 3.7,
    baseOffset: { x: 0, y: 37, z: -58 },
    lookOffset: { x: 0, y: isPortrait ? 13 : 8, z: 0 },
    turnResponse: {
      enabled: false,
      maxSideOffset: 44.5,
      offsetSpeed: 0.2,
      returnSpeed: 0,
      velocityInfluence: 0,
      angularThreshold: 0,
    },
    prediction: { enabled: false, positionLookahead: 2, rotationLookahead: 0, smoothing: 0.85 },
    heightResponse: { enabled: false, maxHeightBoost: 0, speedThreshold: 20, heightSpeed: 0 },
    damping: { positionDamping: 0.85, rotationDamping: 0.85, velocityDamping: 0.85 },
  })
}
