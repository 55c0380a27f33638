import { MathUtils, QuadraticBezierCurve3, Quaternion, type Vector3 } from 'three'
import type { RoofPoint } from '../landingPlace'
import type { CameraState } from './CameraState'
import { placeCamera } from './chase'

const { clamp, lerp, smoothstep } = MathUtils

type Way = Pick<
  CameraState,
  | 'camera'
  | 'config'
  | 'currentPosition'
  | 'currentLookTarget'
  | 'targetPosition'
  | 'targetLookTarget'
  | '_perchEnterT'
  | '_perchEnterFromPos'
  | '_perchEnterFromTurn'
>

type Landing = Way &
  Pick<
    CameraState,
    'player' | 'isPerched' | '_perchRoof' | '_perchYaw' | '_perchPitch' | '_perchFacing' | '_perchEnterBirdPos'
  >

export function perch(view: Landing, on: boolean, roof: RoofPoint | null): void {
  const { camera, player } = view
  view.isPerched = on
  view._perchRoof = on ? roof : null
  view._perchEnterT = 0
  view._perchEnterFromPos.copy(camera.position)
  view._perchEnterFromTurn.copy(camera.quaternion)
  if (!on) return
  view._perchYaw = view._perchFacing = player.rotation.y
  view._perchPitch = 0
  bodyOf(view, view._perchEnterBirdPos)
}

type Perched = Landing & Pick<CameraState, 'inputHandler' | 'initialFov' | '_prevDipOffset'>

/** Moves the camera by one frame of the view from a roof. */
export function lookFromRoof(view: Perched, dt: number): void {
  const { camera, currentPosition, currentLookTarget, targetPosition, targetLookTarget } = view
  const { moveSpeed, lookFollow, fovSpeed } = view.config.perch
  const seconds = Math.min(1, dt)
  placeEye(view)
  turnHead(view, seconds)
  addGaze(view, targetLookTarget.copy(targetPosition))
  if (view._perchEnterT < 1) {
    flyToRoof(view, seconds)
  } else {
    currentPosition.lerp(targetPosition, Math.min(1, seconds * moveSpeed))
    currentLookTarget.lerp(targetLookTarget, Math.min(1, seconds * lookFollow))
    camera.position.copy(currentPosition)
    camera.lookAt(currentLookTarget)
  }
  view._prevDipOffset.set(0, 0, 0) // there is no dip outside flight
  if (Math.abs(camera.fov - view.initialFov) > 0.01) {
    camera.fov = lerp(camera.fov, view.initialFov, Math.min(1, seconds * fovSpeed))
    camera.updateProjectionMatrix()
  }
}

function placeEye(view: Perched): void {
  const { _perchRoof: roof, _perchFacing: facing, targetPosition: eye } = view
  const { eyeHeight, forwardNudge } = view.config.perch
  if (roof) eye.set(roof.x, roof.roofY, roof.z)
  else bodyOf(view, eye)
  eye.x += Math.sin(facing) * forwardNudge
  eye.y += eyeHeight
  eye.z += Math.cos(facing) * forwardNudge
}

function turnHead(view: Perched, seconds: number): void {
  const { inputHandler: controls, config } = view
  const { keyTurnSpeed, stickTurnSpeed, stickPitchSpeed, mouseLookSensitivity, invertX, invertY } = config.perch
  if (!controls) return
  view._perchYaw += (controls.getInputState?.().rotationAxisX ?? 0) * keyTurnSpeed * seconds
  const stick = controls.getLookStick?.()
  if (stick && (stick.x || stick.y)) {
    view._perchYaw -= stick.x * stickTurnSpeed * seconds
    view._perchPitch -= stick.y * stickPitchSpeed * seconds
  } else if (controls.consumePerchLookDelta) {
    const { x, y } = controls.consumePerchLookDelta()
    view._perchYaw -= x * mouseLookSensitivity * (invertX ? -1 : 1)
    view._perchPitch -= y * mouseLookSensitivity * (invertY ? -1 : 1)
  }
  view._perchPitch = clamp(view._perchPitch, config.perch.minPitch, config.perch.maxPitch)
}

/** Moves a point from the eye to one unit ahead in the direction of the view, which always sways a little. */
function addGaze({ config, _perchYaw, _perchPitch }: Perched, eye: Vector3): void {
  const { idleSway, minPitch } = config.perch
  const time = performance.now() / 1000
  const yaw = _perchYaw + Math.sin(0.32 * time) * idleSway
  const pitch = clamp(_perchPitch + 0.6 * Math.sin(0.27 * time + 1.3) * idleSway, minPitch, 1.4)
  eye.x += Math.sin(yaw) * Math.cos(pitch)
  eye.y += Math.sin(pitch)
  eye.z += Math.cos(yaw) * Math.cos(pitch)
}

const arc = new QuadraticBezierCurve3()

/** Moves the camera to the roof on an arc through the bird, as if into its eyes. */
function flyToRoof(view: Perched, seconds: number): void {
  const { camera, targetPosition, currentPosition, currentLookTarget } = view
  const share = advance(view, seconds)
  arc.v0.copy(view._perchEnterFromPos)
  arc.v2.copy(targetPosition)
  arc.v1.addVectors(arc.v0, arc.v2).multiplyScalar(-0.5).addScaledVector(view._perchEnterBirdPos, 2)
  arc.getPoint(share, currentPosition)
  addGaze(view, currentLookTarget.copy(currentPosition))
  camera.position.copy(currentPosition)
  camera.lookAt(currentLookTarget)
  turnSoFar(view, share)
}

/** Moves the camera from the roof back behind the bird, and fades into the position that it has in flight. */
export function returnFromRoof(view: Parameters<typeof placeCamera>[0] & Way, dt: number): void {
  const { camera, currentPosition, currentLookTarget } = view
  if (view._perchEnterT === 0) {
    currentPosition.copy(view.targetPosition)
    currentLookTarget.copy(view.targetLookTarget)
  }
  const share = advance(view, dt)
  camera.position.copy(currentPosition).add(view._prevDipOffset)
  placeCamera(view, dt)
  turnSoFar(view, share)
  camera.position.lerpVectors(view._perchEnterFromPos, camera.position, share)
}

function advance(view: Way, seconds: number): number {
  view._perchEnterT = Math.min(1, view._perchEnterT + seconds / Math.max(0.001, view.config.perch.enterDuration))
  return smoothstep(view._perchEnterT, 0, 1)
}

const wanted = new Quaternion()

/** Turns the camera to a share of the way between its old and its new direction, however far they are apart. */
function turnSoFar({ camera, _perchEnterFromTurn }: Way, share: number): void {
  wanted.copy(camera.quaternion)
  camera.quaternion.copy(_perchEnterFromTurn).slerp(wanted, share)
}

const bodyOf = ({ player }: Pick<CameraState, 'player'>, out: Vector3): Vector3 =>
  (player.children[0] ?? player).getWorldPosition(out)
