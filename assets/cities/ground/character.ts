import type { HouseStyle } from '@/procgen/buildings/closedRows'
import { Facade, Roof } from '@/procgen/records'
import type { MapCityId } from '../landmarks'
import type { CutRule } from './cutLand'

/** What tells one city's streets and houses from another's. Lengths are metres. */
export interface Character {
  /** Between main roads: how far apart through roads are. */
  quarters: Omit<CutRule, 'setback'>
  /** Between those: how far apart streets are. */
  blocks: Omit<CutRule, 'setback'>
  /** From the water to the houses. */
  quay: number
  /** By the typical height of the neighbourhood: the first that is tall enough. */
  houses: (Omit<HouseStyle, 'height'> & { upTo: number })[]
}

const { brick, glass, concrete, stone, plaster } = Facade

const london: Character = {
  quarters: { long: 520, wide: 430, skew: 11 },
  blocks: { long: 135, wide: 82, skew: 9 },
  quay: 14,
  houses: [
    // terraces of two and three storeys, back gardens between them
    {
      upTo: 14,
      front: [24, 46],
      depth: 9.5,
      vary: 0.22,
      gabled: 0.85,
      facades: [brick, brick, brick, plaster],
      roofs: [Roof.tiles],
    },
    {
      upTo: 24,
      front: [20, 38],
      depth: 12,
      vary: 0.22,
      gabled: 0.35,
      facades: [brick, stone, plaster, brick],
      roofs: [Roof.tiles, Roof.tar, Roof.metal],
    },
    {
      upTo: Infinity,
      front: [26, 46],
      depth: 18,
      vary: 0.28,
      gabled: 0,
      facades: [stone, glass, concrete, brick, stone],
      roofs: [Roof.tar, Roof.metal, Roof.concrete],
    },
  ],
}

export const characters: Record<MapCityId, Character> = {
  'london-abridged': london,
  london,
  paris: london,
  nyc: london,
  amsterdam: london,
  tokyo: london,
}
