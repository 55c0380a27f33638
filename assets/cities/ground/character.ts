import type { HouseStyle } from '@/procgen/ground/CityGround'
import { Facade, Roof } from '@/procgen/records'
import type { MapCityId } from '../landmarks'
import type { CutRule } from './cutLand'

type Pattern = Omit<CutRule, 'setback'>

/** What tells one city's streets and houses from another's. Lengths are metres. */
export interface Character {
  /** Between main roads: how far apart through roads are. */
  quarters: Pattern
  /** Between those: how far apart streets are. */
  blocks: Pattern
  /** Quarters that were drawn with a ruler: corners as longitude and latitude. */
  grids?: { area: [lon: number, lat: number][]; blocks: Pattern }[]
  /** From the water to the houses. */
  quay: number
  /** Streets run along the water. */
  quayStreets?: true
  /** From the kerb of a main road to the houses. */
  pavement: number
  /** Between the trees along main roads and quays, which stand on alternating sides. */
  avenueTrees?: number
  /** The first that fits, by the typical height of the neighbourhood and its name. */
  houses: (Omit<HouseStyle, 'height'> & { upTo: number; only?: RegExp })[]
}

const { any, brick, glass, concrete, stone, plaster, wood } = Facade

const london: Character = {
  quarters: { long: 520, wide: 430, skew: 11 },
  blocks: { long: 135, wide: 82, skew: 9 },
  quay: 14,
  pavement: 3.5,
  houses: [
    // Terraces of two and three storeys with gardens behind them.
    {
      upTo: 14,
      front: [38, 76],
      depth: 9.5,
      gardens: true,
      vary: 0.22,
      gabled: 0.85,
      facades: [brick, brick, brick, plaster],
      roofs: [Roof.tiles, Roof.any],
    },
    {
      upTo: 24,
      front: [20, 38],
      depth: 12,
      vary: 0.22,
      gabled: 0.35,
      facades: [brick, stone, plaster, brick],
      roofs: [Roof.tiles, Roof.tar, Roof.any],
    },
    {
      upTo: Infinity,
      front: [26, 46],
      depth: 18,
      vary: 0.28,
      gabled: 0,
      facades: [stone, glass, concrete, brick, stone],
      roofs: [Roof.tar, Roof.concrete, Roof.any],
    },
  ],
}

const paris: Character = {
  quarters: { long: 430, wide: 330, skew: 7 },
  blocks: { long: 128, wide: 84, skew: 6 },
  quay: 22,
  pavement: 6,
  avenueTrees: 8,
  houses: [
    // Pavilions and small flats of the suburbs.
    {
      upTo: 16,
      front: [26, 52],
      depth: 10,
      vary: 0.3,
      gabled: 0.7,
      facades: [plaster, stone, any],
      roofs: [Roof.tiles],
    },
    // One height, one stone, one grey roof: the boulevards.
    {
      upTo: 30,
      front: [20, 33],
      depth: 13,
      vary: 0.05,
      gabled: 0.9,
      facades: [stone, stone, stone, plaster],
      roofs: [Roof.metal],
    },
    {
      upTo: Infinity,
      front: [30, 60],
      depth: 17,
      vary: 0.3,
      gabled: 0,
      facades: [glass, concrete, stone],
      roofs: [Roof.tar, Roof.concrete],
    },
  ],
}

const nyc: Character = {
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

const amsterdam: Character = {
  quarters: { long: 460, wide: 340, skew: 4 },
  blocks: { long: 170, wide: 74, skew: 3 },
  quay: 13,
  quayStreets: true,
  pavement: 3,
  avenueTrees: 7,
  houses: [
    // Narrow, deep, and with the gable to the canal.
    {
      only: /Grachtengordel|Binnenstad|Jordaan/,
      upTo: 19,
      front: [8, 12],
      depth: 14,
      gardens: true,
      vary: 0.16,
      gabled: 0.95,
      facades: [brick, brick, brick, brick, plaster],
      roofs: [Roof.tiles],
    },
    {
      upTo: 24,
      front: [34, 66],
      depth: 11,
      gardens: true,
      vary: 0.12,
      gabled: 0.5,
      facades: [brick, brick, any],
      roofs: [Roof.tiles, Roof.tar],
    },
    {
      upTo: Infinity,
      front: [28, 50],
      depth: 17,
      vary: 0.35,
      gabled: 0,
      facades: [glass, brick, concrete],
      roofs: [Roof.tar, Roof.concrete],
    },
  ],
}

const tokyo: Character = {
  quarters: { long: 560, wide: 440, skew: 8 },
  blocks: { long: 112, wide: 58, skew: 7 },
  quay: 12,
  pavement: 3,
  houses: [
    // Small houses, each as high as its owner liked.
    {
      upTo: 18,
      front: [17, 32],
      depth: 17,
      vary: 0.45,
      gabled: 0.4,
      facades: [plaster, wood, concrete, any],
      roofs: [Roof.tiles, Roof.any, Roof.concrete],
    },
    {
      upTo: Infinity,
      front: [13, 24],
      depth: 21,
      vary: 0.5,
      gabled: 0,
      facades: [concrete, glass, plaster, any],
      roofs: [Roof.concrete, Roof.tar],
    },
  ],
}

export const characters: Record<MapCityId, Character> = {
  'london-abridged': london,
  london,
  paris,
  nyc,
  amsterdam,
  tokyo,
}
