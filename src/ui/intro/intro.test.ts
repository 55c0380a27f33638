/*
 * Checks how the intro picks its starting cell and zooms in on it. The random choice is run over
 * many fixed seeds, bare cells are looked up in a generated plan and in Paris, and the zoom is
 * followed by projecting the chosen cell frame by frame.
 */
import { expect, it } from 'vitest'
import { cityConfigs } from '@/core/cities'
import { mulberry32 } from '@/core/prng'
import { ProceduralCityPlan } from '@/procgen/ProceduralCityPlan'
import { setProceduralPlan } from '@/procgen/registry'
import { isBareCell } from './bareCells'
import { buildCellPicks } from './cellRoulette'
import { frameSlab } from './framing'
import { cellMiddleU, cellMiddleV, projectX, projectY } from './slab'

it('chooses a cell away from the edge, where the city is large enough, and none of the bare ones', () => {
  const cases = [
    { cols: 1, rows: 1, from: [0, 0], to: [0, 0] },
    { cols: 2, rows: 5, from: [0, 1], to: [1, 3] },
    { cols: 12, rows: 7, from: [1, 1], to: [10, 5] },
  ]
  for (const { cols, rows, from, to } of cases) {
    const found = new Set<string>()
    for (let seed = 0; seed < 500; seed++) {
      const picks = buildCellPicks({ cols, rows }, mulberry32(seed), ({ col, row }) => col === 5 && row === 3)
      // The intervals grow from 0.1 by a factor of 1.18, so eleven times fit between 1.6 and 4.2,
      // the last at about 3.95.
      expect(picks).toHaveLength(11)
      const { col, row } = picks[10]
      found.add(`${col},${row}`)
    }
    const inside = (to[0] - from[0] + 1) * (to[1] - from[1] + 1)
    // The widest grid has 10 * 5 = 50 inner cells, less the bare one at 5,3, which the smaller
    // grids don't contain.
    expect(found.size).toBe(cols === 12 ? inside - 1 : inside)
    for (const cell of found) {
      const [col, row] = cell.split(',').map(Number)
      expect(col >= from[0] && col <= to[0] && row >= from[1] && row <= to[1], cell).toBe(true)
    }
  }
  // After 30 redraws the last cell drawn is kept, bare or not.
  expect(buildCellPicks({ cols: 4, rows: 4 }, mulberry32(1), () => true)).toHaveLength(11) // all bare: still a cell
})

it('begins no game where only water or a park lies ahead', () => {
  // For a generated city, isBareCell reads the plan from the registry, so it must be set first.
  setProceduralPlan(new ProceduralCityPlan(121)) // the sea in the north-west, great parks in the east
  const bareCells = (row: number) =>
    [1, 2, 3, 4, 5, 6, 7].filter((col) => isBareCell(cityConfigs.procedural, { col, row }))
  // One list of bare columns for each row from 1 to 5.
  expect([1, 2, 3, 4, 5].map(bareCells)).toEqual([[1, 2, 3, 4, 5, 6, 7], [1, 2, 7], [6], [5], []])
  expect([4, 5].map((row) => isBareCell(cityConfigs.paris, { col: 10, row }))).toEqual([false, true])
})

it('moves the chosen cell to where the middle of the map was, without a jump', () => {
  const grid = { cols: 12, rows: 7 }
  const cell = { col: 10, row: 1 }
  const view = { scale: 0, x: 0, y: 0 }
  const place = (zoom: number) => {
    frameSlab(view, { width: 1280, height: 720 }, 3.65 + 1.65 * zoom, zoom, grid, cell)
    const [u, v] = [cellMiddleU(grid, cell), cellMiddleV(grid, cell)]
    return { x: projectX(view, u, v), y: projectY(view, u, v) }
  }
  for (let before = place(0), frame = 1; frame <= 99; frame++) {
    const now = place(frame / 99)
    expect(Math.hypot(now.x - before.x, now.y - before.y)).toBeLessThan(15)
    before = now
  }
  // A precision of -1 allows 5 px, enough for the slab's slow drift of about 1 px.
  expect(place(1).x).toBeCloseTo(640, -1)
  expect(place(1).y).toBeCloseTo(324, -1)
})
