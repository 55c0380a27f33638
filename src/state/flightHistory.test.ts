/*
 * Flies short routes along the x axis and checks the kept path, the distance and the saved form.
 * Path, distance, cell size and limit live in the module, so each test starts by resetting them.
 * Unless a test changes it, a cell is 25 m wide.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  addFlightPoint,
  clearFlightHistory,
  FLIGHT_MAX_POINTS,
  flightPathLength,
  formatFlightDistance,
  getFlightCellSize,
  getFlightPoints,
  getTravelDistance,
  resetTravelDistance,
  restoreFlightHistory,
  serializeFlightHistory,
  setFlightHistoryMaxPoints,
} from './flightHistory'

beforeEach(() => {
  setFlightHistoryMaxPoints(FLIGHT_MAX_POINTS)
  clearFlightHistory()
  // This also forgets the previous position, so the first point of a test adds no distance.
  resetTravelDistance()
})

function fly(...xs: number[]): void {
  for (const x of xs) addFlightPoint(x, 0, 'london')
}
const path = () => getFlightPoints().map(({ x }) => x)

test('the path has one point per cell, and the distance counts every metre except jumps', () => {
  fly(0, 10, 20, 10, Number.NaN, 0)
  expect(path()).toEqual([0])
  // Four steps of 10 m: the NaN is skipped, and the last step runs from 10 to 0.
  expect(getTravelDistance()).toBe(40)
  fly(399.5, 799.5, -0.5) // steps of 400 m and more don't count
  expect(getTravelDistance()).toBe(439.5)
  expect(path()).toEqual([0, 399.5, 799.5, -0.5])
})

test('another city starts a new path, but the distance goes on', () => {
  fly(0, 50)
  addFlightPoint(80, 0, 'paris')
  addFlightPoint(90, 0, 'paris')
  // 80 and 90 share the cell from 75 to 100. The way from 50 to 80 isn't counted, as the city
  // changes there.
  expect(path()).toEqual([80])
  expect(getTravelDistance()).toBe(60)
  expect(serializeFlightHistory('london')).toBeNull()
})

test('a path that is too long gets larger cells, and then loses points evenly', () => {
  fly(...Array.from({ length: 100 }, (_, i) => i * 30))
  setFlightHistoryMaxPoints(60)
  // Cells of 38 m still leave 79 points; those of 57 m leave 53.
  expect(getFlightCellSize()).toBe(57) // the cell size has grown from 25 over 38 to 57
  expect(path().length).toBeLessThanOrEqual(60)
  expect(serializeFlightHistory('london')).toEqual({ cell: 57, pts: path().flatMap((x) => [x, 0]) })

  restoreFlightHistory('london', { cell: 1, pts: [0, 0, 1e9, 0, 2e9, 0, 3e9, 0] })
  setFlightHistoryMaxPoints(1) // at least two points are kept
  // Larger cells can't merge points so far apart. The stride is then (4 - 1) / (2 - 1) = 3, which
  // picks the first and the last.
  expect(path()).toEqual([0, 3e9])
})

test('the length of the path does not count its gaps', () => {
  fly(0, 62.5, 125.1) // steps of 2.5 cells and a little more
  expect(flightPathLength()).toBe(62.5)
})

test('the path is restored from a saved game, even from a damaged one', () => {
  fly(10.5, 60)
  addFlightPoint(-10.5, 99, 'london')
  addFlightPoint(-0.4, 50, 'london')
  const record = serializeFlightHistory('london')
  fly(200) // flown after the save
  expect(record).toEqual({ cell: 25, pts: [11, 0, 60, 0, -10, 99, 0, 50] })
  // The NaN pair and the odd 5 at the end are dropped, and 2, 2 lies in the cell of 1, 1.
  restoreFlightHistory('london', { cell: 37.6, pts: [1, 1, Number.NaN, 1, 2, 2, 90, 0, 5] })
  expect([getFlightCellSize(), path()]).toEqual([38, [1, 90]])
  restoreFlightHistory('london', { cell: -1 })
  expect([getFlightCellSize(), path()]).toEqual([25, []])
})

test.each([
  [Number.NaN, null],
  [99.9, null],
  [100, '100 m'],
  [999.6, '1000 m'],
  [1000, '1.0 km'],
  [12_345, '12.3 km'],
  [100_000, '100 km'],
])('%d metres are written as %s', (metres, text) => expect(formatFlightDistance(metres)).toBe(text))
