import { MathUtils } from 'three'
import type { FlightState } from './FlightState'

const { clamp, smoothstep } = MathUtils

/** A deep dive, in which the bird keeps its height and the city rises to it. Heights are world units. */
export interface Swoop {
  intensity: number // depth of the dive, 0..1
  raise: number // how far the city is raised
  lagging: number // part of the raise that pigeons and seeds have caught up with
  drift: number // how far pigeons and seeds are lifted
}

export const startSwoop = (): Swoop => ({ intensity: 0, raise: 0, lagging: 0, drift: 0 })

/**
 * Advances the swoop by one frame of flight, after the bird has moved. Its depth is kept while the bird brakes without
 * steering its height.
 */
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

/** Advances the swoop by one frame while the briefing is shown: city, pigeons and seeds sink back together. */
export function settleSwoop(swoop: Swoop, { altitudeFeel }: Pick<FlightState, 'altitudeFeel'>, dt: number): void {
  swoop.intensity *= Math.exp(-6.3 * dt)
  if (swoop.intensity < 0.005) swoop.intensity = 0
  swoop.raise = swoop.lagging = swoop.intensity * altitudeFeel.maxDiveDepth
  swoop.drift = 0
}

/** Scale at which birds are drawn: 1, and down to a half deep in a dive and low in the band. */
export function proximityScale(
  { intensity }: Swoop,
  flight: Pick<FlightState, 'proximity' | 'altitudeConfig' | '_mouseHeightOffset'>,
): number {
  const { minScale, onsetStart, onsetEnd } = flight.proximity
  const depth = clamp(-flight._mouseHeightOffset / flight.altitudeConfig.maxDescentOffset, 0, 1)
  return 1 + (minScale - 1) * smoothstep(intensity, onsetStart, onsetEnd) * depth
}
