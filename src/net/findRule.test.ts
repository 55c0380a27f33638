import { expect, test } from 'vitest'
import { findEachOtherProximityRule } from './findRule'

const at = (x: number, y = 100) => ({ x, y, z: 0 })

test.each([
  ['the other hears the coo', at(0), at(150), at(120), true],
  ['the other is too far from it', at(0), at(200), at(120), false],
  ['no coo flies that far', at(0), at(320), at(300), false],
  ['no place', at(0), at(20), undefined, false],
  ['a place that is none', at(0), at(20), at(Number.NaN), false],
  ['an endless one', at(Number.POSITIVE_INFINITY), at(20), at(20), false],
])('%s', (_, finder, target, cooPosition, found) => {
  expect(findEachOtherProximityRule({ finder, target, cooPosition })).toBe(found)
})
