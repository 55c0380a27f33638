/*
 * Exercises the game store through its actions and getters, together with two modules beside it:
 * `updatePlayerPosition`, which is given the store, and the flight history, which is not. Each
 * test starts with a fresh store set to London. The tests cover tiles entered, what a reset clears
 * or keeps, cached coverage of map tiles and of the city, and discovered landmarks. Importing
 * `fake-indexeddb/auto` provides the IndexedDB globals that Node lacks.
 */
import 'fake-indexeddb/auto'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import * as GridCoverage from '@/core/GridCoverage'
import { addFlightPoint, getFlightPoints, getTravelDistance } from './flightHistory'
import { updatePlayerPosition } from './pose'
import { type GameStore, useGameStore } from './store'

let store: GameStore

beforeEach(() => {
  // Has to come before `useGameStore`, which outside a component takes the active Pinia. A new one
  // for each test keeps store state from leaking into the next.
  setActivePinia(createPinia())
  store = useGameStore()
  // Not awaited: the city and its measures are set before the call returns, and only the
  // last-played marker is written later.
  void store.switchCity('london')
})

const at = (x: number, z: number) => ({ x, y: 100, z })

test('a tile is recorded when the bird enters it, and again after a new start on the same tile', () => {
  const { baseTileX, baseTileY, tileSize } = store.worldConfig
  updatePlayerPosition(store, at(10, 10))
  updatePlayerPosition(store, at(20, 20))
  expect([...store.visitedTiles]).toEqual([`14_${baseTileX}_${baseTileY}`])
  // The edge x = tileSize already belongs to the next tile, so the grid goes from x 0 to x 1.
  updatePlayerPosition(store, at(tileSize, 20))
  expect(store.currentGrid).toEqual({ x: 1, z: 0 })
  expect([...store.exploredTiles]).toHaveLength(2)

  store.reset()
  expect(store.visitedTiles.size).toBe(0)
  updatePlayerPosition(store, at(20, 20))
  expect(store.visitedTiles.size).toBe(1)
})

test('a new game keeps records, settings and the city', () => {
  store.setCityCompleted({ cityKey: 'london', playTime: 300, noClues: false, halfClues: false })
  store.setTotalRoofs(7)
  store.setCurrentScore(5)
  store.discoverRoof({ roofId: 'r1' })
  addFlightPoint(0, 0, 'london')
  addFlightPoint(30, 0, 'london')
  store.reset()
  expect(store).toMatchObject({ currentScore: 0, discoveredRoofsCount: 0, totalRoofs: 7, currentCity: 'london' })
  expect(store.completedCities.london?.playTime).toBe(300)
  // The flight history is module state outside the store, so this shows that a reset clears it
  // too.
  expect([getTravelDistance(), getFlightPoints()]).toEqual([0, []])
})

test('coverage is computed once between two hits, however often it is read', () => {
  const compute = vi.spyOn(GridCoverage, 'aggregateCoverage')
  const { baseTileX, baseTileY } = store.worldConfig
  store.updateGridHitData({ gridKey: '3,4', totalPigeons: 20, pigeonsHit: 5 })
  const first = store.getHitPercentageForMapTile(baseTileX, baseTileY)
  // `toBe` compares identity: each read has to return the same object, not an equal one.
  for (let i = 0; i < 10_000; i++) expect(store.getHitPercentageForMapTile(baseTileX, baseTileY)).toBe(first)
  expect(compute).toHaveBeenCalledTimes(1)
  expect(first).toMatchObject({ totalHits: 5, visitedSections: 1, hasData: true, isComplete: false })

  store.initializeGridHitData({ gridKey: '3,4', totalPigeons: 30 }) // ignored, since the section has a record
  expect(store.getHitPercentageForMapTile(baseTileX, baseTileY)).toBe(first)
  store.updateGridHitData({ gridKey: '3,4', totalPigeons: 20, pigeonsHit: 6 })
  // 6 and not 11: `pigeonsHit` is the count of the section so far and replaces the 5.
  expect(store.getHitPercentageForMapTile(baseTileX, baseTileY).totalHits).toBe(6)
  expect(store.currentGridCoverageData.totalHits).toBe(6)
})

test('a hit pigeon changes only the coverage of its own tiles', () => {
  const { baseTileX, baseTileY } = store.worldConfig
  const hits = () => [0, 1, 2].map((x) => store.getHitPercentageForMapTile(baseTileX + x, baseTileY))
  const before = hits()
  store.updateGridHitData({ gridKey: '15,0', totalPigeons: 20, pigeonsHit: 6 }) // a section on two tiles
  const after = hits()
  // The section counts in full on both tiles that it touches; its 6 hits are not shared out.
  expect(after.map(({ totalHits }) => totalHits)).toEqual([6, 6, 0])
  expect(after[2]).toBe(before[2])
  expect(store.getHitPercentageForMapTile(baseTileX - 1, baseTileY)).toMatchObject({ totalSections: 0, hasData: false })
  store.reset()
  expect(hits()[0].totalHits).toBe(0)
})

test('a city is complete when every pigeon of every section has been hit', () => {
  const { minGX, maxGX, minGZ, maxGZ } = GridCoverage.gridRangeForBounds(store.worldConfig.world)
  for (let x = minGX; x <= maxGX; x++) {
    for (let z = minGZ; z <= maxGZ; z++) {
      const totalPigeons = GridCoverage.sectionPigeonCount(`${x},${z}`)
      store.updateGridHitData({ gridKey: `${x},${z}`, totalPigeons, pigeonsHit: totalPigeons })
      // z runs fastest, so at this point only the section at maxGX, maxGZ is left.
      if (x === maxGX && z === maxGZ - 1) expect(store.worldCoverageData.isComplete).toBe(false)
    }
  }
  expect(store.worldCoverageData).toMatchObject({ ratio: 1, isComplete: true })
  store.updateGridHitData({ gridKey: '0,0', totalPigeons: 27, pigeonsHit: 26 })
  expect(store.worldCoverageData.isComplete).toBe(false)
})

test('discovered landmarks count if they are on the city’s list or unknown to the map', () => {
  const [osmRef] = Object.keys(store.curatedLandmarks)
  const found = [{ osmRef }, { osmRef: 'way/123' }, { osmRef: 'custom/Elsewhere' }, {}]
  for (const landmark of found) store.discoverLandmark({ name: 'A tower', position: { x: 1, z: 2 }, ...landmark })
  expect(store.discoveredLandmarksCount).toBe(2)
  // All four are kept, though only two count. Without an `osmRef` the name is the key.
  expect(Object.keys(store.discoveredLandmarkData)).toEqual([osmRef, 'way/123', 'custom/Elsewhere', 'A tower'])
})
