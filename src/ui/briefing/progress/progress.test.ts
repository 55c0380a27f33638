/*
 * Checks the colours and number of the tiles on the progress map, and the times, text sizes and
 * paths of the seals.
 */
import { expect, it } from 'vitest'
import { sectionPigeonCount } from '@/core/GridCoverage'
import { hasDatesSeal, sealScallopPath, sealStarPath, sealTime, sealTimeSize } from './seal'
import { computeTileProgressColors, tileGridOf } from './tileProgress'

it('colours the tiles on which pigeons were found, palely where most of a tile is still unseen', () => {
  const gridHitData: Record<string, [number, number]> = { '0,2': [20, 20] } // one section of the lower left tile
  // Tiles are listed row by row, and each spans two by two sections here. These four sections fill
  // the upper right tile, the second in the list, while the lower left one has one section of
  // four.
  for (const x of [2, 3])
    for (const z of [0, 1])
      gridHitData[`${x},${z}`] = Array(2).fill(sectionPigeonCount(`${x},${z}`)) as [number, number]
  expect(computeTileProgressColors({ gridHitData }, 200, 2, 2)).toEqual([
    null,
    'rgba(140, 20, 20, 1)',
    expect.stringMatching(/^rgba\(255, /),
    null,
  ])
})

it.each([
  ['a game without a single pigeon', 'paris', { gridHitData: {} }, 84],
  ['a game of an older version, which has none', 'paris', {}, undefined],
  ['a generated city', 'procedural', { gridHitData: {}, proceduralCity: { seed: 7, tilesX: 3, tilesY: 11 } }, 33],
  ['a generated city of unknown size, which has none', 'procedural', { gridHitData: {} }, undefined],
] as const)('counts the tiles on the small map of %s', (_, city, payload, tiles) => {
  expect(tileGridOf(city, payload)?.colors.length).toBe(tiles)
})

it('keeps a best time for each clue mode', () => {
  // 3725 seconds are 62:05, as minutes aren't carried into hours. The 61 seconds belong to dates,
  // so the city's seal has no time for 'half'.
  const record = { playTime: 3725, noCluesPlayTime: 6000, datesHalfCluesPlayTime: 61 }
  expect((['full', 'half', 'off'] as const).map((mode) => sealTime('city', mode, record))).toEqual([
    '62:05',
    null,
    '100:00',
  ])
  expect([sealTime('dates', 'half', record), hasDatesSeal(record), hasDatesSeal({ playTime: 9 })]).toEqual([
    '1:01',
    true,
    false,
  ])
  // Five characters or fewer get size 24, six get 20 and longer ones 17.
  expect(['62:05', '100:00', '1000:00'].map(sealTimeSize)).toEqual([24, 20, 17])
})

it('draws a seal with 20 lobes, and a closed star', () => {
  expect(sealScallopPath.match(/Q/g)).toHaveLength(20)
  // The star begins at its top point, 7.5 units above its centre at (60, 38).
  expect(sealStarPath).toMatch(/^M 60\.00 30\.50 L .* Z$/)
})
