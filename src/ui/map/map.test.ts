import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { restoreFlightHistory } from '@/state/flightHistory'
import { drawFlightTrail } from './drawMap'
import { fitMapToView, keepInSight, type MapView, mapPixelAt, zoomAbout } from './mapFrame'
import { allTiles, tilesInView } from './tilesInView'
import { useSaving } from './useSaving'

/**
 * Six tiles of 64 map pixels make the city 384 wide and high, which the numbers below rely on.
 */
const world = { zoom: 14, baseTileX: 100, baseTileY: 200, tilesX: 6, tilesY: 6, tileSize: 1500 }
/**
 * Returns a new object on each call, because the functions under test write to the view.
 */
const viewOf = (view: Partial<MapView> = {}): MapView => ({
  zoomLevel: 1,
  panX: 0,
  panY: 0,
  viewW: 1000,
  viewH: 800,
  ...view,
})

afterEach(() => void vi.useRealTimers())

test('the map opens with the whole city in its middle', () => {
  const view = viewOf()
  fitMapToView(view, world)
  // The height is the tighter side: 0.7 * 800 / 384 = 1.458.
  expect(view.zoomLevel).toBeCloseTo(1.458, 3)
  const middle = mapPixelAt(view, { x: 500, y: 400 })
  expect([middle.x, middle.y]).toEqual([expect.closeTo(192), expect.closeTo(192)])
})

test('zooming keeps the place under the cursor where it is, and stops at both limits', () => {
  const view = viewOf({ panX: 120, panY: -30 })
  const hand = { x: 300, y: 200 }
  const place = mapPixelAt(view, hand)
  // The view carries over from step to step, so the place must also survive zooming back from a
  // limit.
  for (const [zoom, reached] of [
    [2, 2],
    [9, 8],
    [0.1, 0.5],
  ]) {
    zoomAbout(view, zoom, hand)
    expect(view.zoomLevel).toBe(reached)
    expect(mapPixelAt(view, hand).x).toBeCloseTo(place.x)
    expect(mapPixelAt(view, hand).y).toBeCloseTo(place.y)
  }
})

test('a part of the city stays in view, however far the map is dragged', () => {
  const view = viewOf({ panX: -5000, panY: 5000 })
  keepInSight(view, world)
  // At zoom 1, panX may go down to 64 - 384 = -320, and panY up to 800 - 64 = 736.
  expect(view).toMatchObject({ panX: 64 - 384, panY: 800 - 64 })
})

test('pictures cover the tiles in view and one more on each side, or only the middle if there are too many', () => {
  const tiles = allTiles(world)
  const view = viewOf({ zoomLevel: 4, viewW: 256, viewH: 256 })
  const keys = (most: number) => tilesInView(view, tiles, most).map(({ tileX, tileY }) => [tileX - 100, tileY - 200])
  expect(keys(48)).toHaveLength(9) // at the city's corner: the tile in view, one that touches the window, and one more
  // Tile centres lie 0, 256, 256 and 362 pixels from the middle, the next ones 512. The result
  // keeps the column order, not the order of distance.
  expect(keys(4)).toEqual([
    [0, 0],
    [0, 1],
    [1, 0],
    [1, 1],
  ])
})

test('the trail breaks where the bird flew back over known ground', () => {
  const lines: string[] = []
  const note = (word: string) => (x: number, z: number) => void lines.push(`${word}${x},${z}`)
  const ignore = () => {}
  const context = { save: ignore, restore: ignore, scale: ignore, beginPath: ignore, stroke: ignore }
  const canvas = { ...context, moveTo: note('M'), lineTo: note('L') } as unknown as CanvasRenderingContext2D
  const everything = { minX: 0, maxX: 384, minY: 0, maxY: 384 }
  // The gaps are 60, 63 and 60 wide, and only the one of 63 starts a new line.
  restoreFlightHistory('paris', { cell: 25, pts: [100, 100, 160, 100, 223, 100, 283, 100] })
  drawFlightTrail(canvas, everything, 8, world.tileSize)
  // `splice(0)` also empties the record, so the last check sees only the second drawing.
  expect(lines.splice(0)).toEqual(['M100,100', 'L160,100', 'L160,100', 'M223,100', 'L283,100'])
  restoreFlightHistory('paris', { cell: 25, pts: [100, 100] })
  drawFlightTrail(canvas, everything, 8, world.tileSize)
  expect(lines).toEqual([])
})

test('the button says that a game is saved only if it is', async () => {
  vi.useFakeTimers()
  const answers = [true, false]
  const save = vi.fn(async () => answers.shift() ?? false)
  // `useSaving` registers a cleanup with `onScopeDispose`, which needs an active scope.
  const saving = effectScope().run(() => useSaving(save))
  const statusAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms)
    return saving?.saveStatus.value
  }
  void saving?.saveGame()
  // Ignored, because the first save is still running.
  void saving?.saveGame()
  expect([await statusAfter(299), await statusAfter(1), await statusAfter(2000)]).toEqual(['saving', 'saved', null])
  expect(save).toHaveBeenCalledTimes(1)
  void saving?.saveGame()
  expect([await statusAfter(299), await statusAfter(1)]).toEqual(['saving', null])
})
