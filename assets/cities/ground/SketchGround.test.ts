import { expect, test } from 'vitest'
import { CityPlan } from '@/procgen/CityPlan'
import { pointInPolygon, pointSegmentDistance } from '@/procgen/geometry2d'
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
