import { cityManager } from '@/core/CityManager'
import { isBareTile } from '@/core/cities/bareTiles'
import type { CityConfig } from '@/core/cities/types'
import type { Vec3 } from '@/core/cities/values'
import { GameConstants } from '@/core/GameConstants'
import type { WorldFrame } from '@/core/tileMaths'

/** Measures of the current city. A new record replaces this one when the city changes. */
export interface WorldConfig extends WorldFrame {
  tilesX: number
  tilesY: number
  heightmapNamespace: string
  /** Bounds of the city in degrees. */
  geographicBounds: CityConfig['geographic']['bounds']
  /** Bounds of the city in world units. */
  world: CityConfig['world']['bounds']
  /** Grid sections of pigeons: size in world units, and radii around the player in which they are created and kept. */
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

/**
 * Random place away from the edge of the world, from which houses can be seen. `margin` is the share of the world's
 * width that is left out on each side.
 */
export function randomSpawnPosition(city: Pick<CityConfig, 'id' | 'world'>, margin = 0.1): Vec3 {
  const { bounds, tileSize } = city.world
  const { min_x, max_x, min_z, max_z } = bounds
  const between = (min: number, max: number) => min + (max - min) * (margin + Math.random() * (1 - 2 * margin))
  const [x, z] = [between(min_x, max_x), between(min_z, max_z)]
  const isBare = isBareTile(city.id, Math.floor(x / tileSize), Math.floor(z / tileSize))
  return isBare ? randomSpawnPosition(city, margin) : { x, y: 100, z }
}
