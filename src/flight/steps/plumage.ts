import { MathUtils } from 'three'
import type { FlightFrame } from '../frame'
import type { PlayerManager } from '../PlayerManager'

const { lerp } = MathUtils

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
