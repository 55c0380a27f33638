import { MathUtils } from 'three'
import type { FlightState } from './FlightState'

const { clamp, smoothstep } = MathUtils

/** In a dive the bird keeps its height and the city rises to it. Heights in world units. */
export interface Swoop {
  intensity: number // 0..1
  raise: number // of the city
  lagging: number // the raise, as those in the air have caught up with it
  drift: number // how far pigeons and seeds are lifted along
}

export const startSwoop = (): Swoop => ({ intensity: 0, raise: 0, lagging: 0, drift: 0 })

/** One frame in flight, after the bird's own step. A braking bird that does not steer its height stays as deep as it is. */
export function advanceSwoop(
  swoop: Swoop,
  flight: Pick<FlightState, 'inputHandler' | 'altitudeConfig' | 'altitudeFeel' | '_swoopPitch'>,
  braking: boolean,
  dt: number,
): void {
  const { altitudeFeel, inputHandler } = flight
  const y = inputHandler?.getMouseScreenOffset().y ?? 0
  const steersHeight = Math.abs(y) > flight.altitudeConfig.heightDeadzone + 0.02
  const holds = inputHandler !== null && braking && !steersHeight
  const target = holds ? swoop.intensity : clamp(flight._swoopPitch, 0, 1) ** 1.35

  const rate = target > swoop.intensity ? altitudeFeel.swoopEnterSpeed : altitudeFeel.swoopExitSpeed
  swoop.intensity += (target - swoop.intensity) * Math.min(1, dt * rate)
  if (swoop.intensity < 0.005 && target < 0.005) swoop.intensity = 0

  swoop.raise = swoop.intensity * altitudeFeel.maxDiveDepth
  swoop.lagging += (swoop.raise - swoop.lagging) * Math.min(1, dt * altitudeFeel.actorSwoopReturn)
  swoop.drift = (swoop.raise - swoop.lagging) * altitudeFeel.actorSwoopDrift
}

/** One frame behind the briefing: the city sinks back, everybody with it. */
export function settleSwoop(swoop: Swoop, { altitudeFeel }: Pick<FlightState, 'altitudeFeel'>, dt: number): void {
  swoop.intensity *= Math.exp(-6.3 * dt)
  if (swoop.intensity < 0.005) swoop.intensity = 0
  swoop.raise = swoop.lagging = swoop.intensity * altitudeFeel.maxDiveDepth
  swoop.drift = 0
}

/** How large to draw birds: down to half, deep in a dive and low in the band. */
export function proximityScale(
  { intensity }: Swoop,
  flight: Pick<FlightState, 'proximity' | 'altitudeConfig' | '_mouseHeightOffset'>,
): number {
  const { minScale, onsetStart, onsetEnd } = flight.proximity
  const depth = clamp(-flight._mouseHeightOffset / flight.altitudeConfig.maxDescentOffset, 0, 1)
  return 1 + (minScale - 1) * smoothstep(intensity, onsetStart, onsetEnd) * depth
}
