/*
 * Fills a store with an explored city and the longest path it may hold, then times the questions
 * asked of it and the writing of positions. The order matters: the first question for every tile
 * has to come before the repeated ones. The IndexedDB in memory is imported first, so that it
 * exists when the modules below are loaded.
 */
import 'fake-indexeddb/auto'
import { createPinia, setActivePinia } from 'pinia'
import { addFlightPoint, FLIGHT_CELL_SIZE, FLIGHT_MAX_POINTS, serializeFlightHistory } from '../src/state/flightHistory'
import { updatePlayerPosition } from '../src/state/pose'
import { useGameStore } from '../src/state/store'

interface Report {
  time(what: string, work: () => unknown, options?: { runs?: number; aim?: number }): Promise<void>
}

/** Measures what HUD, maps and flight ask of the store, in the largest city with every section seen. */
export default async function (report: Report): Promise<void> {
  // Outside an app, a store can only be made once a Pinia is active.
  setActivePinia(createPinia())
  const store = useGameStore()
  void store.switchCity('tokyo')
  // Makes 239 × 239 = 57,121 sections, with 0 to 19 of 20 pigeons hit.
  for (let x = 0; x < 239; x++) {
    for (let z = 0; z < 239; z++)
      store.updateGridHitData({ gridKey: `${x},${z}`, totalPigeons: 20, pigeonsHit: x % 20 })
  }
  const { baseTileX, baseTileY, tilesX, tilesY } = store.worldConfig
  const askForEveryTile = () => {
    for (let i = 0; i < tilesX * tilesY; i++) {
      store.getHitPercentageForMapTile(baseTileX + (i % tilesX), baseTileY + Math.floor(i / tilesX))
    }
  }
  // One run only, since a second would no longer be the first time.
  await report.time('coverage of all 144 tiles, first time', askForEveryTile, { runs: 1 })
  await report.time(
    'the same after a pigeon was found',
    () => {
      store.updateGridHitData({ gridKey: '7,7', totalPigeons: 20, pigeonsHit: 1 })
      askForEveryTile()
    },
    { aim: 1 },
  )
  await report.time(
    'coverage of the city after a pigeon was found',
    () => {
      store.updateGridHitData({ gridKey: '7,7', totalPigeons: 20, pigeonsHit: 1 })
      return store.worldCoverageData.ratio
    },
    { aim: 2 },
  )
  for (let i = 0; i < FLIGHT_MAX_POINTS; i++) {
    // Lays the points out in rows of 200, one cell apart, so no two share a cell: point 201 lies
    // in column 1 of row 1.
    addFlightPoint((i % 200) * FLIGHT_CELL_SIZE, Math.floor(i / 200) * FLIGHT_CELL_SIZE, 'tokyo')
  }
  // The clone adds the copy that IndexedDB makes of a value when it is stored.
  await report.time('the longest path, saved', () => structuredClone(serializeFlightHistory('tokyo')), { aim: 10 })
  const position = { x: 5, y: 100, z: 5 }
  await report.time('1,000 positions of the bird', () => {
    for (let i = 0; i < 1000; i++) {
      position.x += 0.001
      updatePlayerPosition(store, position)
    }
  })
}
