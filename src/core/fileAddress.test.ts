/*
 * Checks which paths get a version appended, using a made-up version table in place of the built
 * one.
 */
import { expect, test, vi } from 'vitest'
import { fileAddress } from './fileAddress'

vi.mock('./carried', () => ({ fileVersions: { images: 'a1', 'tiles/paris': 'b2' } }))

// A city's own version wins over its folder's. Paths with a query or without a known folder stay
// unchanged.
test.each([
  ['./images/sky/clouds.png', './images/sky/clouds.png?a1'],
  ['tiles/paris/optimized/14_1_2.glb', 'tiles/paris/optimized/14_1_2.glb?b2'],
  ['tiles/paris/optimized/14_1_2.glb?b2', 'tiles/paris/optimized/14_1_2.glb?b2'],
  ['tiles/rome/14_1_2.glb', 'tiles/rome/14_1_2.glb'],
  ['phone://paris/tiles/14_1_2.glb', 'phone://paris/tiles/14_1_2.glb'],
  ['blob:https://pigeon.example/images/5', 'blob:https://pigeon.example/images/5'],
])('%s is loaded from %s', (path, address) => {
  expect(fileAddress(path)).toBe(address)
})
