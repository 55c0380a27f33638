/*
 * Pins the perching places that a seed yields, and the shape of a hanging wire.
 */
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { parkMiller } from '@/core/prng'
import { MENU_PARAMS } from '../params'
import { generateCatenaryPoints, perchingPlaces, pointOnWire } from './catenary'

test('pigeons sit in the same places at every start', () => {
  const places = perchingPlaces(MENU_PARAMS, 4, parkMiller(MENU_PARAMS.perchedPigeonSeed))
  // One draw sets the common middle, then each bird takes two, so a changed order of draws moves
  // the birds. Places outside the range are clamped to its limits.
  expect(places.map(({ wire, t }) => [wire, Number(t.toFixed(3))])).toEqual([
    [0, 0.85],
    [1, 0.15],
    [2, 0.85],
    [3, 0.253],
    [0, 0.15],
    [1, 0.85],
    [2, 0.15],
    [3, 0.15],
    [0, 0.15],
    [1, 0.266],
    [2, 0.85],
    [3, 0.281],
    [0, 0.85],
    [1, 0.15],
  ])
})

test('a wire hangs lowest in its middle, and has a point at its very end', () => {
  const points = generateCatenaryPoints(new Vector3(0, 5, 0), new Vector3(10, 5, 0), 2)
  expect(pointOnWire(points, 0.5).toArray()).toEqual([5, 3, 0])
  // Position 48 is the last point, so interpolation starts from point 47, which still has a
  // successor.
  expect(pointOnWire(points, 1).y).toBeCloseTo(5)
})
