/*
 * Checks the tiles around the bird, the land they cover and the colours for found pigeons.
 */
import { expect, test } from 'vitest'
import { buildWorldConfig } from '@/state/worldConfig'
import { coverageHeat } from './coverageHeat'
import { landUnder, tilesAround } from './minimapFrame'

const world = { ...buildWorldConfig(), zoom: 14, baseTileX: 100, baseTileY: 200, tilesX: 6, tilesY: 4 }

// At x = 5 of 6 the eastern column is missing, so 6 tiles remain: left is (5 - 1) * 110 = 440 and
// width 2 * 110 = 220.
test.each([
  ['in the middle', { x: 2, z: 1 }, 9, { left: 110, top: 0, width: 330, height: 330 }],
  ['at an edge', { x: 5, z: 1 }, 6, { left: 440, top: 0, width: 220, height: 330 }],
  ['in a corner', { x: 0, z: 3 }, 4, { left: 0, top: 220, width: 220, height: 220 }],
])('shows the tiles around a bird %s, and where the world ends', (_, cell, count, land) => {
  const tiles = tilesAround(world, cell)
  expect(tiles).toHaveLength(count)
  expect(tiles[0]).toMatchObject({ key: `14_${100 + cell.x}_${200 + cell.z}`, loadOrder: 0 })
  expect(landUnder(tiles)).toEqual(land)
})

test('a tile gets redder by fifths, and has no colour before its first pigeon', () => {
  // A share of 1 gives floor(5) = 5, which is cut to 4, so it looks like 0.8.
  const opacities = [0, 0.001, 0.2, 0.4, 0.6, 0.8, 1].map((hitPercentage) => coverageHeat({ hitPercentage })?.opacity)
  expect(opacities).toEqual([undefined, 0.3, 0.45, 0.6, 0.75, 0.9, 0.9])
})
