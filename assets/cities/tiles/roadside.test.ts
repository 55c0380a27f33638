import { expect, test } from 'vitest'
import { CityPlan } from '@/procgen/CityPlan'
import { lerpPoint, pointSegmentDistance } from '@/procgen/geometry2d'
import { ROAD_WIDTHS } from '@/procgen/planFrame'
import { SketchGround } from '../ground/SketchGround'
import { buildTileScene } from './tileScene'

test.each([
  ['paris', 5, 3, /^Quai/],
  ['paris', 6, 3, /^Quai/],
  ['amsterdam', 3, 3, /^$/],
  ['amsterdam', 4, 3, /^$/],
] as const)('no bridge or landmark of %s (%i, %i) stands across the streets along the water', (city, gx, gz, name) => {
  const ground = new SketchGround(city)
  const { tileSize } = ground.frame
  const area = { minX: gx * tileSize, maxX: (gx + 1) * tileSize, minZ: gz * tileSize, maxZ: (gz + 1) * tileSize }
  const quays = ground
    .roadsIn(area)
    .filter((road) => !road.bridge && name.test(road.name) && (city === 'paris' || road.type === 'service'))
    .flatMap(({ points, type }) =>
      points.slice(1).map((b, i) => ({ a: points[i], b, reach: ROAD_WIDTHS[type] / 2 - 1 })),
    )
  expect(quays.length).toBeGreaterThan(5)
  const blocked = buildTileScene(new CityPlan(1, ground), ground, gx, gz)
    .filter((part) => part.name === 'proc_bridges' || part.name.startsWith('landmark'))
    .filter(({ position, index }) => {
      const corner = (i: number) => ({
        x: position[3 * index[i]] + area.minX + tileSize / 2,
        y: position[3 * index[i] + 1],
        z: position[3 * index[i] + 2] + area.minZ + tileSize / 2,
      })
      return Array.from(index.keys()).some((i) => {
        const [p, q] = [corner(i), corner(i % 3 ? i - 1 : i + 2)]
        if (Math.min(p.y, q.y) < 0.5 || Math.max(p.y, q.y) > 5) return false
        return [0, 0.03, 0.06, 0.1, 0.5, 0.9, 0.94, 0.97, 1].some((t) =>
          quays.some(({ a, b, reach }) => pointSegmentDistance(lerpPoint(p, q, t), a, b) < reach),
        )
      })
    })
  expect(blocked.map((part) => part.name)).toEqual([])
})
