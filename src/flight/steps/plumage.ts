import { MathUtils } from 'three'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightFrame } from '../frame'
import type { PlayerManager } from '../PlayerManager'

const { damp, lerp, smoothstep } = MathUtils

type Feathers = Pick<
  PlayerManager,
  | 'minPlayerSpeed'
  | 'maxPlayerSpeed'
  | 'targetPlayerVelocity'
  | '_presentationSpeed'
  | '_rollTuckBlend'
  | '_tailHoldTime'
  | '_tailSpeedUniform'
  | '_iriTimeUniform'
>

/** The tail narrows after a second at high speed, and in a roll. */
export function shapeFeathers(flight: Feathers, { dt, climb }: FlightFrame): void {
  const speed = flight._presentationSpeed ?? flight.targetPlayerVelocity.z
  const share = (speed - flight.minPlayerSpeed) / (flight.maxPlayerSpeed - flight.minPlayerSpeed)
  flight._tailHoldTime = share >= 0.85 && climb <= 0.01 ? flight._tailHoldTime + dt : 0
  const narrow = flight._tailHoldTime > 1 || flight._rollTuckBlend > 0.4
  const tail = flight._tailSpeedUniform
  tail.value = lerp(tail.value, narrow ? 1 : 0, Math.min(1, dt * (narrow ? 12 : 4)))
  flight._iriTimeUniform.value += dt
}

type PoseBlends = Pick<
  PlayerManager,
  | 'pose'
  | '_presentationSpeed'
  | '_glideAmount'
  | '_swoopPitch'
  | '_rollTuckBlend'
  | '_wingSweepBlend'
  | '_brakeFlareBlend'
  | '_flutterBlend'
>

/** A fast glide sweeps the wings back, a dive makes them flutter, braking spreads tail and legs. */
export function blendPose(flight: PoseBlends, bird: PlayerObject, { dt, braking }: FlightFrame): void {
  const { sweepStart, sweepEnd } = flight.pose
  const speed = flight._presentationSpeed ?? bird.velocity.z
  const sweep = smoothstep(speed, sweepStart, sweepEnd) * flight._glideAmount * (1 - flight._rollTuckBlend)
  const flutters = flight._glideAmount > 0.5 && (flight._swoopPitch > 0.35 || speed > sweepEnd - 6)
  flight._wingSweepBlend = damp(flight._wingSweepBlend, sweep, 3, dt)
  flight._brakeFlareBlend = damp(flight._brakeFlareBlend, braking ? 1 : 0, braking ? 5 : 2.5, dt)
  flight._flutterBlend = damp(flight._flutterBlend, flutters ? 1 : 0, 4, dt)
}
