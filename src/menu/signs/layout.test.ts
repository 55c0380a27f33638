/*
 * Checks where boards are placed on both posts, and that the turn of an arm never brings its board
 * to the left of the post.
 */
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { MENU_PARAMS } from '../params'
import { layOutMainPost, layOutSecondPost } from './layout'
import { yawOf } from './SignPost'

const entry = (name: string, board = {}) => ({ name, text: name, isActive: true, board })
const entries = [
  entry('top'),
  entry('bottom', { scale: 0.8 }),
  entry('start'),
  entry('multiplayer', { direction: 'left' }),
  entry('settings', { direction: 'left' }),
  entry('credits', { isOnSecondPost: true }),
]

test('boards hang at equal distances, and one that moves up takes height and angle of its new place', () => {
  const places = (names: typeof entries) =>
    layOutMainPost(names, MENU_PARAMS).map(({ name, height, angle }) => [name, Number(height.toFixed(2)), angle])
  // Skips the first three boards. Without `multiplayer`, `settings` moves up from 0.2 to 0.65 and
  // takes the third angle. Heights are rounded because sums of fractions are rarely exact.
  expect(places(entries).slice(3)).toEqual([
    ['multiplayer', 0.65, MENU_PARAMS.sign3Angle],
    ['settings', 0.2, MENU_PARAMS.sign4Angle],
  ])
  expect(places(entries.filter(({ name }) => name !== 'multiplayer')).slice(3)).toEqual([
    ['settings', 0.65, MENU_PARAMS.sign3Angle],
  ])
  expect(layOutSecondPost(entries, MENU_PARAMS)).toEqual([{ name: 'credits', text: 'credits', height: 1.9 }])
})

test('no board hangs on the left of its post', () => {
  const right = new Vector3(1, 0, 0)
  expect(yawOf({ direction: 'left' }, right)).toBeCloseTo(0)
  // The sine of -π/2 is -1, which the minus sign in `yawOf` turns into asin(1) = π/2, the furthest
  // turn possible.
  expect(yawOf({ direction: 'right', angle: -Math.PI / 2 }, right)).toBeCloseTo(Math.PI / 2)
  for (let angle = -3; angle <= 3; angle++) {
    // A cosine of at least 0 means that the arm doesn't point to the left.
    for (const direction of ['left', 'right'] as const)
      expect(Math.cos(yawOf({ direction, angle }, right))).toBeGreaterThanOrEqual(0)
  }
})
