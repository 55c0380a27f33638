import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'

const { clamp, lerp, smoothstep } = MathUtils

/**
 * Chooses the pitch that the bird approaches. Thrust dips the nose, less while the bird climbs or is low in its band;
 * braking lifts it.
 */
export function choosePitch(
  flight: Pick<FlightState, 'altitudeConfig' | 'forwardMomentum' | '_mouseHeightOffset'>,
  frame: FlightFrame,
): void {
  const { BASE_FORWARD_TILT, SLOW_DOWN_PITCH_ANGLE } = GameConstants.PLAYER
  if (frame.thrusting) {
    const depth = -flight._mouseHeightOffset / flight.altitudeConfig.maxDescentOffset
    const room = 1 - smoothstep(depth, 0.6, 1)
    frame.pitch = BASE_FORWARD_TILT + (Math.PI / 16) * flight.forwardMomentum * room * (1 - frame.climb)
  } else {
    frame.pitch = frame.braking ? SLOW_DOWN_PITCH_ANGLE : BASE_FORWARD_TILT
  }
}

type Pitch = Pick<
  FlightState,
  | 'modelVisual'
  | 'pitchAmount'
  | '_accelPitch'
  | '_lastVelocityZ'
  | '_bankVelocity'
  | '_idleWobbleTime'
  | '_idleWobbleBlend'
>

/**
 * Eases the bird to its pitch, with small movements of the nose in banks, at changes of speed and, slowly up and down,
 * in calm flight.
 */
export function settlePitch(flight: Pitch, bird: PlayerObject, frame: FlightFrame): void {
  const { dt, bankFade, bankFraction } = frame
  const { bankNoseDipLow, bankNoseDipHigh } = flight.modelVisual
  const dip = bankFraction * lerp(bankNoseDipLow, bankNoseDipHigh, bankFade)
  const banking = Math.abs(flight._bankVelocity) * lerp(0.03, 0, bankFade)

  const speed = bird.velocity.z
  const acceleration = (speed - (flight._lastVelocityZ ?? speed)) / Math.max(dt, 0.001)
  flight._lastVelocityZ = speed
  const push = clamp(acceleration * lerp(0.0025, 0, bankFade), -0.12, 0.12)
  flight._accelPitch = lerp(flight._accelPitch, push, 6 * dt)
  const accelerating = flight._accelPitch * (flight._accelPitch > 0 ? 1 - frame.climb : 1)

  const phase = 2 * Math.PI * flight._idleWobbleTime
  const breath = 0.022 * Math.sin(0.18 * phase) + 0.012 * Math.sin(0.43 * phase)
  const calm = (1 - bankFade) * (1 - bankFraction) * flight._idleWobbleBlend

  frame.pitch += dip + banking + accelerating + breath * calm
  flight.pitchAmount = lerp(flight.pitchAmount, frame.pitch, Math.min(1, dt * GameConstants.PLAYER.TILT_SPEED))
}
