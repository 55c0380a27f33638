/*
 * Exposes the settings of the camera that follows the bird, read from its controller whenever they
 * are asked for. Speeds are written straight into the config, whereas distance, offset and
 * look-around limits go through controller methods so that they get applied. The field of view
 * also touches the camera itself.
 */
import type { CameraController } from '@/flight/camera/CameraController'
import type { GameWorld } from '@/game/GameWorld'
import { type Accessor, follow, live } from '../records'

export function followingCamera({ camera }: GameWorld, controller: CameraController) {
  // Has no setter: it hands out the value held in the config, which cannot be replaced as a whole
  // through this row.
  const group = <Name extends keyof CameraController['config']>(
    name: Name,
  ): Accessor<CameraController['config'][Name]> => [() => controller.config[name]]
  const speed = (name: 'followSpeed' | 'lookSpeed'): Accessor<number> => [
    () => controller.config[name],
    (value) => {
      controller.config[name] = value
    },
  ]
  const { baseOffset } = controller
  const offset = (axis: 'x' | 'y' | 'z'): Accessor<number> => [
    () => baseOffset[axis],
    (value) => {
      baseOffset[axis] = value
      // The controller takes all three axes together, so the two that did not change are passed
      // along.
      controller.setBaseOffset(baseOffset.x, baseOffset.y, baseOffset.z)
    },
  ]
  const offsets = live({ x: offset('x'), y: offset('y'), z: offset('z') })
  const limits = follow(
    () => controller.config.lookAround,
    () => controller.applyConfig(controller.config), // also passes the limits on to the controls
  )
  return live({
    followSpeed: speed('followSpeed'),
    lookSpeed: speed('lookSpeed'),
    distance: [
      () => controller.config.distance,
      (distance: number) => controller.applyConfig({ ...controller.config, distance }),
    ],
    baseOffset: [() => offsets],
    lookOffset: group('lookOffset'),
    fov: [
      () => controller.initialFov,
      (fov: number) => {
        // Shifting by the difference keeps any temporary widening. With an initial 60 and a
        // current 66, setting 70 gives 76. The initial value must be updated last, as the
        // difference needs the old one.
        camera.fov += fov - controller.initialFov // takes effect while the game is paused, too
        // three.js ignores a new field of view until the projection matrix is rebuilt.
        camera.updateProjectionMatrix()
        controller.initialFov = fov
      },
    ],
    turnResponse: group('turnResponse'),
    prediction: group('prediction'),
    heightResponse: group('heightResponse'),
    damping: group('damping'),
    slowDownEffect: group('slowDownEffect'),
    lookAround: [() => limits],
    bankEffect: group('bankEffect'),
    flightLook: group('flightLook'),
  })
}
