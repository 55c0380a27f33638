import { Facade, Roof } from '@/procgen/records'
import type { Character } from './Character'

const { any, glass, concrete, stone, plaster } = Facade

export const paris: Character = {
  quarters: { long: 430, wide: 330, skew: 7 },
  blocks: { long: 128, wide: 84, skew: 6 },
  quay: 22,
  pavement: 6,
  avenueTrees: 8,
  houses: [
    // Detached houses and small blocks of flats in the suburbs.
    {
      upTo: 16,
      front: [26, 52],
      depth: 10,
      vary: 0.3,
      gabled: 0.7,
      facades: [plaster, stone, any],
      roofs: [Roof.tiles],
    },
    // The boulevards: equal heights, the same stone, and roofs of zinc or slate.
    {
      upTo: 30,
      front: [20, 33],
      depth: 13,
      vary: 0.05,
      gabled: 0.9,
      facades: [stone, stone, stone, plaster],
      roofs: [Roof.metal, Roof.metal, Roof.tar],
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
