/*
 * Runs `emitSlabs` on two awkward plots with many seeds, and checks that the buildings stay inside
 * and that one of them is reasonably large.
 */
import { expect, test } from 'vitest'
import { mulberry32 } from '@/core/prng'
import { type Point, pointInPolygon, pointSegmentDistance, signedArea } from '../geometry2d'
import type { CityGround } from '../ground/CityGround'
import type { BuildingRecord } from '../records'
import { emitSlabs } from './industry'

test.each<[string, [number, number][]]>([
  [
    'a wedge',
    [
      [0, 0],
      [150, 0],
      [0, 90],
    ],
  ],
  [
    'a strip that leans',
    [
      [0, 0],
      [200, 90],
      [200, 130],
      [0, 40],
    ],
  ],
])('sheds fill %s on a map, and stay inside', (_, corners) => {
  const plot = corners.map(([x, z]): Point => ({ x, z }))
  // The presence of `housesAt` makes the plot count as mapped. Water 500 m away rules out a crane.
  const ground = { isFree: () => true, housesAt: () => null, waterSignedDist: () => 500 } as unknown as CityGround
  const outside = (p: Point) =>
    pointInPolygon(p, plot)
      ? 0
      : Math.min(...plot.map((a, i) => pointSegmentDistance(p, a, plot[(i + 1) % plot.length])))
  const shares = Array.from({ length: 40 }, (_, seed) => {
    const out: BuildingRecord[] = []
    emitSlabs(plot, { ground, random: mulberry32(seed), out })
    // The centimetre allows for rounding along cut edges.
    expect(Math.max(...out.flatMap(({ poly }) => poly.map(outside)))).toBeLessThan(0.01)
    const largest = Math.max(...out.map(({ poly }) => Math.abs(signedArea(poly))))
    return largest / Math.abs(signedArea(plot))
  })
  // A seed without buildings gives -Infinity and fails here. For the wedge of 6750 m², the largest
  // building must exceed 540 m².
  expect(Math.min(...shares)).toBeGreaterThan(0.08)
})
