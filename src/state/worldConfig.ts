import { cityManager } from '@/core/CityManager'
import type { CityConfig } from '@/core/cities/types'
import type { Vec3 } from '@/core/cities/values'
import { GameConstants } from '@/core/GameConstants'
import type { WorldFrame } from '@/core/tileMaths'

/** The current city as the running game measures it. A new record takes its place when the city changes. */
export interface WorldConfig extends WorldFrame {
  tilesX: number
  tilesY: number
  heightmapNamespace: string
  /** Degrees. */
  geographicBounds: CityConfig['geographic']['bounds']
  /** World units. */
  world: CityConfig['world']['bounds']
  /** The pigeons' sections: their size in world units, and how many around the player are made and kept. */
  grid: { pointWidth: number; pointHeight: number; initialLoadRadius: number; unloadThreshold: number }
}

export function buildWorldConfig(): WorldConfig {
  const { id, world, geographic, validation } = cityManager.getCurrentConfig()
  return {
    ...cityManager.getWorldFrame(),
    tilesX: validation.tilesX,
    tilesY: validation.tilesY,
    heightmapNamespace: id,
    geographicBounds: geographic.bounds,
    world: world.bounds,
    grid: {
      pointWidth: GameConstants.GRID.POINT_WIDTH,
      pointHeight: GameConstants.GRID.POINT_HEIGHT,
      initialLoadRadius: 2,
      unloadThreshold: 3,
    },
  }
}

/** Anywhere but near the edge of the world; `margin` is the part of its width that is left out on each side. */
export function randomSpawnPosition({ world }: Pick<CityConfig, 'world'>, margin = 0.1): Vec3 {
  const { min_x, max_x, min_z, max_z } = world.bounds
  const between = (min: number, max: number) => min + (max - min) * (margin + Math.random() * (1 - 2 * margin))
  return { x: between(min_x, max_x), y: 100, z: between(min_z, max_z) }
}
