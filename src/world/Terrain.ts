import { Mesh, PlaneGeometry } from 'three'
import { cityManager } from '@/core/CityManager'
import type { CityState } from './CityState'
import { TERRAIN_HEIGHT } from './levels'
import type { TilePlace, TileSection } from './tileSection'

const BACKSTOP_HEIGHT = -152.5 // in the city's container

/** The ground of one tile, in cities whose ground differs from tile to tile: by hills, or by the fog that lies on it. */
export function createTerrain(
  { config, shaderManager, currentCity, _swoopOffset }: Ground,
  { gx, gz }: TilePlace,
): Mesh {
  const { tileSize } = config
  const terrain = new Mesh(
    new PlaneGeometry(tileSize, tileSize).rotateX(-Math.PI / 2),
    shaderManager?.createTerrainShader(currentCity),
  )
  terrain.name = `TERRAIN_${gx}_${gz}`
  terrain.position.set((gx + 0.5) * tileSize, TERRAIN_HEIGHT + _swoopOffset, (gz + 0.5) * tileSize)
  return terrain
}

/** A sheet of water for tiles that lie in the sea but whose files don't draw it. The city's record names them. */
export function createWaterBackstop({ config, shaderManager, currentCity }: Ground, section: TileSection): void {
  const tile = section.tileKey.slice(section.tileKey.indexOf('_') + 1)
  if (!shaderManager || !cityManager.getCurrentConfig().waterBackstopTiles?.includes(tile)) return
  const side = 1.02 * config.tileSize
  const water = new Mesh(
    new PlaneGeometry(side, side).rotateX(-Math.PI / 2),
    shaderManager.getShaderForMaterial('water_protected', 'water_backstop', currentCity, null, null, true),
  )
  Object.assign(water.userData, { isWater: true, isWaterBackstop: true })
  water.position.y = BACKSTOP_HEIGHT
  section.container.add(water)
}

type Ground = Pick<CityState, 'config' | 'shaderManager' | 'currentCity' | '_swoopOffset'>
