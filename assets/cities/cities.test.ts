import { expect, test } from 'vitest'
import { cityManager } from '@/core/CityManager'
import { getCityConfig } from '@/core/cities'
import { clamp } from '@/core/maths'
import { readText } from '@/core/readText'
import { tileKeyAt } from '@/core/tileMaths'
import { distance2D, type Point, pointInPolygon, pointSegmentDistance, polylineLength } from '@/procgen/geometry2d'
import { tileFrame } from '@/procgen/tiles/tileFrame'
import { decodeForcefields } from '@/world/collision/bakedForcefields'
import { mergeForcefieldConfig } from '@/world/collision/forcefieldConfig'
import { DISCOVERY_REACH } from '@/world/labels/discovery'
import { landmarksOf } from '@/world/labels/landmarksOf'
import { cityFile, filesOf } from './files'
import { SketchGround } from './ground/SketchGround'
import { readSketch } from './ground/sketch'
import { builder } from './index'
import { type MapCityId, mapCityIds } from './landmarks'
import { tileIO } from './tiles/writeTile'

/** Distance between the end of the world and the light that marks it, metres. */
const EDGE = 10

const readFile = async (path: string) => readText(new Response(Buffer.from((await builder.make(path)) ?? [])))

async function openTile(path: string) {
  const bytes = await builder.make(path)
  if (!bytes) throw new Error(`${path} is not made`)
  const document = await (await tileIO()).readBinary(bytes)
  return { bytes, nodes: document.getRoot().listNodes() }
}

test.each<[MapCityId, string, string[]]>([
  ['london', '14_8186_5448', ['landmark_way_204068874', 'landmark_relation_1567699']],
  ['paris', '14_8296_5636', ['landmark_way_5013364']],
  ['nyc', '14_4825_6157', ['proc_towers']],
  ['amsterdam', '14_8415_5384', ['landmark_node_250624673']],
  ['tokyo', '14_14552_6451', ['landmark_relation_99400000002']],
])('a tile of %s holds what the game looks for', async (city, key, landmarks) => {
  const { tileSize } = getCityConfig(city).world
  const root = getCityConfig(city).assets.tiles.slice(2)
  const { bytes, nodes } = await openTile(`${root}optimized/${key}.glb`)
  expect(bytes.length).toBeLessThan(700_000)
  const names = nodes.map((node) => node.getName())
  expect(names).toEqual(expect.arrayContaining(['proc_buildings', 'proc_roads', 'proc_grass', ...landmarks]))
  expect(new Set(names).size).toBe(names.length)

  for (const node of nodes) {
    const [primitive] = node.getMesh()?.listPrimitives() ?? []
    const positions = primitive.getAttribute('POSITION')
    const [min, max] = [positions?.getMin([]) ?? [], positions?.getMax([]) ?? []]
    expect(Math.max(-min[0], max[0], -min[2], max[2]), node.getName()).toBeLessThan(0.5 * tileSize + 400)
    expect(primitive.getAttribute('TEXCOORD_0')).not.toBeNull()
    if (primitive.getMaterial()?.getName() !== 'generic') continue
    const looks = primitive.getAttribute('TEXCOORD_1')
    const seeds = Array.from({ length: looks?.getCount() ?? 0 }, (_, i) => (looks?.getElement(i, [])[0] ?? 0) % 1)
    expect([Math.min(...seeds) > 0.01, Math.max(...seeds) < 0.99]).toEqual([true, true])
  }
})

test('a city has files for each of its tiles, and none beyond', () => {
  for (const city of mapCityIds) {
    const files = filesOf(city)
    expect(files.length).toBe(3 + 6 * getCityConfig(city).validation.tileCount)
    expect(files.filter((path) => cityFile(path)?.city !== city)).toEqual([])
  }
  expect(cityFile('tiles/london-final/optimized/14_8179_5447.glb')).toBeNull()
})

test('posters have the houses of New York without its ground, and the trees of London beside those of New York', async () => {
  const { nodes } = await openTile('tiles/nyc/optimized/14_4825_6157.glb')
  const lowest = nodes.map((node) => node.getMesh()?.listPrimitives()[0].getAttribute('POSITION')?.getMin([])[1] ?? NaN)
  expect(Math.min(...lowest)).toBeGreaterThan(-3)
  expect(nodes.map((node) => node.getName())).not.toContain('proc_roads')
  expect(await builder.make('tiles/nyc-final/optimized/14_8185_5447_trees.json')).toEqual(
    await builder.make('tiles/london/optimized/14_8185_5447_trees.json'),
  )
  expect(cityFile('tiles/nyc/optimized/14_4823_6157.glb')).toBeNull()
})

test.each(mapCityIds)('every landmark of %s can be discovered, and the places of a tile stay few', async (city) => {
  cityManager.setCurrentCity(city)
  const { landmarks, customLandmarks = [] } = getCityConfig(city)
  const { min_x, max_x, min_z, max_z } = cityManager.getWorldBounds()
  const found = new Set<string>()
  for (const path of filesOf(city).filter((file) => file.startsWith('places/'))) {
    const record = JSON.parse(await readFile(path))
    const frame = cityManager.getWorldFrame()
    for (const { osmRef, worldPosition } of landmarksOf(record.tile, record, { frame, landmarks, customLandmarks })) {
      const { x, z } = worldPosition
      const inside = { x: clamp(x, min_x + EDGE, max_x - EDGE), z: clamp(z, min_z + EDGE, max_z - EDGE) }
      const isNear = Math.hypot(inside.x - x, inside.z - z) < DISCOVERY_REACH
      if (isNear && record.tile === tileKeyAt(frame, x, z)) found.add(osmRef)
    }
    const cars = record.streets.reduce((sum: number, { coordinates }: { coordinates: [number, number][] }) => {
      const points = coordinates.map(([lon, lat]) => ({ x: lon * 67_900, z: lat * 111_200 }))
      return sum + (polylineLength(points) * 12) / 1000
    }, 0)
    expect(cars, record.tile).toBeLessThan(250)
  }
  const all = [...Object.keys(landmarks), ...customLandmarks.map(({ name }) => `custom/${name}`)]
  expect([...found].sort()).toEqual([...new Set(all)].sort())
})

test('a street has a number of its own, which it keeps on the next tile', async () => {
  const numbers = async (key: string) => {
    const streets: { osm_id: number }[] = JSON.parse(await readFile(`streets/amsterdam/${key}.json`))
    const own = new Set(streets.map(({ osm_id }) => osm_id))
    expect(own.size).toBeGreaterThan(0.9 * streets.length)
    return own
  }
  const [west, east] = [await numbers('14_8414_5384'), await numbers('14_8415_5384')]
  const shared = [...west].filter((id) => east.has(id))
  expect(shared.length).toBeGreaterThan(10)
  expect(shared.length).toBeLessThan(0.2 * west.size)
})

test('walls are baked where the city is high enough to fly into', async () => {
  const bake = async (key: string) => {
    const file = await readFile(`tiles/nyc-final/optimized/${key}_forcefields.json`)
    const walls = decodeForcefields(file, mergeForcefieldConfig('nyc'))
    return walls?.circles ?? []
  }
  const midtown = await bake('14_4825_6157')
  expect(midtown.length).toBeGreaterThan(300)
  expect(midtown.filter(({ yMin, yMax }) => yMax < -150 || yMax > 300 || yMin < -301)).toEqual([])
  expect(await bake('14_4830_6160')).toEqual([])
})

test('no tree grows through the statue on its island, and the island has trees', async () => {
  const file = await readFile('tiles/nyc-final/optimized/14_4822_6161_trees.json')
  const trees: { x: number; z: number }[] = JSON.parse(file)
  const { frame, landmarks } = readSketch('nyc')
  const statue = landmarks.find(({ model }) => model === 'alone')
  if (!statue) throw new Error('the statue is missing')
  const [x, z] = [statue.x - 0.5 * frame.tileSize, statue.z - 9.5 * frame.tileSize]
  const distances = trees.map((tree) => Math.hypot(tree.x - x, tree.z - z))
  expect(Math.min(...distances)).toBeGreaterThan(44)
  expect(Math.min(...distances)).toBeLessThan(90)
})

test('trees in a park keep off its walks and its lake, and line some of the walks', async () => {
  const file = await readFile('tiles/london-final/optimized/14_8185_5448_trees.json')
  const ground = new SketchGround('london')
  const { cx, cz, ...area } = tileFrame(
    8185 - ground.frame.baseTileX,
    5448 - ground.frame.baseTileY,
    ground.frame.tileSize,
  )
  const trees: Point[] = JSON.parse(file).map(({ x, z }: Point) => ({
    x: x + cx,
    z: z + cz,
  }))
  const toWalk = trees.map((tree) =>
    Math.min(...ground.pathsIn(area).map(({ points: [a, b] }) => pointSegmentDistance(tree, a, b))),
  )
  expect(Math.min(...toWalk)).toBeGreaterThan(2.25)
  expect(toWalk.filter((metres) => metres < 8).length).toBeGreaterThan(300)
  expect(trees.filter(({ x, z }) => ground.waterSignedDist(x, z) < 0)).toEqual([])
})

test('woods cover most of a wood, but no water, road, walk or meadow', async () => {
  const clumpsOn = async (city: 'paris' | 'nyc', key: string) => {
    const ground = new SketchGround(city)
    const [, tx, ty] = key.split('_').map(Number)
    const frame = tileFrame(tx - ground.frame.baseTileX, ty - ground.frame.baseTileY, ground.frame.tileSize)
    const folder = getCityConfig(city).assets.tiles.slice(2)
    const trees: (Point & { clump?: number })[] = JSON.parse(await readFile(`${folder}optimized/${key}_trees.json`))
    const clumps = trees.flatMap(({ x, z, clump = 0 }) =>
      clump ? [{ x: x + frame.cx, z: z + frame.cz, radius: clump }] : [],
    )
    return { ground, frame, clumps }
  }
  const boulogne = await clumpsOn('paris', '14_8294_5635')
  const squares = Array.from({ length: 900 }, (_, i) => ({
    x: boulogne.frame.minX + 50 * (i % 30) + 30,
    z: boulogne.frame.minZ + 50 * Math.floor(i / 30) + 30,
  }))
  const covered = squares.filter((p) => boulogne.clumps.some((clump) => distance2D(clump, p) < clump.radius))
  expect(covered.length).toBeGreaterThan(500)

  const park = await clumpsOn('nyc', '14_4825_6155')
  expect(park.clumps.length).toBeGreaterThan(500)
  const [meadow] = park.ground.sketch.walks.filter((walk) => distance2D(walk[0], walk[walk.length - 1]) === 0)
  expect(park.clumps.filter((clump) => pointInPolygon(clump, meadow))).toEqual([])

  for (const { ground, frame, clumps } of [boulogne, park]) {
    const lines = [...ground.pathsIn(frame), ...ground.roadsIn(frame).map((road) => ({ ...road, width: 10 }))]
    const blocked = clumps.filter(({ x, z, radius }) => {
      const shore = Array.from({ length: 8 }, (_, i) => ({
        x: x + radius * Math.sin((i * Math.PI) / 4),
        z: z + radius * Math.cos((i * Math.PI) / 4),
      }))
      return (
        shore.some((p) => ground.waterSignedDist(p.x, p.z) < 0) ||
        lines.some(({ points, width }) =>
          points.some((b, i) => i > 0 && pointSegmentDistance({ x, z }, points[i - 1], b) < radius + width / 2),
        )
      )
    })
    expect(blocked).toEqual([])
  }
})
