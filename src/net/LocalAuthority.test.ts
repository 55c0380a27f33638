/*
 * Runs LocalAuthority against a real store and the shared `gameEvents`. `start` wires both up and
 * records score and section events as short strings. Each `hit` emits one `pigeonHit` and returns
 * only what that hit caused, so an empty list means it was refused.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, test } from 'vitest'
import { gameEvents } from '@/core/EventBus'
import { sectionPigeonCount } from '@/core/GridCoverage'
import { useGameStore } from '@/state/store'
import { LocalAuthority } from './LocalAuthority'

// The second test never disposes its authority, so its listeners must be taken off the shared
// emitter here.
afterEach(() => gameEvents.clear())

const HOME = '30,30' // section of the soulmate

function start() {
  setActivePinia(createPinia())
  const store = useGameStore()
  // The authority works out the range of sections once, in its constructor, so the world config
  // has to be set before it.
  store.initializeWorldConfig()
  store.setSoulmateGridSection({ x: 30, z: 30 })
  const authority = new LocalAuthority(store)
  const told: string[] = []
  gameEvents.on('scoreChanged', ({ score, delta }) => told.push(`score ${score} by ${delta}`))
  gameEvents.on('gridHitDataUpdated', ({ gridKey, totalPigeons, pigeonsHit }) =>
    told.push(`${gridKey}: ${pigeonsHit} of ${totalPigeons}`),
  )
  const section = (gridKey: string, totalPigeons: number, pigeonsHit: number) =>
    store.updateGridHitData({ gridKey, totalPigeons, pigeonsHit })
  let hits = 0
  const hit = (gridKey: string, { hitId = `here:${hits++}`, isSoulmate = false } = {}) => {
    told.length = 0
    gameEvents.emit('pigeonHit', { hitId, gridKey, position: { x: 0, y: 0, z: 0 }, isSoulmate })
    return [...told]
  }
  return { store, authority, section, hit, told }
}

test('every hit counts once, in a section of the city that still has pigeons to find', () => {
  const { authority, section, hit } = start()
  section('5,5', 12, 10)
  section('-1,5', 12, 0)
  expect(hit('5,5', { hitId: 'a' })).toEqual(['score 1 by 1', '5,5: 11 of 12'])
  expect(hit('5,5', { hitId: 'a' })).toEqual([])
  expect(hit('5,5')).toEqual(['score 2 by 1', '5,5: 12 of 12'])
  expect(hit('5,5')).toEqual([])
  expect(hit('-1,5')).toEqual([])
  // Refused hits are remembered too. These 10,000 new ids fill the list and push out 'a'.
  for (let i = 0; i < 10_000; i++) hit('5,5')
  expect(authority.processedHitIds.size).toBe(10_000)
  expect(authority.processedHitIds.has('a')).toBe(false)
  authority.dispose()
  section('5,5', 12, 0)
  expect(hit('5,5')).toEqual([])
})

test('one pigeon of its section is the soulmate, until it is found', () => {
  const { store, section, hit, told } = start()
  const others = sectionPigeonCount(HOME)
  section(HOME, others + 1, others)
  // With one place kept for the soulmate, `others >= others + 1 - 1` holds and the hit is refused.
  expect(hit(HOME)).toEqual([])
  gameEvents.emit('soulmateFound', { position: { x: 0, y: 0, z: 0 } })
  expect(told).toEqual(['score 0 by 0'])
  expect(hit(HOME, { isSoulmate: true })).toEqual([`${HOME}: ${others} of ${others}`])
  store.setHasFoundSoulmate(true)
  // No place is kept any more, so the last ordinary pigeon counts.
  section(HOME, others, others - 1)
  expect(hit(HOME)).toEqual(['score 1 by 1', `${HOME}: ${others} of ${others}`])
})
