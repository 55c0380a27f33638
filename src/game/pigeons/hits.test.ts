/*
 * Checks which events a hit sends, in which order, and when the soulmate counts as found, both
 * alone and with others. Each test starts a new sky and collects events as short strings in
 * `told`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { gameEvents } from '@/core/EventBus'
import { setHitIdSession } from '@/core/hitIds'
import { startSky } from '../testSky'
import { Pigeon, PigeonLook } from './Pigeon'

afterEach(() => {
  // The event bus is shared by the tests, so listeners left over would keep writing to old lists.
  gameEvents.clear()
  vi.useRealTimers()
})

function start(options?: Parameters<typeof startSky>[0]) {
  const sky = startSky(options)
  sky.sections.initializeGridSections()
  const told: string[] = []
  gameEvents.on('pigeonHit', ({ hitId, isSoulmate }) => told.push(`${hitId} ${isSoulmate}`))
  gameEvents.on('soulmateFound', () => told.push('found'))
  setHitIdSession('here')
  return { ...sky, told }
}

test('every hit is reported, and the first one of the soulmate ends the search', () => {
  const { pigeons, store, told } = start()
  pigeons.onSoulmateFound = () => told.push(`ending ${store.hasFoundSoulmate}`)
  const other = new Pigeon(30, 30)
  const soulmate = pigeons.createSoulmatePigeon(30, 30)
  pigeons.handlePigeonHit(other, '30,30')
  pigeons.handlePigeonHit(soulmate, '30,30')
  pigeons.handlePigeonHit(soulmate, '30,30')
  // The second hit of the soulmate adds nothing, since the store already says it is found. The
  // ending comes last and already reads true.
  expect(told).toEqual(['here:0 false', 'found', 'here:1 true', 'ending true'])
  expect(other.userData).toMatchObject({ isHit: true, look: PigeonLook.hit, hitId: 'here:0' })
})

test.each([true, false])('the soulmate of a game with others is found only if the host confirms it: %s', (agrees) => {
  // Must come before the hit, which starts the timer that waits for the host.
  vi.useFakeTimers()
  const { pigeons, told } = start({ isMultiplayer: true })
  const soulmate = pigeons.createSoulmatePigeon(30, 30)
  // This answer arrives while the hit is still being handled, and cancels the reset that the timer
  // would do.
  if (agrees) gameEvents.on('soulmateFound', () => pigeons.markSoulmateFoundVisual())
  pigeons.handlePigeonHit(soulmate, '30,30')
  expect(told).toEqual(['found'])
  vi.runAllTimers()
  expect(soulmate.userData.isHit).toBe(agrees)
})
