import { MathUtils } from 'three'
import { dressBird, skinOf } from '../bird/skins'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'

const { lerp } = MathUtils

type Feathers = Pick<
  FlightState,
  | 'minPlayerSpeed'
  | 'maxPlayerSpeed'
  | 'targetPlayerVelocity'
  | '_presentationSpeed'
  | '_rollTuckBlend'
  | '_tailHoldTime'
  | '_tailSpeedUniform'
  | '_iriTimeUniform'
>

/** Shapes the tail, which narrows after a second at high speed and in a roll, and advances the iridescence. */
export function shapeFeathers(flight: Feathers, { dt, climb }: FlightFrame): void {
  const speed = flight._presentationSpeed ?? flight.targetPlayerVelocity.z
  const share = (speed - flight.minPlayerSpeed) / (flight.maxPlayerSpeed - flight.minPlayerSpeed)
  flight._tailHoldTime = share >= 0.85 && climb <= 0.01 ? flight._tailHoldTime + dt : 0
  const narrow = flight._tailHoldTime > 1 || flight._rollTuckBlend > 0.4
  const tail = flight._tailSpeedUniform
  tail.value = lerp(tail.value, narrow ? 1 : 0, Math.min(1, dt * (narrow ? 12 : 4)))
  flight._iriTimeUniform.value += dt
}

type Dressed = Pick<
  FlightState,
  'activeSkin' | 'playerModel' | 'trailManager' | '_tailSpeedUniform' | '_iriTimeUniform' | '_iriMixUniform'
>

/** Gives the model its skin, and the trail the colour that belongs to it. */
export function wearSkin(flight: Dressed): void {
  const { playerModel, _tailSpeedUniform: tailSpeedFactor, _iriTimeUniform: iriTime, _iriMixUniform: iriMix } = flight
  const skin = skinOf(flight.activeSkin)
  if (playerModel) dressBird(playerModel, skin, { tailSpeedFactor, iriTime, iriMix })
  flight.trailManager?.setColor(skin.trailColor)
}
