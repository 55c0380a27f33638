/*
 * Holds New York's street distances and house styles, with a separate block rule for one area that
 * has a regular grid.
 */
import { Facade, Roof } from '@/procgen/records'
import type { Character } from './Character'

const { any, brick, glass, concrete, stone, wood } = Facade

/**
 * With `skew` 0, cuts fall at exact shares. In the grid, a rectangle lying along `axis` and 200 m
 * wide needs ceil(200 / 80) = 3 strips: one cut takes a third, the next halves the rest. Land uses
 * the grid if its centroid is in `area` and it isn't industrial.
 */
export const nyc: Character = {
  quarters: { long: 620, wide: 480, skew: 0 },
  blocks: { long: 215, wide: 82, skew: 0 },
  grids: [
    {
      area: [
        [-74.0105, 40.728],
        [-73.972, 40.7255],
        [-73.925, 40.782],
        [-73.925, 40.84],
        [-73.945, 40.852],
        [-74.012, 40.757],
      ],
      blocks: { long: 290, wide: 80, skew: 0, axis: 119 },
    },
  ],
  quay: 16,
  pavement: 4,
  houses: [
    {
      upTo: 14,
      front: [30, 58],
      depth: 13,
      gardens: true,
      vary: 0.3,
      gabled: 0.25,
      facades: [brick, brick, wood, any],
      roofs: [Roof.tar, Roof.any],
    },
    {
      upTo: 32,
      front: [16, 30],
      depth: 19,
      vary: 0.35,
      gabled: 0,
      facades: [brick, brick, stone, brick, any],
      roofs: [Roof.tar, Roof.concrete],
    },
    {
      upTo: Infinity,
      front: [24, 46],
      depth: 27,
      vary: 0.45,
      gabled: 0,
      facades: [brick, stone, glass, concrete],
      roofs: [Roof.tar, Roof.concrete, Roof.metal],
    },
  ],
}
