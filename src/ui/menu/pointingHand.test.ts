/*
 * Checks the angles of the menu's hand in degrees, and its movement per frame.
 */
import { expect, it } from 'vitest'
import { angleTowards, followHand, shortestTurn } from './pointingHand'

it('points down at 0 degrees and turns clockwise', () => {
  expect([angleTowards(0, 1), angleTowards(-1, 0), angleTowards(1, 0)]).toEqual([0, 90, -90])
})

it('turns the short way, also where the angle jumps and after many rounds', () => {
  // (-350 % 360) + 540 = 190, and 85 + 190 - 180 = 95: ten degrees onwards instead of 350 back.
  expect(shortestTurn(85, -265)).toBe(95)
  expect(shortestTurn(-265, 85)).toBe(-275)
  expect(shortestTurn(725, 0)).toBe(720)
  expect(shortestTurn(-725, 0)).toBe(-720)
})

it('does not leap after a long frame', () => {
  expect(followHand(0, 90, 1)).toBe(followHand(0, 90, 0.05))
})
