/*
 * Reacts to walls close to the bird after its position has been resolved. The nearest surface goes
 * into the shared record `nearest`, from which the distance and the angle of approach give a
 * smoothed strength. That strength turns the target heading and lowers the target speed; a contact
 * also cuts the current speed and can start the stuck fallback. findNearest must run first, since
 * headingAlong reads the same record.
 */
import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { wrapAngle } from '@/core/maths'
import type { BuildingForcefield } from '@/world/collision/BuildingForcefield'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import { findSurface, type Surface } from './shapes'
import { isWithin } from './surroundings'

const { clamp, lerp, smoothstep } = MathUtils

/**
 * resolveCollision derives its own flight type from this one, so a field added here is required
 * there as well.
 */
type Deflected = Pick<
  FlightState,
  | 'avoidanceConfig'
  | 'deltaTime'
  | 'targetPlayerRotation'
  | 'targetPlayerVelocity'
  | '_avoidanceSteerInput'
  | '_avoidanceStuckTimer'
  | '_avoidanceFallbackActive'
  | '_deflectStrength'
>

const surface: Surface = { distance: 0, nx: 0, nz: 0, behind: false }
const nearest: Surface = { distance: 0, nx: 0, nz: 0, behind: false }

/** Turns a bird that is close to a wall along it and slows it down, the more the straighter it flies at the wall. */
export function deflectFromWalls(
  flight: Deflected,
  bird: PlayerObject,
  near: readonly BuildingForcefield[],
  radius: number,
  contact: boolean,
): void {
  const { avoidanceConfig: config, deltaTime: dt, targetPlayerVelocity: target } = flight
  const range = radius + config.deflectProximityRange
  findNearest(near, bird.position.x, bird.position.z, range)
  // An infinite distance, when nothing is near, ends up as 0, and a negative one inside a shape as
  // 1.
  const proximity = clamp(1 - nearest.distance / range, 0, 1)
  const [ahead, aside] = [Math.cos(bird.rotation.y), Math.sin(bird.rotation.y)]
  // The normal points away from the wall, so this is 1 straight at it and 0 along it or away from
  // it.
  const headOn = proximity > 0 ? clamp(-(aside * nearest.nx + ahead * nearest.nz), 0, 1) : 0

  const headOnEnough = smoothstep(headOn, config.deflectHeadOnDeadzone, config.deflectHeadOnFull)
  // A contact counts even below the dead zone, where the smooth part is still 0.
  const wanted = Math.max(smoothstep(proximity, 0, 1) * headOnEnough, contact ? headOn : 0)
  const rate =
    wanted > flight._deflectStrength ? config.deflectEngageResponsiveness : config.deflectReleaseResponsiveness
  flight._deflectStrength = lerp(flight._deflectStrength, wanted, Math.min(1, dt * rate))
  const strength = flight._deflectStrength

  if (proximity > 0 && strength > 0.001) {
    const turn = wrapAngle(headingAlong(flight, aside, ahead) - flight.targetPlayerRotation)
    const most = config.deflectAssistGain * strength * dt
    flight.targetPlayerRotation += clamp(turn, -most, most)
  }

  const { DEFAULT_SPEED } = GameConstants.PLAYER
  const bleed = headOn * headOn * config.deflectSpeedBleed * strength
  if (bleed > 0.001) target.z = Math.max(DEFAULT_SPEED * config.deflectSpeedFloor, target.z * (1 - bleed))
  if (!contact) return
  const cut = smoothstep(headOn, config.deflectHeadOnDeadzone, 1)
  const speed = lerp(bird.velocity.z, DEFAULT_SPEED * config.deflectContactMinSpeed, cut)
  if (cut > 0.001) {
    // The minimum keeps a bird that is already slower than the contact speed from being sped up.
    bird.velocity.z = Math.min(bird.velocity.z, speed)
    target.z = Math.min(target.z, speed)
  }
  if (headOn > config.headOnStuckThreshold) {
    // Puts the timer just past the delay, or the next avoidBuildings would end the fallback at
    // once. With the way ahead clear, the extra 0.1 lasts about 0.1 / 2.5 = 0.04 s.
    flight._avoidanceStuckTimer = Math.max(flight._avoidanceStuckTimer, config.stuckDelay + 0.1)
    flight._avoidanceFallbackActive = true
  }
}

/** Heading along the nearest wall, bent a little away from it when the bird is close. */
function headingAlong({ avoidanceConfig, _avoidanceSteerInput }: Deflected, aside: number, ahead: number): number {
  const { distance, nx, nz } = nearest
  const into = aside * nx + ahead * nz
  // Takes out the part that points at the wall. Heading 0.9 with normal (0, -1) leaves (0.78, 0),
  // a flight along +x.
  let x = aside - into * nx
  let z = ahead - into * nz
  let length = Math.hypot(x, z)
  // Straight at the wall nothing is left to follow, so the avoidance steering picks the side; 0
  // goes left.
  if (length < 0.01) {
    const side = _avoidanceSteerInput >= 0 ? 1 : -1
    x = -nz * side
    z = nx * side
    length = 1
  }
  const bend = clamp(1 - distance / avoidanceConfig.deflectEscapeRange, 0, 1) * avoidanceConfig.deflectEscapeStrength
  return Math.atan2(x / length + nx * bend, z / length + nz * bend)
}

/** Writes the surface closest to a point into `nearest`. Its distance is infinite when none is within range. */
function findNearest(near: readonly BuildingForcefield[], x: number, z: number, range: number): void {
  nearest.distance = Number.POSITIVE_INFINITY
  nearest.nx = nearest.nz = 0
  for (const field of near) {
    if (!isWithin(field, x, z, range)) continue
    findSurface(field, x, z, surface)
    // Copies the values, because `surface` is overwritten by the next shape.
    if (!surface.behind && surface.distance < nearest.distance) Object.assign(nearest, surface)
  }
}
