import type { HouseStyle } from '@/procgen/ground/CityGround'
import type { CutRule } from '../cutLand'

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
  /** Chimneys and what else stands on the roofs of a tile, if there are many. */
  roofFeatureBudget?: number
  /** The first that fits, by the typical height of the neighbourhood and its name. */
  houses: (Omit<HouseStyle, 'height'> & { upTo: number; only?: RegExp })[]
}
