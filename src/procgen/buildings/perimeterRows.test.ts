/*
 * Builds the same square block with its corners in both orders, and checks that houses line all
 * four sides and none stands elsewhere.
 */
import { expect, test } from 'vitest'
import { polygonCentroid } from '../geometry2d'
import { SeedGround } from '../ground/SeedGround'
import type { BuildingRecord } from '../records'
import { rngFor } from '../seededRandom'
import { emitPerimeterRows } from './perimeterRows'

test('houses stand on every side of a block, whichever way its corners turn', () => {
  const ground = new SeedGround(1, 2, 2) // no water, no trunk roads
  const plot = [
    { x: 10, z: 10 },
    { x: 110, z: 10 },
    { x: 110, z: 110 },
    { x: 10, z: 110 },
  ]
  const cell = { density: 0.5, heightMul: 1, layout: 'grid' } as const
  for (const corners of [plot, plot.toReversed()]) {
    const out: BuildingRecord[] = []
    // A reserved interior keeps infill houses out of the middle. A new generator for each order
    // repeats the same draws.
    emitPerimeterRows(corners, 'residential', cell, { kind: 'reserved' }, { ground, random: rngFor(5), out })
    const middles = out.filter((house) => !house.roofFeature).map(({ poly }) => polygonCentroid(poly))
    // Residential lots are at most 14 m deep, so their middles lie within 7 m of the street,
    // inside these 10 m bands.
    const sides = [
      middles.filter(({ z }) => z < 20),
      middles.filter(({ x }) => x > 100),
      middles.filter(({ z }) => z > 100),
      middles.filter(({ x }) => x < 20),
    ]
    expect(Math.min(...sides.map((row) => row.length))).toBeGreaterThan(4)
    expect(sides.flat()).toHaveLength(middles.length)
  }
})
