import { Euler, MathUtils, Vector3 } from 'three'
import type { CameraState } from './CameraState'

const { clamp, lerp, smoothstep } = MathUtils

const offset = new Vector3()
const lookAngles = new Euler(0, 0, 0, 'YXZ')

type Swing = Pick<
  CameraState,
  'config' | 'dynamicOffset' | 'playerVelocity' | 'playerAngularVelocity' | '_reducedMotion'
>

/** Moves the camera to the outside of a turn, and up at speed. */
export function swingInTurns(view: Swing, dt: number): void {
  const { turnResponse, heightResponse } = view.config
  const { dynamicOffset, playerAngularVelocity: turning } = view
  if (!turnResponse.enabled) {
    dynamicOffset.set(0, 0, 0)
    return
  }
  const speed = view.playerVelocity.length()
  const turnRate = Math.abs(turning)
  let side = 0
  if (turnRate > turnResponse.angularThreshold) {
    const swing = Math.min(turnRate / 3, 1) * Math.min(speed / Math.max(turnResponse.velocityInfluence, 0.001), 1)
    side = -Math.sign(turning) * turnResponse.maxSideOffset * swing * (view._reducedMotion ? 0.3 : 1)
  }
  dynamicOffset.x = lerp(dynamicOffset.x, side, dt * (side ? turnResponse.offsetSpeed : turnResponse.returnSpeed))
  if (heightResponse.enabled) {
    const { speedThreshold, maxHeightBoost, heightSpeed } = heightResponse
    const height = Math.min(Math.max(0, speed - speedThreshold) / Math.max(speedThreshold, 0.001), 1) * maxHeightBoost
    dynamicOffset.y = lerp(dynamicOffset.y, height, dt * heightSpeed)
  }
}

/** Works out the position that the camera approaches, and the point that it looks at. */
export function aim(view: CameraTarget & LookTarget & Dolly, dt: number): void {
  aimCamera(view, dt)
  aimAtBird(view)
  dollyIn(view)
}

type CameraTarget = Pick<
  CameraState,
  | 'config'
  | 'player'
  | 'baseOffset'
  | 'dynamicOffset'
  | 'targetPosition'
  | 'playerVelocity'
  | 'isSlowingDown'
  | 'slowDownIntensity'
  | 'introZoomIntensity'
  | 'currentLookOffsetX'
  | 'currentLookOffsetY'
  | 'flightLookOffsetX'
  | 'flightLookOffsetY'
  | '_flightLookBlend'
  | '_flightUpAssistIntensity'
  | '_distanceScale'
  | '_reducedMotion'
  | '_swoopIntensity'
  | '_smoothAltitudeFollow'
  | '_idleTime'
>

function aimCamera(view: CameraTarget, dt: number): void {
  const { config, player, targetPosition } = view
  const { upwardAssist } = config.flightLook
  offset.copy(view.baseOffset).multiplyScalar(view._distanceScale).add(view.dynamicOffset)
  offset.multiplyScalar(lerp(1, config.introZoom.distanceMultiplier, view.introZoomIntensity))
  if (upwardAssist.enabled) {
    offset.y += upwardAssist.heightBoost * view._flightUpAssistIntensity
    offset.z -= upwardAssist.pullback * view._flightUpAssistIntensity
  }
  turnByLook(view, dt)
  targetPosition.copy(player.position).add(offset.applyQuaternion(player.quaternion))
  if (config.prediction.enabled) {
    targetPosition.addScaledVector(view.playerVelocity, config.prediction.positionLookahead)
  }
  targetPosition.y += followAltitude(view, dt)
  targetPosition.y += config.slowDownEffect.heightBoost * view.slowDownIntensity
  targetPosition.y += swoopLift(view)
  drift(view, dt)
}

function turnByLook(view: CameraTarget, dt: number): void {
  view._flightLookBlend = lerp(view._flightLookBlend, view.isSlowingDown ? 0 : 1, Math.min(1, 5 * dt))
  const yaw = view.currentLookOffsetX + view.flightLookOffsetX * view._flightLookBlend
  const pitch = view.currentLookOffsetY + view.flightLookOffsetY * view._flightLookBlend
  offset.applyEuler(lookAngles.set(-pitch, yaw, 0))
}

function followAltitude(view: CameraTarget, dt: number): number {
  const { enabled, scale, maxUp, maxDown, smoothing } = view.config.altitudeFollow
  if (!enabled) {
    view._smoothAltitudeFollow = lerp(view._smoothAltitudeFollow, 0, Math.min(1, 4 * dt))
    return 0
  }
  const height = (view.player.userData.mouseHeightOffset ?? 0) * scale * (view._reducedMotion ? 0.4 : 1)
  const share = Math.min(1, dt * Math.max(0, smoothing))
  view._smoothAltitudeFollow = lerp(view._smoothAltitudeFollow, clamp(height, -maxDown, maxUp), share)
  return view._smoothAltitudeFollow
}

function swoopLift({ config, _swoopIntensity: swoop, _reducedMotion }: CameraTarget): number {
  const { heightDrop, clearanceLift, clearanceStart } = config.swoopEffect
  const lift = clearanceLift * smoothstep(swoop, clearanceStart, 1) - heightDrop * swoop
  const soar = smoothstep(swoop, config.lowSoar.start, config.lowSoar.end)
  return (lift - config.lowSoar.cameraDrop * soar) * (_reducedMotion ? 0.15 : 1)
}

/** Lets the camera drift slowly, so that the picture is never quite still. */
function drift(view: CameraTarget, dt: number): void {
  const { idleBreathe = 1 } = view.config.bankEffect
  if (view._reducedMotion || idleBreathe <= 0.001) return
  view._idleTime += dt
  view.targetPosition.y += 1.1 * Math.sin(0.55 * view._idleTime) * idleBreathe
  view.targetPosition.x += 0.9 * Math.sin(0.34 * view._idleTime + 1.3) * idleBreathe
}

type LookTarget = Pick<
  CameraState,
  | 'config'
  | 'player'
  | 'playerVelocity'
  | 'targetLookTarget'
  | '_reducedMotion'
  | '_swoopIntensity'
  | '_prevSwoopIntensity'
  | '_smoothSwoopDelta'
  | '_smoothAltitudeFollow'
>

function aimAtBird(view: LookTarget): void {
  const { config, player, targetLookTarget } = view
  const { lookAhead, prediction } = config
  targetLookTarget.copy(player.position).add(config.lookOffset)
  if (lookAhead.enabled && lookAhead.distance) {
    const { distance, speedScale = 0, maxDistance = Number.POSITIVE_INFINITY } = lookAhead
    const ahead = Math.min(distance + view.playerVelocity.length() * speedScale, maxDistance)
    targetLookTarget.add(offset.set(0, 0, ahead).applyQuaternion(player.quaternion))
  }
  if (prediction.enabled) targetLookTarget.addScaledVector(view.playerVelocity, prediction.rotationLookahead)
  if (config.altitudeFollow.enabled) targetLookTarget.y += lookAlongAltitude(view)
  targetLookTarget.y += tiltIntoDive(view)
}

function lookAlongAltitude({ config, player, _smoothAltitudeFollow: height }: LookTarget): number {
  const { lookRatioUp, lookRatioDown, climbLookLift, descentLookDrop, maxUp, maxDown } = config.altitudeFollow
  const intent = player.userData.verticalIntentSmoothed ?? 0
  const climbing = intent < -0.06
  const below = !climbing && (intent > 0.06 || height < 0)
  const above = clamp(height / Math.max(0.001, maxUp), 0, 1)
  const follow = height * clamp(below ? lookRatioDown : lookRatioUp, 0, 1.2)
  if (climbing) return follow + climbLookLift * Math.max(clamp(-intent, 0, 1), above)
  if (height > 0.001) return follow + climbLookLift * above ** 0.85
  if (height < -0.001) return follow - descentLookDrop * clamp(-height / Math.max(0.001, maxDown), 0, 1) ** 0.9
  return follow
}

function tiltIntoDive(view: LookTarget): number {
  const { _swoopIntensity: swoop, _prevSwoopIntensity: previous } = view
  view._prevSwoopIntensity = swoop
  if (swoop <= 0.001 && previous <= 0.001) return 0
  const { lowSoar, swoopEffect } = view.config
  const soar = smoothstep(swoop, lowSoar.start, lowSoar.end)
  const tilt = swoopEffect.pitchDown * (1 - clamp(lowSoar.flattenPitch, 0, 1) * soar)
  view._smoothSwoopDelta = lerp(view._smoothSwoopDelta, swoop - previous, 0.1)
  return (lowSoar.lookLift * soar - view._smoothSwoopDelta * tilt * 800) * (view._reducedMotion ? 0.15 : 1)
}

type Dolly = Pick<CameraState, 'config' | 'player' | 'targetPosition' | 'targetLookTarget' | '_proximityScale'>

/** Moves the camera closer to a bird that is drawn smaller. */
function dollyIn({ config, player, targetPosition, targetLookTarget, _proximityScale }: Dolly): void {
  if (_proximityScale >= 0.999) return
  const away = 1 - lerp(1, _proximityScale, config.swoopEffect.dollyAmount)
  const bird = (player.children[0] ?? player).getWorldPosition(offset)
  targetPosition.lerp(bird, away)
  targetLookTarget.lerp(bird, away)
}
