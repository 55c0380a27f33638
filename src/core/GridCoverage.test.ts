import { expect, it } from 'vitest'
import {
  aggregateCoverage,
  coverageHeatColor,
  formatCoveragePercent,
  gridRangeForBounds,
  gridRangeForTile,
  sectionPigeonCount,
} from './GridCoverage'

it('counts the same pigeons on every machine', () => {
  const keys = ['0,0', '1,0', '-1,-1', '182,119'] // the last one's hash is negative
  expect(keys.map(sectionPigeonCount)).toEqual([27, 22, 14, 30])
})

it('covers bounds and tiles with sections, the upper edge outside', () => {
  expect(gridRangeForBounds({ min_x: 0, max_x: 18276, min_z: 0, max_z: 200 })).toEqual({
    minGX: 0,
    maxGX: 182,
    minGZ: 0,
    maxGZ: 1,
  })
  const frame = { baseTileX: 10, baseTileY: 20, tileSize: 1523 }
  expect(gridRangeForTile(frame, 11, 20)).toEqual({ minGX: 15, maxGX: 30, minGZ: 0, maxGZ: 15 })
})

it('is complete when every section was visited and every pigeon found', () => {
  const range = { minGX: 0, maxGX: 1, minGZ: 0, maxGZ: 0 }
  const gridHitData = new Map([['0,0', { totalPigeons: 27, pigeonsHit: 27 }]])
  expect(aggregateCoverage({ ...range, gridHitData })).toEqual({
    totalHits: 27,
    totalPigeons: 49,
    ratio: 27 / 49,
    isComplete: false,
    visitedSections: 1,
    totalSections: 2,
    hasData: true,
  })
  gridHitData.set('1,0', { totalPigeons: 22, pigeonsHit: 22 })
  expect(aggregateCoverage({ ...range, gridHitData })).toMatchObject({ ratio: 1, isComplete: true })
  expect(aggregateCoverage({ ...range, gridHitData: new Map() })).toMatchObject({ hasData: false, isComplete: false })
})

it.each([
  [{ ratio: 0.9996, isComplete: false }, '99.9%'],
  [{ ratio: 0.9996, isComplete: false, decimals: 2 }, '99.96%'],
  [{ ratio: 1, isComplete: true }, '100.0%'],
  [{ ratio: 0.125, isComplete: false, decimals: 2 }, '12.50%'],
])('writes %o as %s', (coverage, text) => {
  expect(formatCoveragePercent(coverage)).toBe(text)
})

it('colours a tile by what was found there', () => {
  expect(coverageHeatColor(0)).toBeNull()
  expect(coverageHeatColor(0.01)).toBe('rgba(255, 200, 200, 0.4)')
  expect(coverageHeatColor(0.2)).toBe('rgba(255, 150, 150, 0.5)')
  expect(coverageHeatColor(1, 0.2)).toBe('rgba(140, 20, 20, 1)')
})
