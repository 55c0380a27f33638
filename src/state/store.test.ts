import 'fake-indexeddb/auto'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import * as GridCoverage from '@/core/GridCoverage'
import { addFlightPoint, getTravelDistance } from './flightHistory'
import { updatePlayerPosition } from './pose'
import { type GameStore, useGameStore } from './store'

let store: GameStore

beforeEach(() => {
  setActivePinia(createPinia())
  store = useGameStore()
  void store.switchCity('london')
})

const at = (x: number, z: number) => ({ x, y: 100, z })

it('notes a tile when the bird enters it, and once more after a new start in the same cell', () => {
  const { baseTileX, baseTileY, tileSize } = store.worldConfig
  updatePlayerPosition(store, at(10, 10))
  updatePlayerPosition(store, at(20, 20))
  expect([...store.visitedTiles]).toEqual([`14_${baseTileX}_${baseTileY}`])
  updatePlayerPosition(store, at(tileSize, 20))
  expect(store.currentGrid).toEqual({ x: 1, z: 0 })
  expect([...store.exploredTiles]).toHaveLength(2)

  store.reset()
  expect(store.visitedTiles.size).toBe(0)
  updatePlayerPosition(store, at(20, 20))
  expect(store.visitedTiles.size).toBe(1)
})

it('keeps records, settings and the city when a new game starts', () => {
  store.setCityCompleted({ cityKey: 'london', playTime: 300, noClues: false, halfClues: false })
  store.setTotalRoofs(7)
  store.setCurrentScore(5)
  store.discoverRoof({ roofId: 'r1' })
  addFlightPoint(0, 0, 'london')
  addFlightPoint(30, 0, 'london')
  store.reset()
  expect(store).toMatchObject({ currentScore: 0, discoveredRoofsCount: 0, totalRoofs: 7, currentCity: 'london' })
  expect(store.completedCities.london?.playTime).toBe(300)
  expect(getTravelDistance()).toBe(0)
})

it('works coverage out once between two hits, however often it is asked for', () => {
  const compute = vi.spyOn(GridCoverage, 'aggregateCoverage')
  const { baseTileX, baseTileY } = store.worldConfig
  store.updateGridHitData({ gridKey: '3,4', totalPigeons: 20, pigeonsHit: 5 })
  const first = store.getHitPercentageForMapTile(baseTileX, baseTileY)
  for (let i = 0; i < 10_000; i++) expect(store.getHitPercentageForMapTile(baseTileX, baseTileY)).toBe(first)
  expect(compute).toHaveBeenCalledTimes(1)
  expect(first).toMatchObject({ totalHits: 5, visitedSections: 1, hasData: true, isComplete: false })

  store.initializeGridHitData({ gridKey: '3,4', totalPigeons: 30 }) // known already: nothing changes
  expect(store.getHitPercentageForMapTile(baseTileX, baseTileY)).toBe(first)
  store.updateGridHitData({ gridKey: '3,4', totalPigeons: 20, pigeonsHit: 6 })
  expect(store.getHitPercentageForMapTile(baseTileX, baseTileY).totalHits).toBe(6)
  expect(store.currentGridCoverageData.totalHits).toBe(6)
})
