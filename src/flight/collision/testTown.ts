/*
 * Makes collision surroundings in which a bird can be tested. buildTown lays out turned building
 * outlines on a grid, raises them to bare walls, lets computeBuildingForcefields derive shapes
 * from those, and hands the shapes to solidCity, which answers the flight's queries from a
 * registry. The outlines are returned too, so isInside judges a place by the real polygons and not
 * by the derived shapes. solidCity also works alone, with hand-made shapes or none.
 */
import { BufferAttribute, BufferGeometry, Group, Mesh } from 'three'
import { mulberry32 } from '@/core/prng'
import { type Polygon, pointInPolygon } from '@/procgen/geometry2d'
import { computeBuildingForcefields } from '@/world/collision/extractForcefields'
import { ForcefieldRegistry } from '@/world/collision/ForcefieldRegistry'
import { mergeForcefieldConfig } from '@/world/collision/forcefieldConfig'
import type { SolidCity } from '../neighbours'

/** Outline of a building at (x, z), turned by an angle. Its corners run from +x towards +z. */
const outline = (x: number, z: number, angle: number, corners: readonly (readonly [x: number, z: number])[]): Polygon =>
  corners.map(([u, v]) => ({
    x: x + u * Math.cos(angle) - v * Math.sin(angle),
    z: z + u * Math.sin(angle) + v * Math.cos(angle),
  }))

/**
 * Goes round in the same direction as the outlines written out in LOTS, so that wallsOf winds the
 * triangles of all buildings alike.
 */
const rect = (minX: number, minZ: number, maxX: number, maxZ: number) =>
  [
    [minX, minZ],
    [maxX, minZ],
    [maxX, maxZ],
    [minX, maxZ],
  ] as const

/** Buildings for lots of 70 × 70, with inner corners, narrow passages, and neighbours that touch. */
const LOTS = [
  [rect(-15, -15, 15, 15)],
  [
    [
      [-25, -25],
      [25, -25],
      [25, -5],
      [-5, -5],
      [-5, 25],
      [-25, 25],
    ],
  ],
  [
    [
      [-28, -28],
      [28, -28],
      [28, 28],
      [4, 28],
      [4, -10],
      [-4, -10],
      [-4, 28],
      [-28, 28],
    ],
  ],
  [rect(-28, -20, -8, 10), rect(-8, -20, 12, 20), rect(12, -12, 28, 14)],
  [rect(-28, -28, -2, 28), rect(3, -28, 28, -2), rect(3, 3, 28, 28)],
  [
    [
      [0, -28],
      [28, 0],
      [0, 28],
      [-28, 0],
    ],
  ],
] as const

/** A town of `side` × `side` lots with an open middle. All buildings are taller than birds fly. */
export async function buildTown(side = 9) {
  // The fixed seed gives the same town on every run. Each lot draws two or three numbers in turn,
  // so one more draw anywhere changes all lots after it.
  const random = mulberry32(11)
  const buildings: Polygon[] = []
  for (let i = 0; i < side * side; i++) {
    // With 9 lots a side both run from -4 to 4, and i = 40 is the middle (0, 0). An even side
    // gives halves such as -0.5, so no lot would be left open.
    const [column, row] = [(i % side) - (side - 1) / 2, Math.floor(i / side) - (side - 1) / 2]
    if (column === 0 && row === 0) continue
    // Outlines reach 28 from their centre along each axis. Turned by 0.3, a corner at (28, 28)
    // reaches 28 · cos 0.3 + 28 · sin 0.3 ≈ 35, so lots 74 apart keep a gap of about 4.
    const [x, z, angle] = [74 * column, 74 * row, random() < 0.5 ? 0 : 0.3 * random()]
    for (const corners of LOTS[Math.floor(LOTS.length * random())]) buildings.push(outline(x, z, angle, corners))
  }
  const { circles } = await computeBuildingForcefields({
    rootObject: new Group().add(new Mesh(wallsOf(buildings))),
    config: mergeForcefieldConfig('london'),
    isBuildingMesh: () => true,
  })
  return { buildings, ...solidCity(circles ?? []) }
}

/** A city that consists only of these shapes. `raised`: how far a dive has raised it. */
export function solidCity(fields: Parameters<ForcefieldRegistry['set']>[1], raised = 0) {
  const forcefieldConfig = mergeForcefieldConfig('london')
  const registry = new ForcefieldRegistry(forcefieldConfig)
  registry.set('all', fields)
  const city: SolidCity = {
    forcefieldConfig,
    getBuildingForcefieldYOffset: () => raised,
    getNearbyBuildingForcefields(x, z, radius, out = [], y = null, below = 0, above = 0) {
      // The shapes lie in the unraised city, so the lift comes off first. With y = 50, raised =
      // 30, above = 10 and below = 2, the height is 20 and the range 10 to 22: a wall that ends at
      // 12 still counts.
      const height = (y ?? 0) - raised
      registry.findNear(x, z, radius, out, height - above, height + below)
      return out
    },
  }
  return { city, fields }
}

function wallsOf(buildings: readonly Polygon[]): BufferGeometry {
  const corners: number[] = []
  for (const building of buildings) {
    building.forEach((a, i) => {
      // The remainder joins the last corner to the first, which closes the outline.
      const b = building[(i + 1) % building.length]
      const [foot, top] = [-300, 180]
      corners.push(a.x, foot, a.z, a.x, top, a.z, b.x, top, b.z)
      corners.push(a.x, foot, a.z, b.x, top, b.z, b.x, foot, b.z)
    })
  }
  return new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(corners), 3))
}

export const isInside = (place: { x: number; z: number }, buildings: readonly Polygon[]): boolean =>
  buildings.some((building) => pointInPolygon(place, building))
