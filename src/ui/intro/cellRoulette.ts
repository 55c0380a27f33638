import type { Random } from '@/core/prng'

/** A tile of the city: one cell of the map. */
export interface MapTile {
  readonly col: number
  readonly row: number
}

export interface MapGrid {
  readonly cols: number
  readonly rows: number
}

/** Something shows from this time on, in seconds since the map came up. */
export interface Timed {
  time: number
}

const MOST_REDRAWS = 30

/** Every new game starts somewhere else: cells light up, ever slower, and the last one is it. Never at the city's edge. */
export function buildCellPicks(
  grid: MapGrid,
  random: Random,
  isWater: (cell: MapTile) => boolean,
): (MapTile & Timed)[] {
  const inset: MapTile = { col: grid.cols >= 3 ? 1 : 0, row: grid.rows >= 3 ? 1 : 0 }
  const picks = slowingTimes(1.6, 4.2, 0.1, 1.18).map((time) => ({
    time,
    ...drawCell(grid, { col: 0, row: 0 }, random),
  }))
  let chosen = drawCell(grid, inset, random)
  for (let i = 0; i < MOST_REDRAWS && isWater(chosen); i++) chosen = drawCell(grid, inset, random)
  Object.assign(picks[picks.length - 1], chosen)
  return picks
}

const drawCell = ({ cols, rows }: MapGrid, inset: MapTile, random: Random): MapTile => ({
  col: inset.col + Math.floor(random() * (cols - 2 * inset.col)),
  row: inset.row + Math.floor(random() * (rows - 2 * inset.row)),
})

/** Each step is longer than the one before it by the same factor. */
export function slowingTimes(from: number, until: number, step: number, growth: number): number[] {
  const times: number[] = []
  for (let time = from, next = step; time < until; time += next, next *= growth) times.push(time)
  return times
}

/** What shows at that time. */
export function pickAt<T extends Timed>(picks: readonly T[], time: number): T | undefined {
  let i = picks.length - 1
  while (i >= 0 && picks[i].time > time) i--
  return picks[i]
}
