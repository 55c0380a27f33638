import { MathUtils, type Object3D, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'

const { clamp, lerp } = MathUtils

type Readouts = Pick<
  FlightState,
  | 'pitchAmount'
  | 'tiltAmount'
  | 'bankAmount'
  | 'rotationMomentum'
  | '_altFlowPitch'
  | '_mouseHeightOffset'
  | '_smoothedAltitudeIntentY'
  | '_bankWorldOffset'
  | '_prevYawForRate'
>

/** Writes what camera, effects and the game loop read about the bird into its `userData`. */
export function writeReadouts(flight: Readouts, bird: PlayerObject, { dt, bankFade }: FlightFrame): void {
  const data = bird.userData
  const yaw = bird.rotation.y
  const turned = yaw - (flight._prevYawForRate ?? yaw)
  flight._prevYawForRate = yaw
  data.yawRate = dt > 0 ? clamp(turned / dt, -3, 3) : 0
  data.pitchAmount = flight.pitchAmount + flight._altFlowPitch
  data.mouseHeightOffset = flight._mouseHeightOffset
  data.verticalIntentSmoothed = flight._smoothedAltitudeIntentY
  data.bankOffset = flight._bankWorldOffset
  data.bankAmount = flight.bankAmount
  data.rollAmount = flight.tiltAmount + flight.bankAmount
  data.bankFade = bankFade
  data.rotationMomentum = flight.rotationMomentum
}

type Model = Pick<
  FlightState,
  | 'tricks'
  | 'modelVisual'
  | 'maxPlayerSpeed'
  | 'tiltAmount'
  | 'bankAmount'
  | '_yawAnticipation'
  | '_visualPitchSmoothed'
  | '_idleWobbleTime'
  | '_idleWobbleBlend'
  | '_mouseHeightOffset'
  | '_modelBasePosition'
  | '_bankWorldOffset'
  | '_rollAngle'
>

/**
 * Places and turns the model around the bird's position. In a bank it swings about a point below it, and it pitches
 * about a pivot of its own. Every frame starts from the model's base position, so nothing adds up.
 */
export function poseModel(flight: Model, bird: PlayerObject, model: Object3D, frame: FlightFrame): void {
  const { modelVisual, bankAmount: bank, _modelBasePosition: base } = flight
  const { BASE_FORWARD_TILT, DEFAULT_SPEED } = GameConstants.PLAYER
  const scale = model.scale.x || 1

  const wanted = bird.userData.pitchAmount ?? 0
  const pitch = lerp(flight._visualPitchSmoothed, wanted, Math.min(1, 2.8 * frame.dt))
  flight._visualPitchSmoothed = pitch
  model.rotation.set(pitch, flight._yawAnticipation, flight.tiltAmount * modelVisual.tiltScale + bank)

  const sin = Math.sin(pitch - BASE_FORWARD_TILT)
  const rise = 1 - Math.cos(pitch - BASE_FORWARD_TILT)
  const pivotY = modelVisual.pitchPivotY * scale
  const pivotZ = modelVisual.pitchPivotZ * scale

  const rush = Math.max(0, bird.velocity.z - DEFAULT_SPEED) / (flight.maxPlayerSpeed - DEFAULT_SPEED)
  const radius = modelVisual.swingRadiusBase + modelVisual.swingRadiusSpeed * rush
  const swing = flight._bankWorldOffset.set(-Math.sin(bank) * radius, (Math.cos(bank) - 1) * radius, 0)

  const calm = (1 - frame.bankFade) * (1 - frame.bankFraction) * flight._idleWobbleBlend
  const bob = 0.3 * Math.sin(2 * Math.PI * 1.2 * flight._idleWobbleTime) * calm

  model.position.copy(base).add(swing)
  model.position.y += bob + flight._mouseHeightOffset + pivotY * rise + pivotZ * sin
  model.position.z += pivotZ * rise - pivotY * sin
  if (flight._rollAngle !== 0) rollModel(flight, model, scale)
  swing.applyQuaternion(bird.quaternion)
}

/** Scales the model. 1 is the size that it had at the first call. */
export function scaleModel(flight: Pick<FlightState, 'playerObject' | '_baseModelScale'>, scale: number): void {
  const model = flight.playerObject?.children[0]
  if (!model) return
  flight._baseModelScale ??= model.scale.x
  model.scale.setScalar(flight._baseModelScale * scale)
}

const shift = new Vector3()

/** Turns the model about an axis through its body instead of its feet. */
function rollModel({ tricks, _rollAngle: angle }: Model, model: Object3D, scale: number): void {
  const x = tricks.rollPivotX * scale
  const y = tricks.rollPivotY * scale
  const sin = Math.sin(angle)
  const cos = Math.cos(angle)
  shift.set(x * (1 - cos) + y * sin, y * (1 - cos) - x * sin, 0).applyQuaternion(model.quaternion)
  model.position.add(shift)
  model.rotateZ(angle)
}
