/*
 * Describes Amsterdam's streets and houses as plain data, which `SketchGround` reads when it cuts
 * land into blocks and picks house styles.
 */
import { Facade, Roof } from '@/procgen/records'
import type { Character } from './Character'

const { any, brick, glass, concrete, stone } = Facade

/**
 * The order of `houses` matters, as the first match wins. At a typical height of 15, Jordaan gets
 * the canal houses and a quarter not named in `only` the second style; at 22, Jordaan gets the
 * second too.
 */
export const amsterdam: Character = {
  quarters: { long: 460, wide: 340, skew: 4 },
  blocks: { long: 170, wide: 74, skew: 3 },
  quay: 13,
  quayStreets: true,
  pavement: 3,
  avenueTrees: 7,
  houses: [
    // Canal houses: narrow and deep, with the gable to the canal.
    {
      only: /Grachtengordel|Binnenstad|Jordaan/,
      upTo: 19,
      front: [8, 12],
      depth: 14,
      gardens: true,
      vary: 0.16,
      gabled: 0.95,
      facades: [brick, brick, brick, brick, stone],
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
