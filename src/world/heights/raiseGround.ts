import { PlaneGeometry } from 'three'
import { cityManager } from '@/core/CityManager'
import type { CityState } from '../CityState'
import type { TileSection } from '../tileSection'
import { materialsOf } from '../tiles/freeTile'
import type { TileJob } from '../tiles/TileJob'
import { type HeightmapFile, heightmapManager, type TileHeights } from './HeightmapManager'

/** Whether the current city has heightmaps. None has any so far. */
export const hasHills = (): boolean => cityManager.getCurrentConfig().terrain.useRuntimeDisplacement

/**
 * Loads the heightmap of a tile and adapts the ground of its section. Returns null if the ground stays flat or the tile
 * was removed meanwhile.
 */
export async function raiseGround(
  { section, isWanted }: TileJob,
  { config, currentCity, shaderManager }: Pick<CityState, 'config' | 'currentCity' | 'shaderManager'>,
): Promise<TileHeights | null> {
  const { zoom, baseTileX, baseTileY } = config
  const { gx, gz, tileKey, terrain, container } = section
  const folder = cityManager.getAssetPath('tiles')
  const heights = await heightmapManager.loadHeightmap(folder, zoom, baseTileX + gx, baseTileY + gz, currentCity)
  if (!heights || !terrain) return null
  if (!isWanted()) {
    heightmapManager.unloadHeightmap(tileKey, currentCity, heights.texture)
    return null
  }
  heights.tileOffset = { x: container.position.x, z: container.position.z }
  section.heights = heights
  terrain.geometry.dispose()
  terrain.geometry = createGround(heights.data)
  if (shaderManager) {
    for (const flat of materialsOf(terrain)) flat.dispose()
    terrain.material = shaderManager.createTerrainShader(currentCity, heights)
  }
  return heights
}

/** A plane with one vertex for each sample. Its material moves the vertices to their heights. */
function createGround({ grid_size, bounds }: HeightmapFile): PlaneGeometry {
  const pieces = Math.max(1, grid_size - 1)
  const [width, depth] = [bounds.max_x - bounds.min_x, bounds.max_z - bounds.min_z]
  return new PlaneGeometry(width, depth, pieces, pieces).rotateX(-Math.PI / 2)
}

export function forgetHills({ tileKey, heights }: TileSection, { currentCity }: Pick<CityState, 'currentCity'>): void {
  if (heights) heightmapManager.unloadHeightmap(tileKey, currentCity)
}
