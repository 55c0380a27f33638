/*
 * Checks the rule with places on one line along x, all at height 100 unless given. In the first
 * case the target is 30 from the coo and the finder 120, within the limits of 70 and 200.
 */
import { expect, test } from 'vitest'
import { findEachOtherProximityRule } from './findRule'

const at = (x: number, y = 100) => ({ x, y, z: 0 })

test.each([
  ['a coo finds a player within its reach', at(0), at(150), at(120), true],
  ['a coo does not find a player beyond its reach', at(0), at(200), at(120), false],
  ['a coo does not count far from the finder', at(0), at(320), at(300), false],
  ['a missing place finds nobody', at(0), at(20), undefined, false],
  ['a place that is not a number finds nobody', at(0), at(20), at(Number.NaN), false],
  ['an infinite place finds nobody', at(Number.POSITIVE_INFINITY), at(20), at(20), false],
])('%s', (_, finder, target, cooPosition, found) => {
  expect(findEachOtherProximityRule({ finder, target, cooPosition })).toBe(found)
})
