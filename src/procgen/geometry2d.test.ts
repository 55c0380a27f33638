import { describe, expect, test } from 'vitest'
import {
  clipPolygonToRect,
  clipPolylineToRect,
  insetPolygon,
  type Polygon,
  pointSegmentDistance,
  rayPolygonHit,
  segmentsMeet,
} from './geometry2d'

const points = (...pairs: [number, number][]): Polygon => pairs.map(([x, z]) => ({ x, z }))
const square = points([0, 0], [10, 0], [10, 10], [0, 10])

test('clipping keeps the order of the corners', () => {
  const clipped = clipPolygonToRect(square, { minX: 5, minZ: 0, maxX: 20, maxZ: 10 })
  expect(clipped).toEqual(points([5, 0], [10, 0], [10, 10], [5, 10]))
  expect(clipPolygonToRect(square, { minX: 11, minZ: 0, maxX: 20, maxZ: 10 })).toEqual([])
})

test('a line that leaves the rectangle and comes back gives two pieces, one along its border gives one', () => {
  const rect = { minX: 0, minZ: 0, maxX: 10, maxZ: 10 }
  const out = points([5, 5], [15, 5], [15, 8], [5, 8])
  expect(clipPolylineToRect(out, rect)).toEqual([points([5, 5], [10, 5]), points([10, 8], [5, 8])])
  expect(clipPolylineToRect(points([0, 0], [0, 5], [0, 10]), rect)).toEqual([points([0, 0], [0, 5], [0, 10])])
})

describe('insetPolygon', () => {
  test.each([
    [2, points([2, 2], [8, 2], [8, 8], [2, 8])],
    [-2, points([-2, -2], [12, -2], [12, 12], [-2, 12])],
    [5, null],
    [6, points([6, 6], [4, 6], [4, 4], [6, 4])], // turned inside out along both axes, so that the area keeps its sign
  ])('by %i', (distance, expected) => expect(insetPolygon(square, distance)).toEqual(expected))

  test('works for corners in either order, and gives null when a corner is given twice', () => {
    expect(insetPolygon([...square].reverse(), 2)).toEqual(points([2, 8], [8, 8], [8, 2], [2, 2]))
    expect(insetPolygon(points([0, 0], [0, 0], [5, 5]), 1)).toBeNull()
  })
})

test('a ray leaves through the far edge, also when it starts on one', () => {
  expect(rayPolygonHit({ x: 0, z: 5 }, 1, 0, square)).toEqual({ t: 10, edge: 1, point: { x: 10, z: 5 } })
  expect(rayPolygonHit({ x: 0, z: 5 }, -1, 0, square)).toBeNull()
})

test.each([
  ['crossing', [0, 0, 10, 10, 0, 10, 10, 0], true],
  ['sharing an end', [0, 0, 10, 0, 10, 0, 10, 9], true],
  ['overlapping', [0, 0, 10, 0, 5, 0, 15, 0], true],
  ['in line, apart', [0, 0, 4, 0, 5, 0, 15, 0], false],
  ['parallel', [0, 0, 10, 0, 0, 1, 10, 1], false],
])('segmentsMeet is right for segments that are %s', (_, [a, b, c, d, e, f, g, h], meet) => {
  expect(segmentsMeet({ x: a, z: b }, { x: c, z: d }, { x: e, z: f }, { x: g, z: h })).toBe(meet)
})

test('the distance to a segment without length is the distance to its point', () => {
  expect(pointSegmentDistance({ x: 3, z: 4 }, { x: 0, z: 0 }, { x: 0, z: 0 })).toBe(5)
})
