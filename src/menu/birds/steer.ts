import { Vector3 } from 'three'
import { clamp, mix, wrapAngle } from '@/core/maths'
import type { Random } from '@/core/prng'

export interface Bounds {
  readonly min: Vector3
  readonly max: Vector3
}

/** State of a flying bird. Angles are radians, speeds are per second. */
export interface FlightOfBird {
  readonly position: Vector3
  readonly waypoint: Vector3
  /** Direction of flight: 0 is along z, a quarter turn along x. */
  heading: number
  /** Nose down is positive. */
  pitch: number
  bank: number
  readonly speed: number
  readonly turnRate: number
  readonly wobbleOffset: number
  readonly wobbleSpeed: number
}

/** Distance to its waypoint at which a bird chooses the next one. */
const ARRIVED = 2
/** Distance to the edge of their space at which birds are led back to its middle. */
const EDGE = 1.5
/** Farthest distance by which a bird leaves its space. */
const LEEWAY = 0.2

/** A random point in the box. `inset`: its least distance from the faces, as a share of each side. */
export function placeWithin({ min, max }: Bounds, inset: number, random: Random, target = new Vector3()): Vector3 {
  const place = (from: number, to: number) => mix(from, to, inset + random() * (1 - 2 * inset))
  return target.set(place(min.x, max.x), place(min.y, max.y), place(min.z, max.z))
}

export function startFlight(bounds: Bounds, speed: { min: number; max: number }, random: Random): FlightOfBird {
  return {
    position: placeWithin(bounds, 0.2, random),
    heading: random() * 2 * Math.PI,
    speed: mix(speed.min, speed.max, random()),
    waypoint: placeWithin(bounds, 0.3, random),
    wobbleOffset: random() * 2 * Math.PI,
    wobbleSpeed: 0.8 + 0.5 * random(),
    turnRate: 0.25 + 0.15 * random(),
    pitch: 0,
    bank: 0,
  }
}

const middle = new Vector3()

/** Moves a bird by one step on a curve towards its waypoint. */
export function steer(bird: FlightOfBird, bounds: Bounds, dt: number, random: Random): void {
  const { position, waypoint, turnRate, speed } = bird
  const [dx, dy, dz] = [waypoint.x - position.x, waypoint.y - position.y, waypoint.z - position.z]
  if (Math.hypot(dx, dy, dz) < ARRIVED) placeWithin(bounds, 0.35, random, waypoint)

  const turn = wrapAngle(Math.atan2(dx, dz) - bird.heading)
  bird.heading = wrapAngle(bird.heading + clamp(turn, -turnRate * dt, turnRate * dt))
  const level = Math.hypot(dx, dz)
  const pitch = level > 0.1 ? clamp(0.3 * Math.atan2(-dy, level), -0.15, 0.15) : 0
  bird.pitch += (pitch - bird.pitch) * dt * 1.5
  bird.bank += (clamp(-0.8 * turn, -0.35, 0.35) - bird.bank) * dt * 2.5

  const forward = Math.cos(bird.pitch) * speed * dt
  position.x += Math.sin(bird.heading) * forward
  position.y -= Math.sin(bird.pitch) * speed * dt
  position.z += Math.cos(bird.heading) * forward

  if (isAtEdge(position, bounds)) waypoint.lerp(middle.addVectors(bounds.min, bounds.max).multiplyScalar(0.5), 0.02)
  const { min, max } = bounds
  position.x = clamp(position.x, min.x - LEEWAY, max.x + LEEWAY)
  position.y = clamp(position.y, min.y - LEEWAY, max.y + LEEWAY)
  position.z = clamp(position.z, min.z - LEEWAY, max.z + LEEWAY)
}

const isAtEdge = ({ x, y, z }: Vector3, { min, max }: Bounds) =>
  x < min.x + EDGE || x > max.x - EDGE || y < min.y + EDGE || y > max.y - EDGE || z < min.z + EDGE || z > max.z - EDGE
