/*
 * Turns smoothed steering into bank, tilt and a new target heading. The turn speed is chosen
 * first, because the fade derived from it softens both the springs and the heading change. The
 * springs then move bank and tilt, and the heading step reads the resulting bank and its velocity.
 * Only the target heading changes here; the bird's own rotation follows it in followTargets.
 */
import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'

const { clamp, degToRad, lerp, smoothstep } = MathUtils

/** Sets the speed that decides how tightly the bird turns. Fast birds turn more calmly. */
export function chooseTurnSpeed(
  flight: Pick<FlightState, 'speedFeel' | '_presentationSpeed'>,
  bird: PlayerObject,
  frame: FlightFrame,
): void {
  const { z } = bird.velocity
  frame.turnSpeed = lerp(z, flight._presentationSpeed ?? z, flight.speedFeel.turnCoupling)
  // The fade rises from 0 at speed 38 to 1 at 62, so a turn speed of 50 gives 0.5.
  frame.bankFade = clamp((frame.turnSpeed - 38) / 24, 0, 1)
}

type Banking = Pick<
  FlightState,
  | 'steering'
  | 'maxTiltAngle'
  | 'rotationMomentum'
  | 'bankAmount'
  | '_bankVelocity'
  | 'tiltAmount'
  | '_tiltVelocity'
  | '_yawAnticipation'
>

/** Moves bank and tilt after the steering, on springs. Until the bank has built up, the nose leads into the turn. */
export function springBank(flight: Banking, frame: FlightFrame): void {
  const { dt, bankFade } = frame
  const { springK, springCLow, springCHigh, maxBankAngleDeg, antSpeedFloor } = flight.steering
  const { rotationMomentum: momentum } = flight
  // Lean has the opposite sign to momentum: momentum 0.5 gives -0.375, and momentum 1 gives -1.
  const lean = -momentum * (0.5 + 0.5 * Math.abs(momentum)) // gentle steering leans less than in proportion
  const maxBank = degToRad(maxBankAngleDeg)
  const damping = lerp(springCLow, springCHigh, bankFade)

  // The velocity is updated before the position that uses it, which keeps a stepped spring
  // steadier than the reverse order.
  flight._bankVelocity += (-springK * (flight.bankAmount - lean * maxBank) - damping * flight._bankVelocity) * dt
  flight.bankAmount += flight._bankVelocity * dt
  flight._tiltVelocity +=
    (-springK * (flight.tiltAmount - lean * flight.maxTiltAngle) - damping * flight._tiltVelocity) * dt
  flight.tiltAmount += flight._tiltVelocity * dt

  frame.bankFraction = Math.min(Math.abs(flight.bankAmount) / maxBank, 1)
  // The lead is full up to 15 % of the maximum bank and gone from 65 %, where the bank itself
  // carries the turn.
  const building = 1 - smoothstep(frame.bankFraction, 0.15, 0.65)
  const lead = lean * (Math.PI / 11) * building * lerp(1, antSpeedFloor, bankFade)
  flight._yawAnticipation = lerp(flight._yawAnticipation, lead, 8 * dt)
}

type Heading = Pick<
  FlightState,
  | 'steering'
  | 'controlConfig'
  | 'avoidanceConfig'
  | 'rotationMomentum'
  | 'bankAmount'
  | '_bankVelocity'
  | '_rawSteerInput'
  | '_turnImpulse'
  | '_turnCeilingScale'
  | '_avoidanceFallbackActive'
  | '_avoidanceSteerInput'
  | 'targetPlayerRotation'
>

/** Turns the heading. Most of a turn comes from the bank, its beginning directly from the controls. */
export function turnHeading(flight: Heading, { dt, turnSpeed, turnScale, bankFade }: FlightFrame): void {
  const { steering, bankAmount: bank, _rawSteerInput: steer } = flight
  // Agility falls with the square of speed: twice the default speed leaves a quarter. The floor of
  // 24 limits how sharply a slow bird turns.
  const agility = (GameConstants.PLAYER.DEFAULT_SPEED / Math.max(turnSpeed, 24)) ** 2

  const wish = steer * flight.controlConfig.maxRotationMomentum * flight._turnCeilingScale
  const direct =
    lerp(flight.rotationMomentum, wish, steering.directImmediacy) *
    lerp(steering.directTurnScaleLow, steering.directTurnScaleHigh, bankFade)
  const kick = Math.sign(steer) * flight._turnImpulse * steering.turnImpulseGain
  // The minus sign undoes the inverted lean, so the bank turns the same way as the steering. A
  // bank of -0.5 yields 0.2875 before scaling, one of -1 yields 1.
  const banked =
    -bank * (0.15 + 0.85 * Math.abs(bank)) * lerp(steering.bankTurnScaleLow, steering.bankTurnScaleHigh, bankFade)
  const banking = flight._bankVelocity * lerp(0.06, 0, bankFade)
  const fleeing = flight._avoidanceFallbackActive
    ? flight._avoidanceSteerInput * flight.avoidanceConfig.fallbackTurnBoost
    : 0

  // The banking and avoidance terms stay outside the agility factor, so high speed doesn't weaken
  // the escape from an obstacle through agility.
  flight.targetPlayerRotation += ((direct + kick + banked) * agility + banking + fleeing) * turnScale * dt
}
