import { beforeEach, expect, test, vi } from 'vitest'
import { gameEvents } from '@/core/EventBus'
import { sectionPigeonCount } from '@/core/GridCoverage'
import { startSky } from '../testSky'

let sky: ReturnType<typeof startSky>

function start(options?: Parameters<typeof startSky>[0]): void {
  sky = startSky(options)
  sky.store.setSoulmateGridSection({ x: 5, z: 5 })
  sky.sections.initializeGridSections()
}

function flyTo(x: number, z: number, checks = 25): void {
  sky.bird.position.set(x, 100, z)
  for (let i = 0; i < checks; i++) sky.sections.checkPigeonGridSectionTransition()
}

beforeEach(() => {
  gameEvents.clear()
  start()
})

test('sections near the player are created, and those left behind are removed with their pigeons', () => {
  const { sections, pigeons } = sky
  const entered = vi.fn()
  gameEvents.on('gridSectionChanged', entered)
  flyTo(3150, 3050)
  flyTo(3160, 3060)
  expect(entered.mock.calls).toEqual([[{ x: 31, z: 30 }]])
  expect(sections.gridSections.size).toBe(30)
  expect(sections.gridSections.has('28,30')).toBe(true)
  for (let i = 0; i < 300; i++) pigeons.updatePigeons()

  const leaving = sections.gridSections.get('28,30')?.pigeons ?? []
  flyTo(3250, 3050)
  expect(sections.gridSections.has('28,30')).toBe(false)
  expect(pigeons.allActivePigeons).toHaveLength([...sections.gridSections.values()].flatMap((s) => s.pigeons).length)
  const known = pigeons.allActivePigeons.flatMap(({ userData: pigeon }) => [
    pigeon.flockTarget,
    pigeon.formationLeader,
    ...pigeon.neighbors,
    ...pigeon.formationFollowers,
  ])
  expect(known.filter((pigeon) => pigeon && leaving.includes(pigeon))).toEqual([])

  sections.dispose()
  expect(pigeons.allActivePigeons).toEqual([])
})

test('sections are created one by one, from the bird outwards', () => {
  const { sections } = sky
  const newAfter = (checks: number) => {
    flyTo(1050, 1050, checks)
    return [...sections.gridSections.keys()].filter((key) => !key.startsWith('3'))
  }
  expect(newAfter(1)).toEqual(['10,10'])
  expect(newAfter(4).sort()).toEqual(['10,10', '10,11', '10,9', '11,10', '9,10'])
  expect(newAfter(40)).toHaveLength(25)
})

test('the soulmate counts in its section, and a section that comes back has the same share of pigeons hit', () => {
  const { store, pigeons, sections } = sky
  store.updateGridHitData({ gridKey: '5,5', totalPigeons: 20, pigeonsHit: 10 })
  flyTo(550, 550)
  const lived = sectionPigeonCount('5,5')
  const total = lived + 1
  expect(pigeons.chosenPigeon?.userData.gridKey).toBe('5,5')
  expect(store.gridHitData.get('5,5')).toEqual({ totalPigeons: total, pigeonsHit: Math.round(total / 2) })
  const home = sections.gridSections.get('5,5')?.pigeons ?? []
  expect(home.filter(({ userData }) => userData.isHit)).toHaveLength(Math.round(lived / 2))

  flyTo(3050, 3050)
  expect(pigeons.chosenPigeon).toBeNull()
  store.setHasFoundSoulmate(true)
  flyTo(550, 550)
  expect(pigeons.chosenPigeon).toBeNull()
  expect(store.gridHitData.get('5,5')?.totalPigeons).toBe(lived)
})

test('sections for the view from a roof are created one by one, and nothing in them counts', () => {
  const { store, sections, bird } = sky
  const wait = (frames: number) => {
    for (let i = 0; i < frames; i++) sections.checkPigeonGridSectionTransition()
  }
  bird.position.x += 100
  wait(1)
  sections.loadSectionsInRadius(4) // four more sections were in the queue
  wait(4)
  const known = store.gridHitData.size
  expect([sections.gridSections.size, known]).toEqual([30, 30])
  wait(20)
  sections.unloadTransientSections()
  wait(20)
  expect(sections.gridSections.size).toBe(30)
  sections.loadSectionsInRadius(4)
  wait(81)
  expect([sections.gridSections.size, store.gridHitData.size]).toEqual([81, known])
})

test('the host of a game with others says where the soulmate lives and what has been hit', () => {
  start({ isMultiplayer: true })
  const { store, sections, pigeons } = sky
  const ask = vi.fn()
  sections.requestRecentHitsCallback = ask
  expect(store.gridHitData.size).toBe(0)
  flyTo(550, 550)
  expect(ask).toHaveBeenCalledTimes(25)
  expect(pigeons.chosenPigeon).toBeNull()
  sections.setServerSoulmateGridSection(6, 5)
  sections.spawnSoulmateIfLoaded(6, 5)
  expect(pigeons.chosenPigeon?.userData.gridKey).toBe('6,5')
})

test('the soulmate lives away from the edge of the world where there is room', () => {
  const { store, sections } = sky
  Object.assign(sections.worldGridBounds, { minGX: 0, maxGX: 5, minGZ: 0, maxGZ: 1 })
  for (let i = 0; i < 50; i++) {
    store.setSoulmateGridSection(null)
    const { x = -1, z = -1 } = sections.getSoulmateGridSection() ?? {}
    expect([2, 3]).toContain(x)
    expect([0, 1]).toContain(z)
  }
})
