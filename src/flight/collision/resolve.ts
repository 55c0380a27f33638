import type { BuildingForcefield } from '@/world/collision/BuildingForcefield'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import { deflectFromWalls } from './deflect'
import { findSurface, type Hit, type Move, type Surface, sweep } from './shapes'
import { birdRadius, isWithin, lookAround } from './surroundings'

type Colliding = Parameters<typeof deflectFromWalls>[0] &
  Pick<FlightState, 'cityGrid' | '_nearbyForcefields' | '_mouseHeightOffset'>

/** How often the bird's way may bend at walls in one frame. */
const BENDS = 4
/** Gap that the bird leaves before a wall, as a share of its way in the frame. */
const MARGIN = 0.015

const move: Move = { x: 0, z: 0, dx: 0, dz: 0 }
const hit: Hit = { at: 0, nx: 0, nz: 0 }
const surface: Surface = { distance: 0, nx: 0, nz: 0, behind: false }

/**
 * Keeps the bird out of buildings after its move from (previousX, previousZ). Where the move would lead through a wall,
 * the bird slides along it instead. Then it is eased out of what it still overlaps, and turned away. Returns whether it
 * touched something.
 */
export function resolveCollision(
  flight: Colliding,
  bird: PlayerObject | null,
  previousX: number,
  previousZ: number,
): boolean {
  const { cityGrid, avoidanceConfig } = flight
  if (!bird || !cityGrid || !avoidanceConfig.enabled) return false
  const { position } = bird
  const [dx, dz] = [position.x - previousX, position.z - previousZ]
  const near = lookAround(flight, cityGrid, bird, Math.hypot(dx, dz))
  const radius = birdRadius(flight, cityGrid)
  let contact = false
  if (near.length) {
    position.x = previousX
    position.z = previousZ
    contact = slide(position, dx, dz, near, radius, BENDS)
    for (let pass = 0; pass < 2; pass++) {
      if (!easeOut(bird, near, radius, avoidanceConfig.maxCollisionPushPerFrame / 2)) break
      contact = true
    }
  }
  deflectFromWalls(flight, bird, near, radius, contact)
  return contact
}

/**
 * Moves a position by (dx, dz) on a way that bends at walls. Every piece of the way is tested, so it never leads
 * through a wall. Returns whether it met one.
 */
function slide(
  position: { x: number; z: number },
  dx: number,
  dz: number,
  near: readonly BuildingForcefield[],
  radius: number,
  bends: number,
): boolean {
  move.dx = dx
  move.dz = dz
  let contact = false
  for (let bend = 0; bend <= bends; bend++) {
    const length = Math.hypot(move.dx, move.dz)
    if (length < 1e-4) break
    move.x = position.x
    move.z = position.z
    hit.at = Number.POSITIVE_INFINITY
    for (const field of near) {
      if (isWithin(field, move.x, move.z, length + radius)) sweep(move, field, radius, hit)
    }
    const isFree = hit.at > 1
    const free = isFree ? 1 : Math.max(0, hit.at - MARGIN)
    position.x += move.dx * free
    position.z += move.dz * free
    if (isFree) break
    contact = true
    const into = Math.min(0, move.dx * hit.nx + move.dz * hit.nz)
    move.dx = (move.dx - hit.nx * into) * (1 - free)
    move.dz = (move.dz - hit.nz * into) * (1 - free)
  }
  return contact
}

/**
 * Moves the bird out of the shapes that it overlaps: out of shallow overlaps at once, out of deep ones over a few
 * frames. Returns whether it overlapped any.
 */
function easeOut(
  { position, rotation }: PlayerObject,
  near: readonly BuildingForcefield[],
  radius: number,
  furthest: number,
): boolean {
  let deepest = 0
  let pushX = 0
  let pushZ = 0
  for (const field of near) {
    if (!isWithin(field, position.x, position.z, radius)) continue
    const { distance, nx, nz, behind } = findSurface(field, position.x, position.z, surface)
    const depth = radius - distance
    if (behind || depth <= 0) continue
    deepest = Math.max(deepest, depth)
    // In the very middle of a circle all ways out are equally long. The one across the heading costs no speed.
    const isMiddle = nx === 0 && nz === 0
    pushX += depth * (isMiddle ? -Math.cos(rotation.y) : nx)
    pushZ += depth * (isMiddle ? Math.sin(rotation.y) : nz)
  }
  const push = Math.hypot(pushX, pushZ)
  if (push > 1e-4) {
    const share = Math.min(1, Math.min(furthest, Math.max(0.6, 0.35 * deepest)) / push)
    slide(position, pushX * share, pushZ * share, near, radius, 0)
  }
  return deepest > 0
}
