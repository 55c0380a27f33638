/*
 * Holds the distances and house styles from which `SketchGround` builds London, for the full and
 * the abridged map alike.
 */
import { Facade, Roof } from '@/procgen/records'
import type { Character } from './Character'

const { brick, glass, concrete, stone, plaster } = Facade

/**
 * A `skew` of 11 turns a cut by up to 11 degrees and can also shift it: 11 / 50 is capped at 0.2,
 * so by up to a tenth of the side being cut, either way. For posters, Infinity replaces
 * `roofFeatureBudget`.
 */
export const london: Character = {
  quarters: { long: 520, wide: 430, skew: 11 },
  blocks: { long: 135, wide: 82, skew: 9 },
  quay: 14,
  pavement: 3.5,
  roofFeatureBudget: 2000,
  houses: [
    // Terraces of two and three storeys with gardens behind them.
    {
      upTo: 14,
      front: [38, 76],
      depth: 9.5,
      gardens: true,
      vary: 0.22,
      gabled: 0.85,
      stacks: 0.3,
      facades: [brick, brick, brick, plaster],
      roofs: [Roof.tiles, Roof.any],
    },
    {
      upTo: 24,
      front: [20, 38],
      depth: 12,
      vary: 0.22,
      gabled: 0.5,
      stacks: 0.6,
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
