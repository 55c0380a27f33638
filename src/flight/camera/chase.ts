import { MathUtils, Vector3 } from 'three'
import { wrapAngle } from '@/core/maths'
import type { CameraController } from './CameraController'

const { lerp } = MathUtils

const scratch = new Vector3()

type Tracking = Pick<
  CameraController,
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

type Dolly = Pick<CameraController, 'config' | 'player' | 'targetPosition' | 'targetLookTarget' | '_proximityScale'>

/** The smaller the bird is drawn, the nearer the camera. */
export function dollyIn({ config, player, targetPosition, targetLookTarget, _proximityScale }: Dolly): void {
  if (_proximityScale >= 0.999) return
  const away = 1 - lerp(1, _proximityScale, config.swoopEffect.dollyAmount)
  const bird = (player.children[0] ?? player).getWorldPosition(scratch)
  targetPosition.lerp(bird, away)
  targetLookTarget.lerp(bird, away)
}

type Placement = Pick<
  CameraController,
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

/** The camera's own position counts too, so a shake added after the last frame dies away softly. */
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
