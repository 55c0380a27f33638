import 'fake-indexeddb/auto'
import { deleteDB, openDB } from 'idb'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cityConfigs } from '@/core/cities'
import { addFlightPoint, flightPathLength, getTravelDistance } from '../flightHistory'
import { type GameStore, useGameStore } from '../store'

const DATABASE = 'dunmerrow_game_db'

let store: GameStore
const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})

/** Opens the page again: only the database is left. */
async function reload(): Promise<void> {
  setActivePinia(createPinia())
  store = useGameStore()
  await store.initializeStore()
}

/** Simulates a full disk: requests succeed, and then the transaction fails. */
function fillDisk() {
  vi.spyOn(IDBTransaction.prototype, 'commit').mockReturnValue() // a committed transaction can't be made to fail
  const { put } = IDBObjectStore.prototype
  return vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, ...entry) {
    const request = put.apply(this, entry)
    request.addEventListener('success', () => this.transaction.abort())
    return request
  })
}

async function write(name: 'autosave' | 'completed_cities', value: unknown, key: string): Promise<void> {
  const db = await openDB(DATABASE)
  await db.put(name, value, key)
  db.close()
}

beforeEach(async () => {
  warn.mockClear()
  await deleteDB(DATABASE)
  await reload()
  await store.switchCity('paris')
})
afterEach(() => expect(warn).not.toHaveBeenCalled())

const warnings = () => {
  const texts = warn.mock.calls.map(([text]) => text)
  warn.mockClear()
  return texts
}

test('a saved game can be loaded after a reload', async () => {
  const { world, baseTileX, baseTileY } = store.worldConfig
  store.reset()
  store.updatePlayerPosition({ x: world.max_x + 500, y: 250, z: 70 })
  store.setCurrentScore(42)
  store.setMapPin({ worldX: 1, worldZ: 2 })
  store.updateBestStreak(9)
  store.discoverLandmark({ name: 'Tour Eiffel', osmRef: 'way/5013364', position: { x: 5, z: 6 } })
  store.updateGridHitData({ gridKey: '3,4', totalPigeons: 20, pigeonsHit: 5 })
  store.updateGridHitData({ gridKey: '5,5', totalPigeons: 20, pigeonsHit: 0 })
  store.setSoulmateGridSection({ x: 3, z: 4 })
  store.addExploredTile(`14_${baseTileX}_${baseTileY}`)
  addFlightPoint(0, 0, 'paris')
  addFlightPoint(50, 0, 'paris')
  const { id } = await store.saveGame({ elapsedTime: 77 })

  await reload()
  await store.switchCity('london')
  store.reset()
  expect(await store.loadGame('save_0')).toBeNull()
  expect(store.currentCity).toBe('london')

  expect(await store.loadGame(id)).toMatchObject({ id, cityKey: 'paris', cityName: 'Paris' })
  expect(store).toMatchObject({
    currentCity: 'paris',
    currentScore: 42,
    totalPlayTime: 77,
    mapPin: { worldX: 1, worldZ: 2 },
    bestStreak: 9,
    sessionBestStreak: 0,
    discoveredLandmarksCount: 1,
    soulmateGridSection: { x: 3, z: 4 },
  })
  expect(store.player.position).toEqual({ x: world.max_x - 0.01, y: 100, z: 70 })
  expect([...store.gridHitData]).toEqual([['3,4', { totalPigeons: 20, pigeonsHit: 5 }]])
  expect([...store.exploredTiles]).toEqual([`14_${baseTileX}_${baseTileY}`])
  expect([getTravelDistance(), flightPathLength()]).toEqual([50, 50])
})

test('the saves of all cities are listed, the newest first, and only manual saves can be deleted', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1000 })
  await store.saveGame()
  await store.switchCity('tokyo')
  vi.setSystemTime(2000)
  await store.saveGame()
  await store.saveGame() // replaces the other save of the same millisecond
  vi.useRealTimers()
  const list = async () => (await store.getSavedGames()).map(({ id, cityKey }) => [id, cityKey])
  expect(await list()).toEqual([
    ['save_2000', 'tokyo'],
    ['save_1000', 'paris'],
  ])
  expect(await store.deleteSave('autosave')).toBe(false)
  expect(await store.deleteSave('save_1000')).toBe(true)
  expect(await list()).toHaveLength(1)

  await store.promoteAutosaveToManualSave('tokyo') // a copy of a save that still exists
  await store.promoteAutosaveToManualSave('nyc') // has no autosave
  expect(await list()).toHaveLength(1)
})

test('an autosave that another game replaces becomes a manual save', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const play = async (time: number) => {
    vi.setSystemTime(time)
    store.setCurrentScore(time)
    await store.saveAutosave()
  }
  await play(1000)
  await store.promoteAutosaveToManualSave('paris')
  await play(2000)
  await store.loadGame('save_1000')
  expect(store.currentScore).toBe(1000)
  await play(3000)
  await store.loadGame('save_1000')
  vi.useRealTimers()
  expect((await store.getSavedGames()).map(({ payload }) => payload.currentScore)).toEqual([3000, 2000, 1000])
})

test('a game that another tab has played on meanwhile becomes a manual save', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1000 })
  await store.saveAutosave()
  const old = store
  await reload()
  await store.loadAutosave('paris')
  store.setCurrentScore(5000)
  vi.setSystemTime(3_600_000)
  await store.saveAutosave()
  await store.keepGameOfOtherTab() // is this tab's own
  expect(await store.getSavedGames()).toEqual([])
  await Promise.all([old.keepGameOfOtherTab(), old.saveAutosave()])
  vi.useRealTimers()
  expect((await store.getSavedGames()).map(({ payload }) => payload.currentScore)).toEqual([5000])
})

test('a save that fails on a full disk is reported, and the last one is kept', async () => {
  store.setCurrentScore(1)
  await store.saveAutosave()
  const disk = fillDisk()
  store.setCurrentScore(2)
  await expect(store.saveGame()).rejects.toThrow()
  expect(await store.saveAutosave()).toBeNull()
  await store.switchCity('tokyo')
  await store.saveAutosave()
  disk.mockRestore()

  expect(await store.getSavedGames()).toEqual([])
  expect((await store.getAutosave('paris'))?.payload.currentScore).toBe(1)
  expect([store.hasAutosaveForCity('paris'), store.hasAutosaveForCity('tokyo')]).toEqual([true, false])
  expect(warnings()).toEqual([
    'Failed to write save:',
    'Failed to write autosave:',
    'Failed to write last played city marker:',
    'Failed to write autosave:',
  ])
})

test('the database is opened again after another tab has deleted it or the browser has closed it', async () => {
  await store.saveGame()
  await deleteDB(DATABASE) // waits until every tab has closed its connection
  await store.saveGame()
  expect(await store.getSavedGames()).toHaveLength(1)

  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(() => {
    throw new DOMException('The database connection is closing.', 'InvalidStateError')
  })
  expect(await store.getSavedGames()).toHaveLength(1)
})

test('the game works without a database, and uses it when it is available again', async () => {
  await deleteDB(DATABASE)
  vi.stubGlobal('indexedDB', undefined)
  await expect(store.saveGame()).rejects.toThrow('IndexedDB not available')
  await reload()
  expect([await store.getSavedGames(), store.hasAutosaveForCity('paris')]).toEqual([[], false])
  expect(warnings()).toContain('Failed to read saved games:')
  vi.unstubAllGlobals()
  await store.saveGame()
  expect(await store.getSavedGames()).toHaveLength(1)
})

test('no record of a city is lost to an old save or a failed read', async () => {
  const ending = { cityKey: 'paris', noClues: false, halfClues: false } as const
  const stored = async () => {
    await reload()
    return store.completedCities.paris
  }
  store.setCityCompleted({ ...ending, playTime: 400 })
  const { id } = await store.saveGame()
  store.setCityCompleted({ ...ending, playTime: 300 })
  store.setCityCompleted({ ...ending, playTime: 350 })
  store.setDatesCompleted({ ...ending, playTime: 50, halfClues: true })
  store.setDatesCompleted({ ...ending, playTime: 0 })
  await store.loadGame(id)
  await store.getSavedGames()
  const best = { playTime: 300, datesHalfCluesPlayTime: 50 }
  expect(await stored()).toMatchObject(best)

  setActivePinia(createPinia())
  store = useGameStore() // a page that hasn't read the stored records
  store.setCityCompleted({ ...ending, playTime: 999, noClues: true })
  expect(await stored()).toMatchObject({ ...best, noCluesPlayTime: 999 })
})

test('the one autosave of older versions moves to its city, or stays if that fails', async () => {
  const old = await store.saveAutosave()
  await write('autosave', { ...old, cityKey: 'nyc' }, 'current')
  const disk = fillDisk()
  await reload()
  disk.mockRestore()
  expect(warnings()).toEqual(['Failed to write autosave:'])
  expect([...store.autosaveCities]).toEqual(['paris'])

  await reload()
  expect([...store.autosaveCities]).toEqual(['nyc', 'paris'])
  expect(await store.getAutosave('current' as 'nyc')).toBeNull()
})

test('the last played city is the marked one, or else that of the newest autosave', async () => {
  expect(await store.getLastPlayedCity()).toBe('paris')
  await deleteDB(DATABASE)
  expect(await store.getLastPlayedCity()).toBeNull()
  await write('autosave', { timestamp: 5 }, 'london')
  await write('autosave', { timestamp: 9 }, 'nyc')
  await write('autosave', { timestamp: 9 }, 'paris')
  expect(await store.getLastPlayedCity()).toBe('nyc')
})

test('saves of older versions can be loaded, but not those of a city that no longer exists', async () => {
  await write(
    'autosave',
    { payload: { currentScore: 3, gridHitData: { '1,1': { totalPigeons: 12, pigeonsHit: 12 } } } },
    'nyc',
  )
  expect(await store.loadAutosave('nyc')).not.toBeNull()
  expect(store).toMatchObject({ currentCity: 'nyc', currentScore: 3, clueDensity: 1 })
  expect(store.gridHitData.get('1,1')).toEqual({ totalPigeons: 12, pigeonsHit: 12 })

  await write('autosave', { cityKey: 'atlantis', payload: { currentScore: 9 } }, 'tokyo')
  expect(await store.loadAutosave('tokyo')).toBeNull()
  expect(store).toMatchObject({ currentCity: 'nyc', currentScore: 3 })
  expect(warnings()).toEqual(['City atlantis not found, keeping current city: nyc'])
})

test.each([
  { found: false, hits: [20, 20], settled: { totalPigeons: 20, pigeonsHit: 19 } },
  { found: true, hits: [31, 29], settled: { totalPigeons: 27, pigeonsHit: 27 } },
])('the soulmate counts in its section only until it is found: $found', async ({ found, hits, settled }) => {
  const payload = { hasFoundSoulmate: found, soulmateGridSection: { x: 0, z: 0 }, gridHitData: { '0,0': hits } }
  await write('autosave', { payload }, 'paris')
  await store.loadAutosave('paris')
  expect(store.gridHitData.get('0,0')).toEqual(settled)
})

test('a generated city is created again when its save is loaded', async () => {
  const proceduralCity = { seed: 7, tilesX: 3, tilesY: 11 }
  await write('autosave', { cityKey: 'procedural', payload: { proceduralCity } }, 'procedural')
  await store.loadAutosave('procedural')
  expect(cityConfigs.procedural.procedural).toEqual(proceduralCity)
  expect(store.cityGridConfig).toMatchObject({ tilesX: 3, tilesY: 11, tileCount: 33 })
  expect((await store.saveAutosave())?.payload.proceduralCity).toEqual(proceduralCity)
})
