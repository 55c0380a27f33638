import { expect, test } from 'vitest'
import { CityPlan } from '@/procgen/CityPlan'
import { lerpPoint, pointInPolygon, pointSegmentDistance, polygonBounds } from '@/procgen/geometry2d'
import type { MapCityId } from '../landmarks'
import { SketchGround, siteOf } from './SketchGround'

test.each<[MapCityId, number, number]>([
  ['london', 6, 5],
  ['paris', 5, 3],
  ['nyc', 2, 7],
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
