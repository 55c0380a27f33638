import type { Random } from '@/core/prng'
import { framePoint } from '../cells/cell'
import { distance2D, lerpPoint, type Point, type Polygon, regularPolygon } from '../geometry2d'
import { type BuildingRecord, Facade, Roof } from '../records'
import { rect } from './footprints'

/** Draws the height of the wall around a flat roof, metres. 0 for low and narrow houses, and for some of the others. */
export function parapetFor(random: Random, height: number, minSide: number): number {
  if (minSide < 9 || height < 13) return 0
  return random() < 0.55 ? 0.9 + 0.6 * random() : 0
}

/** Adds a chimney to some gabled houses. `width` runs along (ux, uz), `depth` across it. */
export function emitChimney(
  out: BuildingRecord[],
  house: BuildingRecord,
  centre: Point,
  ux: number,
  uz: number,
  width: number,
  depth: number,
  random: Random,
): void {
  if (random() > 0.55 || Math.min(width, depth) < 6) return
  const side = Math.min(width, depth) < 9 ? 1 : 1.1 + 0.5 * random()
  const along = (random() - 0.5) * Math.max(0, width - 2 * side - 2)
  const room = Math.max(0, depth - 2 * side - 2)
  const x = centre.x + ux * along - uz * (random() - 0.5) * room
  const z = centre.z + uz * along + ux * (random() - 0.5) * room
  const yTop = house.yTop + (house.roofHeight ?? 0) + 1.4 + 1.6 * random()
  out.push({
    poly: rect({ x, z }, ux, uz, side / 2, side / 2),
    yBottom: house.yTop - 1.5,
    yTop,
    materialIndex: Facade.brick,
    roofIndex: Roof.metal,
    angle: house.angle,
    seedFract: house.seedFract,
    levelCount: 1,
    floorHeight: Math.max(3, yTop),
    roofFeature: true,
  })
}

/** Adds the chimney stack that two neighbours share, in the middle of the wall from `a` to `b` between their houses. */
export function emitStack(out: BuildingRecord[], house: BuildingRecord, a: Point, b: Point, random: Random): void {
  const length = distance2D(a, b)
  const [ux, uz] = [(b.x - a.x) / length, (b.z - a.z) / length]
  const roof = house.yTop + (house.roofHeight ?? 0)
  const yTop = roof + 1.6 + 1.4 * random()
  out.push({
    poly: rect(lerpPoint(a, b, 0.5), ux, uz, Math.min(0.2 * length, 1.2 + random()), 0.6),
    yBottom: roof - 1.2,
    yTop,
    materialIndex: Facade.brick,
    roofIndex: Roof.tar,
    angle: house.angle,
    seedFract: house.seedFract,
    levelCount: 1,
    floorHeight: Math.max(3, yTop),
    roofFeature: true,
  })
}

/** A flat roof, as `emitRoofClutter` needs it. */
interface FlatRoof {
  center: Point
  ux: number
  uz: number
  /** Half the size along (ux, uz), metres. */
  hw: number
  /** Half the size across (ux, uz), metres. */
  hd: number
  /** Height of the roof above the ground, metres. */
  y: number
  seedFract: number
  angle: number
  random: Random
  /** Class of the building by height. It decides what may stand on the roof. */
  tier: 'low' | 'mid' | 'tower'
}

/** Adds a water tank, a billboard or a mast to some flat roofs, as room and `tier` allow. */
export function emitRoofClutter(out: BuildingRecord[], roof: FlatRoof): void {
  const { ux, uz, hw, hd, y, seedFract, angle, random, tier } = roof
  if (hw < 4.5 || hd < 4.5) return
  const frame = { c: roof.center, ux, uz }
  let room = tier === 'low' ? 2 : 3
  const spotFor = (width: number, depth: number): Point => {
    const a = (random() - 0.5) * Math.max(0, 2 * hw - width - 2.5)
    const b = (random() - 0.5) * Math.max(0, 2 * hd - depth - 2.5)
    return framePoint(frame, a, b)
  }
  const add = (poly: Polygon, yBottom: number, yTop: number, materialIndex: Facade, roofIndex: Roof) =>
    out.push({
      poly,
      yBottom,
      yTop,
      materialIndex,
      roofIndex,
      angle,
      seedFract,
      levelCount: 1,
      floorHeight: Math.max(2.8, yTop - yBottom),
      roofFeature: true,
    })

  if (tier !== 'tower' && Math.min(hw, hd) > 7.5 && random() < 0.36) {
    const radius = 2.2 + 0.9 * random()
    const spot = spotFor(2.4 * radius, 2.4 * radius)
    const stand = y + 2.4 + 1.4 * random()
    add(rect(spot, ux, uz, 0.8 * radius, 0.8 * radius), y, stand, Facade.concrete, Roof.tar)
    add(regularPolygon(spot, radius, 8, angle), stand, stand + 4 + 2 * random(), Facade.wood, Roof.metal)
    room -= 2
  }
  if (room > 0 && tier !== 'tower' && hw > 6 && random() < 0.14) {
    const length = Math.min(1.7 * hw, 7 + 6 * random())
    const side = random() < 0.5 ? 1 : -1
    const panel = rect(framePoint(frame, 0, side * (hd - 1.2)), ux, uz, length / 2, 0.35)
    add(panel, y, y + 3.6 + 2.2 * random(), Facade.metal, Roof.metal)
    room -= 1
  }
  if (room > 0 && tier !== 'low' && random() < 0.24) {
    add(rect(spotFor(1.4, 1.4), ux, uz, 0.35, 0.35), y, y + 8 + 10 * random(), Facade.metal, Roof.metal)
  }
}
