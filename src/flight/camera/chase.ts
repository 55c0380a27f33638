import { MathUtils, Vector3 } from 'three'
import { wrapAngle } from '@/core/maths'
import type { CameraState } from './CameraState'
import { aim } from './targets'

const { lerp } = MathUtils

const scratch = new Vector3()

type Tracking = Pick<
  CameraState,
  'config' | 'player' | 'playerVelocity' | 'playerAngularVelocity' | 'previousPlayerPosition' | 'previousPlayerRotation'
>

export function trackBird(view: Tracking, dt: number): void {
  if (dt <= 0) return
  const { player, previousPlayerPosition } = view
  const { velocityDamping, rotationDamping } = view.config.damping
  const velocity = scratch.subVectors(player.position, previousPlayerPosition).divideScalar(dt)
  view.playerVelocity.lerp(velocity, 1 - velocityDamping)
  const turned = wrapAngle(player.rotation.y - view.previousPlayerRotation)
  view.playerAngularVelocity = lerp(view.playerAngularVelocity, turned / dt, 1 - rotationDamping)
  previousPlayerPosition.copy(player.position)
  view.previousPlayerRotation = player.rotation.y
}

type Placement = Pick<
  CameraState,
  | 'config'
  | 'camera'
  | 'player'
  | 'currentPosition'
  | 'currentLookTarget'
  | 'targetPosition'
  | 'targetLookTarget'
  | '_smoothDutch'
  | '_smoothHeightDip'
  | '_prevDipOffset'
>

/**
 * Moves the camera towards its target. The camera's own position counts too, so that a shake that was added after the
 * previous frame fades softly.
 */
export function placeCamera(view: Placement, dt: number): void {
  const { camera, currentPosition, currentLookTarget, targetPosition, targetLookTarget, _prevDipOffset } = view
  const { followSpeed, lookSpeed, damping } = view.config
  const dip = scratch.set(0, Math.abs(view._smoothHeightDip) > 0.01 ? view._smoothHeightDip : 0, 0)
  dip.applyQuaternion(view.player.quaternion)
  if (damping.positionDamping > 0) {
    camera.position.sub(_prevDipOffset)
    currentPosition.lerp(targetPosition, dt * followSpeed).lerp(camera.position, 1 - damping.positionDamping)
    currentLookTarget.lerp(targetLookTarget, dt * lookSpeed)
    camera.position.copy(currentPosition).add(_prevDipOffset.copy(dip))
    camera.lookAt(currentLookTarget)
  } else {
    camera.position.lerp(targetPosition, dt * followSpeed).add(dip)
    camera.lookAt(targetLookTarget)
  }
  if (Math.abs(view._smoothDutch) > 0.001) camera.rotateZ(view._smoothDutch)
}

export function snapCamera(view: Tracking & Placement & Parameters<typeof aim>[0]): void {
  const { camera, player, currentPosition, currentLookTarget } = view
  view.dynamicOffset.set(0, 0, 0)
  view.playerVelocity.set(0, 0, 0)
  view.playerAngularVelocity = 0
  view.previousPlayerPosition.copy(player.position)
  view.previousPlayerRotation = player.rotation.y
  aim(view, 1 / 60)
  camera.position.copy(currentPosition.copy(view.targetPosition))
  camera.lookAt(currentLookTarget.copy(view.targetLookTarget))
}
