/*
 * Checks the sketched landmarks against the game's city configuration, and the generated tables
 * against the files on disk, so that a change to one side alone fails.
 */
import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { cityConfigs } from '@/core/cities'
import { tileAt } from '@/core/tileMaths'
import { sketchLandmarks } from './landmarks'
import { placeTables, tableText } from './writeLandmarks'

it.each([
  ['london-abridged', { node: 8, way: 29, relation: 13 }],
  ['london', { node: 63, way: 171, relation: 35 }],
  ['nyc', { node: 23, way: 114, relation: 14, custom: 1 }],
  ['paris', { node: 26, way: 84, relation: 23 }],
  ['tokyo', { node: 30, way: 79, relation: 13 }],
  ['amsterdam', { node: 9, way: 35, relation: 4 }],
] as const)('%s has its landmarks, all on its tiles', (city, counts) => {
  const { landmarks, osm, customModels = {}, validation } = cityConfigs[city]
  // The part of a key before the slash is its kind, so `way/1` counts as `way`. The comparison
  // below is exact: a kind that has no expected count fails too.
  const kinds = Object.keys(landmarks).map((key) => key.slice(0, key.indexOf('/')))
  expect(Object.fromEntries(kinds.map((kind) => [kind, kinds.filter((other) => other === kind).length]))).toEqual(
    counts,
  )
  expect(validation.totalLandmarks).toBe(kinds.length)
  expect(Object.keys(landmarks)).toEqual(expect.arrayContaining(Object.keys(customModels)))

  const { minX, maxX, minY, maxY } = osm.tileBounds
  // Collects the landmarks themselves, so that a failure shows their names. Tiles on the bounds
  // count as inside.
  const outside = sketchLandmarks(city).filter((landmark) => {
    const { x, y } = tileAt(osm.zoomLevel, landmark)
    return x < minX || x > maxX || y < minY || y > maxY
  })
  expect(outside.map(({ local }) => local)).toEqual([])
})

it('the tables that the game brings along are up to date', () => {
  // Compares whole texts, so one changed character makes a table stale. A file that doesn't exist
  // makes the test throw.
  const stale = Object.entries(placeTables()).filter(([path, table]) => {
    const file = new URL(`../../src/${path}`, import.meta.url)
    return readFileSync(file, 'utf8') !== tableText(table)
  })
  // To update the tables, run: node scripts/run.mjs assets/cities/writeLandmarks.ts
  expect(stale.map(([path]) => path)).toEqual([])
})
