import type { HouseStyle } from '@/procgen/ground/CityGround'
import type { CutRule } from '../cutLand'

type Pattern = Omit<CutRule, 'setback'>

/** The look of one city's streets and houses. Lengths are metres. */
export interface Character {
  /** Distances between the through roads that divide the land between main roads. */
  quarters: Pattern
  /** Distances between the local streets that divide the land between through roads. */
  blocks: Pattern
  /** Areas with a regular street grid: their corners, and the distances between their streets. */
  grids?: { area: [lon: number, lat: number][]; blocks: Pattern }[]
  /** Distance between the water and the houses. */
  quay: number
  /** Whether streets run along the water. */
  quayStreets?: true
  /** Width of the pavement between the kerb of a main road and the houses. */
  pavement: number
  /** Distance between trees along main roads and quays, on alternating sides. Without it there are none. */
  avenueTrees?: number
  /** How many chimneys and other structures the roofs of a tile may have, if not as many as in a generated city. */
  roofFeatureBudget?: number
  /**
   * Styles of houses. The first one is used whose `upTo` and `only` fit the neighbourhood's typical height and name.
   */
  houses: (Omit<HouseStyle, 'height'> & { upTo: number; only?: RegExp })[]
}
