import { describe, expect, test } from 'vitest'
import { pointSegmentDistance } from './geometry2d'
import { ProceduralCityPlan } from './ProceduralCityPlan'
import { dimensionsForSeed } from './planFrame'
import { hashList } from './seededRandom'

test.each([
  [0, 7, 9],
  [1, 2, 2],
  [42, 3, 3],
  [5, 19, 12],
  [4294967295, 7, 10],
  [-1, 7, 10],
  [132, 16, 17], // 17 by 17 would exceed the limit of 288 tiles
])('seed %i gives a city of %i by %i tiles', (seed, tilesX, tilesY) => {
  expect(dimensionsForSeed(seed)).toEqual({ tilesX, tilesY })
})

describe('seed 0, on a coast', () => {
  const plan = new ProceduralCityPlan(0)
  const { coast, districts, arterials, diagonals } = plan.ground

  test('has the sea to its south, one downtown, five town centres and no central park', () => {
    expect(coast).toMatchObject({ mode: 'coast', side: 2, shoreFrac: 0.654663297708612, shoreAmp: 250 })
    expect([districts.downtowns.length, districts.towncenters.length, districts.centralPark]).toEqual([1, 5, null])
  })

  test('keeps the spacing, gaps, crossings and diagonals of its main roads', () => {
    expect([arterials.Sv, arterials.Sh]).toEqual([636.8275105953217, 519.5298176631331])
    const missing = (lines: readonly { k: number }[]) =>
      lines.flatMap(({ k }, i) => (i > 0 && k > lines[i - 1].k + 1 ? [k - 1] : []))
    expect(missing(arterials.vertical)).toEqual([1, 3])
    const line8 = arterials.vertical.find(({ k }) => k === 8)
    const line14 = arterials.horizontal.find(({ k }) => k === 14)
    if (!line8 || !line14) throw new Error('lines 8 and 14 are there')
    expect([line8.type, line14.type]).toEqual(['primary', 'secondary'])
    expect(arterials.corner(line8, line14)).toEqual({ x: 5109.99203274776, z: 7261.833477995425 })
    const angles = diagonals.map(([a, b]) => (Math.atan2(b.z - a.z, b.x - a.x) * 180) / Math.PI)
    expect(angles.map((angle) => angle.toFixed(2))).toEqual(['65.57', '12.66'])
  })

  test('has its great statue near the middle, well away from the water', () => {
    expect(plan.getStatueSite()).toMatchObject({ gx: 3, gz: 4 })
    expect(plan.ground.coast.signedDist(5109, 7261)).toBeGreaterThan(120)
  })
})

test('tiles are the same in whatever order they are made', () => {
  const [one, other] = [new ProceduralCityPlan(0), new ProceduralCityPlan(0)]
  const tiles = Array.from({ length: 20 }, (_, i) => [i % 5, Math.floor(i / 5) + 4])
  const write = (plan: ProceduralCityPlan, [gx, gz]: number[]) => {
    const key = `14_${2000 + gx}_${5680 + gz}`
    const tile = [plan.realizeTile(gx, gz), plan.getTileBuildings(gx, gz)]
    return JSON.stringify([tile, plan.getStreetsJson(key), plan.getTreesJson(key)])
  }
  const forwards = tiles.map((tile) => write(one, tile))
  const backwards = tiles
    .toReversed()
    .map((tile) => write(other, tile))
    .toReversed()
  expect(backwards).toEqual(forwards)
})

test.each([
  [0, 3, 4, 4018547558],
  [6, 0, 0, 1945639892],
  [641, 10, 8, 1233851883],
  [668, 3, 12, 2714892683],
])('saved games find the city of seed %i as they left it', (seed, gx, gz, expected) => {
  const plan = new ProceduralCityPlan(seed)
  const tile = [
    plan.realizeTile(gx, gz),
    plan.getTileBuildings(gx, gz),
    plan.getTreesJson(`14_${2000 + gx}_${5680 + gz}`),
  ]
  const toMillimetres = (_: string, value: unknown) => (typeof value === 'number' ? Math.round(value * 1000) : value)
  expect(hashList(0, JSON.stringify(tile, toMillimetres))).toBe(expected)
})

test.each([0, 3, 6, 8, 19])(
  'buildings of city %i are complete and stand on dry land, and no tree stands on a road',
  (seed) => {
    const plan = new ProceduralCityPlan(seed)
    const [gx, gz] = [plan.tilesX >> 1, plan.tilesY >> 1]
    const buildings = plan.getTileBuildings(gx, gz)
    const dry = ({ x, z }: { x: number; z: number }) =>
      plan.waterSignedDist(x + (gx + 0.5) * plan.tileSize, z + (gz + 0.5) * plan.tileSize) > 5.99
    const standing = new Set(buildings.filter((record) => !record.roofFeature).map((record) => record.seedFract))
    const unsound = buildings.filter(
      ({ poly, yBottom, yTop, seedFract, levelCount, floorHeight, roofFeature }) =>
        !(poly.length >= 4 && poly.every(dry) && yTop > yBottom && floorHeight > 2) ||
        !(levelCount >= 1 && levelCount <= 19 && seedFract >= 0.02 && seedFract < 0.98) ||
        (roofFeature && !standing.has(seedFract)),
    )
    expect(unsound).toEqual([])
    expect(buildings.length).toBeGreaterThan(300)

    const { tileX, tileY, roads } = plan.realizeTile(gx, gz)
    const onRoad = plan
      .getTreesJson(`14_${tileX}_${tileY}`)
      .filter((tree) =>
        roads.some(({ points, width }) =>
          points.some((a, i) => i > 0 && pointSegmentDistance(tree, points[i - 1], a) < width / 2),
        ),
      )
    expect(onRoad).toEqual([])
  },
)

test('parks have clumps of trees, which keep off paths and roads', () => {
  const plan = new ProceduralCityPlan(7)
  const { tileX, tileY, paths, roads } = plan.realizeTile(4, 6)
  const clumps = plan.getGrovesJson(`14_${tileX}_${tileY}`).filter(({ clump }) => clump)
  expect(clumps.length).toBeGreaterThan(200)
  const blocked = clumps.filter((tree) =>
    [...paths, ...roads].some(({ points, width }) =>
      points.some((a, i) => i > 0 && pointSegmentDistance(tree, points[i - 1], a) < width / 2 + (tree.clump ?? 0)),
    ),
  )
  expect(blocked).toEqual([])
})
