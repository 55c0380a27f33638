import type { BuildingForcefield } from '@/world/collision/BuildingForcefield'

// Collisions between a circle and solid shapes, seen from above. Results are written into a record that the caller
// passes, so that no frame allocates memory.

/** A straight move from (x, z) by (dx, dz). */
export interface Move {
  x: number
  z: number
  dx: number
  dz: number
}

/** The first surface that a move meets. */
export interface Hit {
  /** Share of the move that is free, 0..1; infinite when the move meets nothing. */
  at: number
  /** Direction away from the surface, of length 1. */
  nx: number
  nz: number
}

/** The surface closest to a point. */
export interface Surface {
  /** Distance between the surface and the point; negative inside the shape. */
  distance: number
  /** Direction away from the shape, of length 1; 0 in the very middle of a circle. */
  nx: number
  nz: number
  /** Whether the point lies behind a wall that blocks only from its front. */
  behind: boolean
}

type Shaped<Keys extends keyof BuildingForcefield> = BuildingForcefield & {
  [Key in Keys]-?: NonNullable<BuildingForcefield[Key]>
}
type Wall = Shaped<
  | 'segmentAX'
  | 'segmentAZ'
  | 'segmentBX'
  | 'segmentBZ'
  | 'segmentNX'
  | 'segmentNZ'
  | 'segmentTwoSided'
  | 'segmentPadding'
>
type Mask = Shaped<'maskRects' | 'maskEdges' | 'maskCellSize' | 'maskPadding'>
type Box = Shaped<'halfX' | 'halfZ'>

export const isWall = (field: BuildingForcefield): field is Wall => field.segmentAX !== undefined
export const isMask = (field: BuildingForcefield): field is Mask => field.maskRects !== undefined
export const isBox = (field: BuildingForcefield): field is Box => field.halfX !== null

/**
 * Tests whether a moving circle of this radius meets the shape. If it does so before it meets the surface in `hit`, the
 * shape's surface is written there. A circle that overlaps the shape already may leave it or slide along, but not go
 * deeper while its centre is outside.
 */
export function sweep(move: Move, field: BuildingForcefield, radius: number, hit: Hit): void {
  if (isWall(field)) sweepWall(move, field, radius + field.segmentPadding, hit)
  else if (isMask(field)) {
    const { maskRects: rects, maskPadding } = field
    for (let i = 0; i < rects.length; i += 4) {
      sweepBox(move, rects[i], rects[i + 1], rects[i + 2], rects[i + 3], radius + maskPadding, hit)
    }
  } else if (isBox(field)) sweepBox(move, field.x, field.z, field.halfX, field.halfZ, radius, hit)
  else {
    const gap = Math.hypot(move.x - field.x, move.z - field.z) - field.r
    if (gap >= 0) sweepCircle(move, field.x, field.z, field.r + touching(radius, gap), hit)
  }
}

/** Shrinks the bird's radius when it already touches a surface, so that it can leave. */
const touching = (radius: number, gap: number): number => Math.min(radius, Math.max(0, gap - 1e-3))

/** Tests a wall, which grows by the radius into a capsule. A one-sided wall does not block from behind. */
function sweepWall(move: Move, wall: Wall, radius: number, hit: Hit): void {
  const { x, z, dx, dz } = move
  const { segmentAX: ax, segmentAZ: az, segmentBX: bx, segmentBZ: bz } = wall
  const length = Math.hypot(bx - ax, bz - az)
  if (length < 1e-8) return
  const ux = (bx - ax) / length
  const uz = (bz - az) / length
  const along = (x - ax) * ux + (z - az) * uz
  const across = (z - az) * ux - (x - ax) * uz
  const goesAcross = dz * ux - dx * uz
  const front = wall.segmentTwoSided ? 0 : Math.sign(wall.segmentNZ * ux - wall.segmentNX * uz)
  if (across * front < 0) return
  const reach = touching(radius, Math.hypot(across, Math.max(0, -along, along - length)))

  const side = front || Math.sign(across) || -Math.sign(goesAcross)
  if (goesAcross * side < -1e-8) {
    const at = (side * reach - across) / goesAcross
    const place = along + (dx * ux + dz * uz) * at
    if (at >= 0 && at <= 1 && at < hit.at && place >= 0 && place <= length) {
      hit.at = at
      hit.nx = -uz * side
      hit.nz = ux * side
    }
  }
  sweepCircle(move, ax, az, reach, hit)
  sweepCircle(move, bx, bz, reach, hit)
}

function sweepCircle({ x, z, dx, dz }: Move, centerX: number, centerZ: number, radius: number, hit: Hit): void {
  const fx = x - centerX
  const fz = z - centerZ
  const a = dx * dx + dz * dz
  const b = fx * dx + fz * dz
  const c = fx * fx + fz * fz - radius * radius
  const root = b * b - a * c
  if (a < 1e-8 || c <= 0 || b >= 0 || root < 0) return
  const at = (-b - Math.sqrt(root)) / a
  if (at > 1 || at >= hit.at) return
  const toX = fx + dx * at
  const toZ = fz + dz * at
  const distance = Math.hypot(toX, toZ)
  if (distance < 1e-8) return
  hit.at = at
  hit.nx = toX / distance
  hit.nz = toZ / distance
}

/** Tests a box, which grows by the radius and keeps its square corners. */
function sweepBox(
  { x, z, dx, dz }: Move,
  centerX: number,
  centerZ: number,
  halfX: number,
  halfZ: number,
  radius: number,
  hit: Hit,
): void {
  const fx = x - centerX
  const fz = z - centerZ
  const gap = Math.max(Math.abs(fx) - halfX, Math.abs(fz) - halfZ)
  if (gap < 0) return
  const reach = touching(radius, gap)
  // Shares of the move at which it enters and leaves the strip between two opposite faces; infinite along the strip.
  const enterX = dx === 0 ? outside(fx, halfX + reach) : (-Math.sign(dx) * (halfX + reach) - fx) / dx
  const enterZ = dz === 0 ? outside(fz, halfZ + reach) : (-Math.sign(dz) * (halfZ + reach) - fz) / dz
  const leaveX = dx === 0 ? Number.POSITIVE_INFINITY : (Math.sign(dx) * (halfX + reach) - fx) / dx
  const leaveZ = dz === 0 ? Number.POSITIVE_INFINITY : (Math.sign(dz) * (halfZ + reach) - fz) / dz
  const at = Math.max(enterX, enterZ)
  if (at < 0 || at > 1 || at >= hit.at || at > Math.min(leaveX, leaveZ)) return
  hit.at = at
  hit.nx = enterX >= enterZ ? -Math.sign(dx) : 0
  hit.nz = enterX >= enterZ ? 0 : -Math.sign(dz)
}

const outside = (place: number, half: number): number =>
  Math.abs(place) > half ? Number.POSITIVE_INFINITY : Number.NEGATIVE_INFINITY

/** Finds the surface of a shape, with its padding, that is closest to a point. */
export function findSurface(field: BuildingForcefield, x: number, z: number, surface: Surface): Surface {
  surface.behind = false
  if (isWall(field)) surfaceOfWall(field, x, z, surface)
  else if (isMask(field)) surfaceOfMask(field, x, z, surface)
  else if (isBox(field)) surfaceOfBox(field, x, z, surface)
  else {
    const distance = Math.hypot(x - field.x, z - field.z)
    const isMiddle = distance < 1e-4
    surface.distance = distance - field.r
    surface.nx = isMiddle ? 0 : (x - field.x) / distance
    surface.nz = isMiddle ? 0 : (z - field.z) / distance
  }
  return surface
}

function surfaceOfWall(wall: Wall, x: number, z: number, surface: Surface): void {
  const { segmentAX: ax, segmentAZ: az, segmentNX, segmentNZ } = wall
  const abx = wall.segmentBX - ax
  const abz = wall.segmentBZ - az
  const at = ((x - ax) * abx + (z - az) * abz) / (abx * abx + abz * abz)
  const clamped = Math.min(1, Math.max(0, at))
  const vx = x - ax - clamped * abx
  const vz = z - az - clamped * abz
  const distance = Math.hypot(vx, vz)
  const isOn = distance <= 1e-6
  surface.distance = distance - wall.segmentPadding
  surface.nx = isOn ? segmentNX : vx / distance
  surface.nz = isOn ? segmentNZ : vz / distance
  surface.behind = !wall.segmentTwoSided && surface.nx * segmentNX + surface.nz * segmentNZ < 0
}

function surfaceOfBox({ x: centerX, z: centerZ, halfX, halfZ }: Box, x: number, z: number, surface: Surface): void {
  const signX = x < centerX ? -1 : 1
  const signZ = z < centerZ ? -1 : 1
  const outX = Math.abs(x - centerX) - halfX
  const outZ = Math.abs(z - centerZ) - halfZ
  if (outX > 0 && outZ > 0) {
    surface.distance = Math.hypot(outX, outZ)
    surface.nx = (signX * outX) / surface.distance
    surface.nz = (signZ * outZ) / surface.distance
    return
  }
  surface.distance = Math.max(outX, outZ)
  surface.nx = outX > outZ ? signX : 0
  surface.nz = outX > outZ ? 0 : signZ
}

function surfaceOfMask(mask: Mask, x: number, z: number, surface: Surface): void {
  const { maskRects: rects, maskEdges: edges } = mask
  let isInside = false
  for (let i = 0; i < rects.length; i += 4) {
    isInside ||= Math.abs(x - rects[i]) <= rects[i + 2] && Math.abs(z - rects[i + 1]) <= rects[i + 3]
  }
  let closest = Number.POSITIVE_INFINITY
  for (let i = 0; i < edges.length; i += 6) {
    // Every edge is parallel to an axis and starts at its smaller coordinate.
    const vx = x - Math.min(edges[i + 2], Math.max(edges[i], x))
    const vz = z - Math.min(edges[i + 3], Math.max(edges[i + 1], z))
    const distance = Math.hypot(vx, vz)
    if (distance >= closest) continue
    closest = distance
    const isClear = !isInside && distance > 1e-5
    surface.nx = isClear ? vx / distance : edges[i + 4]
    surface.nz = isClear ? vz / distance : edges[i + 5]
  }
  surface.distance = (isInside ? -closest : closest) - mask.maskPadding
}
