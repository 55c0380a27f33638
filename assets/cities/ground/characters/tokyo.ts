/*
 * Holds the street distances and the two house styles from which `SketchGround` builds Tokyo.
 */
import { Facade, Roof } from '@/procgen/records'
import type { Character } from './Character'

const { any, glass, concrete, plaster, wood } = Facade

/**
 * `upTo` is inclusive: a typical height of 18 still gets the small houses, 19 the second style,
 * whose Infinity leaves no height unmatched.
 */
export const tokyo: Character = {
  quarters: { long: 560, wide: 440, skew: 8 },
  blocks: { long: 112, wide: 58, skew: 7 },
  quay: 12,
  pavement: 3,
  houses: [
    // Small houses of very different heights.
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
