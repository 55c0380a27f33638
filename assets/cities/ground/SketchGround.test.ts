import { expect, test } from 'vitest'
import { CityPlan } from '@/procgen/CityPlan'
import {
  lerpPoint,
  type Point,
  pointInPolygon,
  pointSegmentDistance,
  polygonBounds,
  polygonCentroid,
} from '@/procgen/geometry2d'
import { ROAD_WIDTHS } from '@/procgen/planFrame'
import { buildLandmark } from '../landmarkShapes'
import { type MapCityId, mapCityIds } from '../landmarks'
import { siteOf, waterOf } from './landmarkSite'
import { SketchGround } from './SketchGround'
import { readSketch } from './sketch'

test.each<[MapCityId, number, number]>([
  ['london', 6, 5],
  ['paris', 5, 3],
  ['nyc', 2, 7],
  ['nyc', 5, 7],
  ['amsterdam', 3, 3],
  ['tokyo', 7, 5],
])('houses of %s keep off roads, water, parks and landmarks', (city, gx, gz) => {
  const ground = new SketchGround(city)
  const plan = new CityPlan(1, ground)
  const { roads, water, parks } = plan.realizeTile(gx, gz)
  const { tileSize } = ground.frame
  const sites = ground.sketch.landmarks
    .filter(({ form }) => form !== 'bridge')
    .map((place) => siteOf({ ...place, x: place.x - (gx + 0.5) * tileSize, z: place.z - (gz + 0.5) * tileSize }, 0))
  const taken = [...water, ...parks, ...sites]
  const inTheWay = plan
    .getTileBuildings(gx, gz)
    .filter(({ poly, roofFeature }) =>
      roofFeature
        ? false
        : poly.some(
            (p) =>
              taken.some((area) => pointInPolygon(p, area)) ||
              roads.some(({ points, width }) =>
                points.some((b, i) => i > 0 && pointSegmentDistance(p, points[i - 1], b) < width / 2),
              ),
          ),
    )
  expect(plan.getTileBuildings(gx, gz).length).toBeGreaterThan(1000)
  expect(inTheWay.map(({ poly }) => poly[0])).toEqual([])
})

test.each<[MapCityId, string]>([
  ['london', 'Hyde Park'],
  ['paris', 'Bois de Boulogne'],
  ['nyc', 'Central Park'],
  ['tokyo', '皇居'],
])('walks in %s (%s) end at water, roads and landmarks', (city, name) => {
  const ground = new SketchGround(city)
  const park = ground.sketch.parks.find((one) => one.name === name)?.polygon ?? []
  const bounds = polygonBounds(park)
  const places = ground
    .pathsIn(bounds)
    .flatMap(({ points: [a, b] }) => [0.25, 0.5, 0.75].map((t) => lerpPoint(a, b, t)))
  const inPark = places.filter((p) => pointInPolygon(p, park))
  expect(inPark.length).toBeGreaterThan(100)
  const sites = ground.sketch.landmarks
    .filter(({ form }) => form !== 'bridge' && form !== 'garden')
    .map((place) => siteOf(place, 0))
  const roads = ground.roadsIn(bounds).flatMap(({ points }) => points.slice(1).map((b, i) => [points[i], b]))
  const wrong = inPark.filter(
    (p) =>
      ground.waterSignedDist(p.x, p.z) < 0 ||
      sites.some((site) => pointInPolygon(p, site)) ||
      roads.some(([a, b]) => pointSegmentDistance(p, a, b) < 4),
  )
  expect(wrong).toEqual([])
})

/** The streets and main roads around a place. */
const streetsNear = (ground: SketchGround, { x, z }: Point, reach: number) => {
  const area = { minX: x - reach, maxX: x + reach, minZ: z - reach, maxZ: z + reach }
  const streets = ground.cellsIn(area).flatMap(({ plan }) => plan?.streets ?? [])
  return [...ground.roadsIn(area), ...streets.map(({ points }) => ({ points, type: 'residential' as const }))]
}

/** Whether a place lies on a way. Ways end straight, without a round cap. */
const isOn = (p: Point, { points, width }: { points: readonly Point[]; width: number }) =>
  points.some((b, i) => {
    const a = points[Math.max(0, i - 1)]
    const along = ((p.x - a.x) * (b.x - a.x) + (p.z - a.z) * (b.z - a.z)) / ((b.x - a.x) ** 2 + (b.z - a.z) ** 2)
    return along > 0 && along < 1 && pointSegmentDistance(p, a, b) < width / 2
  })

test.each<[MapCityId, string]>([
  ['nyc', 'National September 11 Memorial'],
  ['london', 'Emirates Stadium'],
  ['paris', 'Parc des Princes'],
  ['amsterdam', 'Begijnhof'],
  ['tokyo', '浅草花やしき'],
])('streets of %s around %s end on paved ground, at a park or at another street', (city, name) => {
  const ground = new SketchGround(city)
  const place = ground.sketch.landmarks.find(({ local }) => local === name) as Point
  const streets = streetsNear(ground, place, 350)
  const ends = streets.flatMap(({ points }) =>
    [
      [points[0], points[1]],
      [points[points.length - 1], points[points.length - 2]],
    ].map(([end, before]) => lerpPoint(before, end, 1 + 1.5 / Math.hypot(end.x - before.x, end.z - before.z))),
  )
  const near = ends.filter(({ x, z }) => Math.max(Math.abs(x - place.x), Math.abs(z - place.z)) < 300)
  expect(near.length).toBeGreaterThan(50)
  const blunt = near.filter(
    (p) =>
      !streets.some(({ points, type }) => isOn(p, { points, width: ROAD_WIDTHS[type] + 1 })) &&
      !ground.sketch.parks.some(({ polygon }) => pointInPolygon(p, polygon)) &&
      !ground.pavingIn({ minX: p.x - 1, maxX: p.x + 1, minZ: p.z - 1, maxZ: p.z + 1 }).length,
  )
  expect(blunt).toEqual([])
})

test.each(mapCityIds)('no street or walk of %s crosses the kerb around a lawn, and basins hold water', (city) => {
  const ground = new SketchGround(city)
  for (const place of ground.sketch.landmarks.filter(({ form }) => form === 'garden')) {
    const { position, index } = buildLandmark(place, place.x, place.z)
    const corner = (i: number) => ({ x: position[3 * index[i]], z: position[3 * index[i] + 2] })
    const isOnTop = (i: number) => Math.abs(position[3 * index[i] + 1] - 0.6) < 0.1
    const kerb = Array.from(index.keys())
      .filter((i) => i % 3 > 0 && isOnTop(i - 1) && isOnTop(i))
      .flatMap((i) => Array.from({ length: 30 }, (_, step) => lerpPoint(corner(i - 1), corner(i), step / 30)))
    const ways = [
      ...streetsNear(ground, place, 150).map(({ points, type }) => ({ points, width: ROAD_WIDTHS[type] })),
      ...ground.pathsIn(polygonBounds(kerb)),
    ]
    const crossings = kerb.filter((p) => ways.some((way) => isOn(p, way)))
    expect([place.names.en, kerb.length > 100, crossings.length]).toEqual([place.names.en, true, 0])
    for (const { polygon } of waterOf(place).filter(({ polygon }) => polygon)) {
      const { x, z } = polygonCentroid(polygon as Point[])
      expect(ground.waterSignedDist(x, z), place.names.en).toBeLessThan(0)
    }
  }
})

test.each(mapCityIds)('the famous bridges of %s lie along their roads', (city) => {
  const { landmarks, roads } = readSketch(city)
  const spans = roads
    .filter(({ bridge }) => bridge)
    .flatMap(({ points }) => points.slice(1).map((b, i) => [points[i], b]))
  const astray = landmarks.filter(({ form, x, z, heading, width }) => {
    if (form !== 'bridge') return false
    const angle = (heading * Math.PI) / 180
    const [middle, ...ends] = [0, -0.4, 0.4].map((share) => {
      const point = { x: x + share * width * Math.cos(angle), z: z + share * width * Math.sin(angle) }
      return Math.min(...spans.map(([a, b]) => pointSegmentDistance(point, a, b)))
    })
    if (middle > 60) return false // only a footpath or rails
    return middle > 2 || Math.max(...ends) > 4
  })
  expect(astray.map(({ local }) => local)).toEqual([])
})
