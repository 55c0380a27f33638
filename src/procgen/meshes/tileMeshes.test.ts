/*
 * Checks tile meshes by measuring their triangles instead of comparing stored output. Most tests
 * pass a few records to `build`, which lays them over an empty tile, runs the generator to its end
 * and returns the meshes by name. `triangles` then turns the buffers into corners and facing
 * vectors, from which `volume` and `topArea` get sums that can be worked out by hand. One test
 * takes tiles of a real city plan instead, to check winding against normals.
 */
import { describe, expect, test } from 'vitest'
import { ProceduralCityPlan } from '../ProceduralCityPlan'
import type { BuildingRecord, RealizedTile } from '../records'
import { runSteps } from '../steps'
import { buildTileMeshes, type TileMesh } from './tileMeshes'

const bareTile: RealizedTile = {
  gx: 0,
  gz: 0,
  tileX: 2000,
  tileY: 5680,
  roads: [],
  parks: [],
  paths: [],
  surfaces: [],
  ponds: [],
  featureSpots: [],
  water: [],
  shoreline: [],
}

const rectangle = (width: number, depth: number, x = 0, z = 0) => [
  { x, z },
  { x: x + width, z },
  { x: x + width, z: z + depth },
  { x, z: z + depth },
]

/**
 * Its numbers return in the expected values: a plot of 12 by 12 m, and three storeys of 3 m that
 * fill the 9 m from `yBottom` to `yTop`.
 */
const house: BuildingRecord = {
  poly: rectangle(12, 12),
  yBottom: 0,
  yTop: 9,
  materialIndex: 5,
  roofIndex: 7,
  angle: 0,
  seedFract: 0.5,
  levelCount: 3,
  floorHeight: 3,
}

/**
 * Buildings are kept apart from the rest because the plan hands them out through
 * `getTileBuildings`, not in the realized tile.
 */
function build({ buildings = [], ...ground }: Partial<RealizedTile> & { buildings?: BuildingRecord[] }) {
  const meshes = runSteps(
    buildTileMeshes(
      { *prepareTile() {}, realizeTile: () => ({ ...bareTile, ...ground }), getTileBuildings: () => buildings },
      0,
      0,
    ),
  )
  // A mesh without geometry has no key here, so destructuring its name gives undefined.
  return Object.fromEntries(meshes.map((mesh) => [mesh.name, mesh]))
}

type Vector = [number, number, number]

/**
 * The triangles of a mesh. `facing` points to the side from which the corners turn counter-clockwise, and is twice the
 * area long. `normal` is that of the first corner.
 */
function triangles({ position, normal, index }: TileMesh) {
  const read = (list: Float32Array, i: number): Vector => [list[3 * i], list[3 * i + 1], list[3 * i + 2]]
  return Array.from({ length: index.length / 3 }, (_, t) => {
    const [a, b, c] = [0, 1, 2].map((k) => read(position, index[3 * t + k]))
    const [u, v] = [b, c].map((p) => p.map((value, k) => value - a[k]))
    // The cross product of two edges. Swapping two corners flips its sign, so a triangle wound the
    // wrong way shows up as a negative dot product with its normal.
    const facing: Vector = [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]]
    return { corners: [a, b, c], facing, normal: read(normal, index[3 * t]) }
  })
}

const dot = (a: Vector, b: Vector) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]

/** Six times the volume inside a closed surface that faces outwards. */
const volume = (mesh: TileMesh) =>
  triangles(mesh).reduce((sum, { corners, facing }) => sum + dot(corners[0], facing), 0) / 6

/**
 * Counts the area as seen from above: a slope adds its plan area, faces that look down add
 * nothing, and layers above each other add up.
 */
const topArea = (mesh: TileMesh) => triangles(mesh).reduce((sum, { facing }) => sum + Math.max(0, facing[1]) / 2, 0)

test('a bare tile has no meshes', () => {
  expect(build({})).toEqual({})
})

test('every triangle of a whole tile is seen from the side of its normal', () => {
  for (const [seed, gx, gz] of [
    [0, 3, 4],
    [0, 3, 5],
    [5, 9, 6],
  ]) {
    const meshes = runSteps(buildTileMeshes(new ProceduralCityPlan(seed), gx, gz))
    expect(meshes.length).toBeGreaterThanOrEqual(3)
    for (const mesh of meshes) {
      // Shores and pond rims have triangles for both sides but one normal for each quad, so half
      // of them face against it by design.
      const isSkirt = (normal: Vector) => mesh.name === 'proc_grass' && normal[1] === 0
      const wrong = triangles(mesh).filter(({ facing, normal }) => !isSkirt(normal) && dot(facing, normal) < 0)
      expect(wrong).toEqual([])
    }
  }
})

describe('a building', () => {
  // The missing floor doesn't change the volume, because at y = 0 it would lie in a plane through
  // the origin and add 0. A gable adds half of the box above the eaves: 12 * 12 * 4 / 2 = 288.
  test.each<[string, Partial<BuildingRecord>, number]>([
    ['is a closed prism without its floor', {}, 12 * 12 * 9],
    ['is the same from an outline the other way round', { poly: rectangle(12, 12).toReversed() }, 12 * 12 * 9],
    ['has a ridge in the middle', { roofShape: 'gable', roofHeight: 4 }, 12 * 12 * 9 + (12 * 12 * 4) / 2],
    ['has a flat roof when its gable has no height', { roofShape: 'gable', roofHeight: 0 }, 12 * 12 * 9],
  ])('%s', (_, change, expected) => {
    const { proc_buildings } = build({ buildings: [{ ...house, ...change }] })
    expect(volume(proc_buildings)).toBeCloseTo(expected, 2)
  })

  test('shaped like a wedge has two slopes, and no wall in place of one', () => {
    const wedge = [
      { x: 0, z: 0 },
      { x: 20, z: 5.5 },
      { x: 20, z: 6.5 },
      { x: 0, z: 12 },
    ]
    const { proc_buildings } = build({ buildings: [{ ...house, poly: wedge, roofShape: 'gable', roofHeight: 4 }] })
    const slopes = triangles(proc_buildings).filter(({ facing }) => facing[1] > 0.1)
    expect(slopes).toHaveLength(4)
    expect(Math.min(...slopes.map(({ normal }) => normal[1]))).toBeGreaterThan(0.3)
  })

  // The ridge is 4 m from either eave, so the slopes are 5 m long for a height of 3 m, and 10.4 m
  // for 9.6 m.
  test.each([
    ['gentle', 3, 5],
    ['steep', 9.6, 10.4],
  ])('has level rows of tiles on a %s roof, as high as on any other', (_, roofHeight, slope) => {
    const gabled: BuildingRecord = { ...house, poly: rectangle(12, 8), angle: 0.7, roofShape: 'gable', roofHeight }
    const { position, normal, uv } = build({ buildings: [gabled] }).proc_buildings
    const vertices = Array.from({ length: uv.length / 2 }, (__, i) => i).filter((i) => normal[3 * i + 1] > 0)
    expect(vertices).toHaveLength(8)
    // v is 0 at the ridge and grows by 1 for 10 m down the slope, which gives 0.5 and 1.04 at the
    // eaves.
    for (const i of vertices) expect(uv[2 * i + 1]).toBeCloseTo(position[3 * i + 1] > 9 ? 0 : slope / 10)
  })

  // The roof continues below the wall, so the wall's top counts in addition: 144 + 20.79. The wall
  // is 0.45 m thick, as 12 - 11.1 = 2 * 0.45, and two of them don't fit into a width of 0.8 m.
  test.each([
    ['a wall around its roof, with a top of its own', 12, 12 * 12 + (12 * 12 - 11.1 * 11.1)],
    ['only the outer side of such a wall on a narrow roof', 0.8, 0.8 * 12],
  ])('has %s', (_, width, area) => {
    const { proc_buildings } = build({ buildings: [{ ...house, poly: rectangle(width, 12), parapet: 1 }] })
    expect(topArea(proc_buildings)).toBeCloseTo(area, 3)
    expect(Math.max(...proc_buildings.position.filter((__, i) => i % 3 === 1))).toBe(10)
  })

  test('has no windows on the inner side of the wall around its roof', () => {
    const wall = { ...house, yBottom: 9, poly: rectangle(12, 12), parapet: 6 }
    const { normal, position, uv } = build({ buildings: [wall] }).proc_buildings
    const storeysInside = [...position.keys()].flatMap((i) => {
      // Only the first of three coordinates is taken, so that `i + 1` and `i + 2` belong to the
      // same vertex. Inner faces are 5.55 m from the middle and outer ones 6 m, and 5.9 separates
      // them.
      const isInside =
        i % 3 === 0 && normal[i + 1] === 0 && Math.abs(position[i] - 6) < 5.9 && Math.abs(position[i + 2] - 6) < 5.9
      return isInside ? [uv[(i / 3) * 2 + 1]] : []
    })
    expect(storeysInside).toEqual(Array(16).fill(0))
  })

  test('has no windows when it has only one storey, like a tank', () => {
    const { normal, uv } = build({ buildings: [{ ...house, levelCount: 1, floorHeight: 9 }] }).proc_buildings
    const storeys = Array.from({ length: uv.length / 2 }, (_, i) => (normal[3 * i + 1] ? 0 : uv[2 * i + 1]))
    expect(new Set(storeys)).toEqual(new Set([0]))
  })

  test('carries its materials, storeys and windows in its texture coordinates', () => {
    const { uv, uv1, position } = build({ buildings: [{ ...house, yBottom: 3 }] }).proc_buildings
    expect([...(uv1 ?? [])].slice(-2)).toEqual([5.5, Math.fround(7.15)])
    // The first wall, 12 m long, from the first storey up to the third.
    expect([...position.slice(0, 12)]).toEqual([0, 3, 0, 0, 9, 0, 12, 9, 0, 12, 3, 0])
    // v counts storeys, from 3 / 3 = 1 to 9 / 3 = 3, and u grows by 4 along the 12 m.
    expect([...uv.slice(0, 8)]).toEqual([0, 1, 0, 3, 4, 3, 4, 1])
  })
})

describe('a road', () => {
  const road = (line: string) => {
    const points = line.split(' ').map((point) => {
      const [x, z] = point.split(',').map(Number)
      return { x, z }
    })
    return build({ roads: [{ type: 'primary', district: null, width: 10, points }] }).proc_roads
  }

  test.each([
    ['is a ribbon', '0,0 64,0', 640],
    ['keeps its width around a corner', '0,0 50,0 50,50', 1000],
    ['skips a point where it turns back', '0,0 50,0 0,0 -50,0', 500],
  ])('%s', (_, line, area) => {
    // The point at the turn has equal neighbours and thus no direction, so it is left out. The
    // ribbon out and back collapses to nothing, and only the last 50 m of 10 m width remain.
    expect(topArea(road(line))).toBeCloseTo(area, 1)
  })

  test('carries the place along and across it in its texture coordinates', () => {
    // The road's texture repeats after 256 m, so 64 m give 0.25.
    expect([...road('0,0 64,0').uv]).toEqual([0, 0, 0, 1, 0.25, 0, 0.25, 1])
  })
})

test('a pond is cut out of its park, lies lower, and has a rim', () => {
  const pond = rectangle(10, 10, 20, 20)
  // The second pond lies outside the park: it cuts no hole, but still gets water and a rim.
  const { proc_grass, proc_water } = build({ parks: [rectangle(100, 100)], ponds: [pond, rectangle(10, 10, 200, 0)] })
  expect(topArea(proc_grass)).toBeCloseTo(100 * 100 - 10 * 10)
  expect(topArea(proc_water)).toBeCloseTo(200)
  expect(Math.max(...proc_water.position.filter((_, i) => i % 3 === 1))).toBeCloseTo(-0.6)
  const rim = triangles(proc_grass).filter(({ facing }) => facing[1] === 0)
  // Two ponds with four edges each, and four triangles for an edge, as both sides are drawn.
  expect(rim.length).toBe(2 * 4 * 4)
})

test('parks and paving end at the sea', () => {
  // A bay that takes a corner of the park and half the court.
  const sea = [
    { x: 40, z: -50 },
    { x: 300, z: -50 },
    { x: 300, z: 20 },
    { x: 100, z: 20 },
  ]
  // With sea nearby the pond is no longer a hole of the polygon but is cut away like the sea, so
  // this covers the other path through the code.
  const { proc_grass, proc_roads } = build({
    parks: [rectangle(100, 100)],
    ponds: [rectangle(10, 10, 20, 60)],
    surfaces: [{ kind: 'paved', trees: false, poly: rectangle(40, 40, 200, 0) }],
    water: [sea],
  })
  // The slanted shore crosses z = 0 at x = 82.86, so the park loses a triangle with legs of 17.14
  // and 20 m, about 171.4 square metres.
  const bay = (20 * (100 - (40 + (60 * 50) / 70))) / 2
  expect(topArea(proc_grass)).toBeCloseTo(100 * 100 - 10 * 10 - bay, 1)
  expect(topArea(proc_roads)).toBeCloseTo(40 * 20, 1)
})
