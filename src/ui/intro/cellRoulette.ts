import type { Random } from '@/core/prng'

/** A cell of the intro map, which stands for one tile of the city. */
export interface MapTile {
  readonly col: number
  readonly row: number
}

export interface MapGrid {
  readonly cols: number
  readonly rows: number
}

/** Anything that appears at a certain time, in seconds since the map appeared. */
export interface Timed {
  time: number
}

const MOST_REDRAWS = 30

/**
 * Chooses the cells that light up one after the other, ever slower. The last one is where the game begins: a random
 * cell, never at the city's edge unless the city is tiny, and none of the bare ones if possible.
 */
export function buildCellPicks(grid: MapGrid, random: Random, isBare: (cell: MapTile) => boolean): (MapTile & Timed)[] {
  const inset: MapTile = { col: grid.cols >= 3 ? 1 : 0, row: grid.rows >= 3 ? 1 : 0 }
  const picks = slowingTimes(1.6, 4.2, 0.1, 1.18).map((time) => ({
    time,
    ...drawCell(grid, { col: 0, row: 0 }, random),
  }))
  let chosen = drawCell(grid, inset, random)
  for (let i = 0; i < MOST_REDRAWS && isBare(chosen); i++) chosen = drawCell(grid, inset, random)
  Object.assign(picks[picks.length - 1], chosen)
  return picks
}

const drawCell = ({ cols, rows }: MapGrid, inset: MapTile, random: Random): MapTile => ({
  col: inset.col + Math.floor(random() * (cols - 2 * inset.col)),
  row: inset.row + Math.floor(random() * (rows - 2 * inset.row)),
})

/**
 * Times between `from` and `until`. The first interval is `step` long, each further one is longer by the factor
 * `growth`.
 */
export function slowingTimes(from: number, until: number, step: number, growth: number): number[] {
  const times: number[] = []
  for (let time = from, next = step; time < until; time += next, next *= growth) times.push(time)
  return times
}

/** Finds what is shown at a time: the last of the picks that has appeared by then. */
export function pickAt<T extends Timed>(picks: readonly T[], time: number): T | undefined {
  let i = picks.length - 1
  while (i >= 0 && picks[i].time > time) i--
  return picks[i]
}
