/*
 * Steers a bird round buildings before it touches them. A call sends three probes from the bird's
 * position, adds up their steering and eases the stored steering towards the sum. How blocked the
 * forward probe is drives a stuck timer, which switches the fallback and its climb on and off. The
 * probes share module-level records, so the position in `way` must be set before the first one
 * runs.
 */
import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { BuildingForcefield } from '@/world/collision/BuildingForcefield'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightInput } from '../controls'
import type { FlightState } from '../FlightState'
import { type Hit, isBox, isMask, isWall, type Move, sweep } from './shapes'
import { birdRadius, isWithin, lookAround } from './surroundings'

const { clamp, lerp } = MathUtils

type Avoiding = Pick<
  FlightState,
  | 'cityGrid'
  | 'avoidanceConfig'
  | 'deltaTime'
  | '_nearbyForcefields'
  | '_mouseHeightOffset'
  | '_avoidanceSteerInput'
  | '_avoidanceStuckTimer'
  | '_avoidanceFallbackActive'
  | '_avoidanceClimbAssist'
>

/** Result of a search for obstacles in one direction. */
interface Probe {
  /** Steering that avoids the obstacles; positive turns left. */
  steer: number
  /** How blocked the way is, 0..1. 1 is right in front of a wall. */
  blocked: number
}

const probes: Probe[] = Array.from({ length: 3 }, () => ({ steer: 0, blocked: 0 }))
const way: Move = { x: 0, z: 0, dx: 0, dz: 0 }
const hit: Hit = { at: 0, nx: 0, nz: 0 }

/**
 * Searches for obstacles ahead and to both sides. Returns the steering that avoids them, -0.9..0.9; positive turns
 * left. A bird whose way ahead stays blocked is stuck: it climbs, slows down and turns harder until it is free.
 */
export function avoidBuildings(flight: Avoiding, bird: PlayerObject | null, { movingBackward }: FlightInput): number {
  const { cityGrid, avoidanceConfig: config, deltaTime: dt } = flight
  if (!bird || !cityGrid || !config.enabled) {
    endAvoidance(flight, 2 * dt)
    return 0
  }
  if (movingBackward) {
    // Infinity empties the stuck timer at once, while steering and climb still fade out gradually.
    endAvoidance(flight, Number.POSITIVE_INFINITY)
    return flight._avoidanceSteerInput
  }
  const near = lookAround(flight, cityGrid, bird)
  if (!near.length) {
    endAvoidance(flight, 2 * dt)
    return flight._avoidanceSteerInput
  }

  const radius = birdRadius(flight, cityGrid)
  const heading = bird.rotation.y
  // Speed stretches the probes: twice DEFAULT_SPEED doubles their length, as far as the limits in
  // the config allow.
  const scale = clamp(
    bird.velocity.z / GameConstants.PLAYER.DEFAULT_SPEED,
    config.lookaheadSpeedScaleMin,
    config.lookaheadSpeedScaleMax,
  )
  const { lookahead, whiskerLookahead, whiskerAngle, forwardProbeWeight, whiskerProbeWeight } = config
  const [ahead, left, right] = probes
  way.x = bird.position.x
  way.z = bird.position.z
  probe(near, radius, heading, lookahead * scale, forwardProbeWeight, ahead)
  probe(near, radius, heading + whiskerAngle, whiskerLookahead * scale, whiskerProbeWeight, left)
  probe(near, radius, heading - whiskerAngle, whiskerLookahead * scale, whiskerProbeWeight, right)

  const steer = clamp(ahead.steer + left.steer + right.steer, -config.maxSteerInput, config.maxSteerInput)
  flight._avoidanceSteerInput = lerp(flight._avoidanceSteerInput, steer, dt * config.steerResponsiveness)
  // Only the forward probe counts. The timer has no upper limit: one second of blocking beyond
  // stuckDelay takes 1 / 2.5 = 0.4 s of open way to undo.
  flight._avoidanceStuckTimer =
    ahead.blocked > config.stuckTrigger
      ? flight._avoidanceStuckTimer + dt
      : Math.max(0, flight._avoidanceStuckTimer - 2.5 * dt)
  flight._avoidanceFallbackActive = flight._avoidanceStuckTimer > config.stuckDelay
  climb(flight, flight._avoidanceFallbackActive ? config.fallbackClimbStrength : 0)
  return flight._avoidanceSteerInput
}

/**
 * Lets steering and climb fade and takes `recovered` seconds off the stuck timer. The fallback
 * ends at once, even if the timer is still above stuckDelay.
 */
function endAvoidance(flight: Avoiding, recovered: number): void {
  const { avoidanceConfig, deltaTime } = flight
  flight._avoidanceSteerInput = lerp(flight._avoidanceSteerInput, 0, deltaTime * avoidanceConfig.steerResponsiveness)
  flight._avoidanceStuckTimer = Math.max(0, flight._avoidanceStuckTimer - recovered)
  flight._avoidanceFallbackActive = false
  climb(flight, 0)
}

function climb(flight: Avoiding, wish: number): void {
  const rate = flight.avoidanceConfig.fallbackClimbResponsiveness
  flight._avoidanceClimbAssist = lerp(flight._avoidanceClimbAssist, wish, flight.deltaTime * rate)
}

function probe(
  near: readonly BuildingForcefield[],
  radius: number,
  heading: number,
  length: number,
  weight: number,
  out: Probe,
): void {
  const [dirX, dirZ] = [Math.sin(heading), Math.cos(heading)]
  way.dx = dirX * length
  way.dz = dirZ * length
  out.steer = 0
  out.blocked = 0
  for (const field of near) {
    if (!isWithin(field, way.x, way.z, length + radius)) continue
    let proximity: number
    let closeness: number
    let turnsLeft: number
    if (isWall(field) || isMask(field) || isBox(field)) {
      // sweep writes only what is met earlier than `hit.at`, so a value left from the shape before
      // could hide this one.
      hit.at = Number.POSITIVE_INFINITY
      sweep(way, field, radius, hit)
      if (hit.at >= 1) continue
      proximity = closeness = 1 - hit.at
      turnsLeft = hit.nx * dirZ - hit.nz * dirX
    } else {
      // A circle is not swept but measured by its centre. With r 10, radius 1 and the centre 5 to
      // the left, proximity is 1 - (5 / 11) ** 2 = 0.79.
      const ahead = (field.x - way.x) * dirX + (field.z - way.z) * dirZ
      const toLeft = (field.x - way.x) * dirZ - (field.z - way.z) * dirX
      const reach = field.r + radius
      if (ahead <= 0 || ahead >= length || Math.abs(toLeft) >= reach) continue
      proximity = 1 - (toLeft / reach) ** 2
      closeness = 1 - ahead / length
      turnsLeft = -toLeft
    }
    // A wall halfway along the probe steers with 0.5 * (0.28 + 0.72 * 0.5) = 0.32 of the weight,
    // but counts as blocked by only 0.25.
    const amount = proximity * (0.28 + 0.72 * closeness) * weight
    // Exactly head-on turnsLeft is 0, which counts as right, so the bird still picks a side.
    out.steer += turnsLeft > 0 ? amount : -amount
    out.blocked = Math.max(out.blocked, proximity * closeness * weight)
  }
}
