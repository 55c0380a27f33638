import { expect, test } from 'vitest'
import { isCapsulePage } from './isCapsulePage'

test.each([
  ['/capsule', '', true],
  ['/capsule/', '', true],
  ['/', '#/capsule', true],
  ['/', '#capsule', true],
  ['/', '', false],
  ['/capsules', '', false],
  ['/', '#capsule2', false],
])('%s%s is the studio: %s', (pathname, hash, isStudio) => {
  expect(isCapsulePage({ pathname, hash })).toBe(isStudio)
})
