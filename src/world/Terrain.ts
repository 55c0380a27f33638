import { Mesh, PlaneGeometry } from 'three'
import { cityManager } from '@/core/CityManager'
import type { CityState } from './CityState'
import { ORDER_BELOW_ROADS, TERRAIN_HEIGHT } from './levels'
import type { TilePlace, TileSection } from './tileSection'

const BACKSTOP_HEIGHT = -152.5 // in the city's container

/**
 * Creates the ground of one tile, for cities whose ground differs from tile to tile because of hills or ground fog.
 */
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
  terrain.renderOrder = ORDER_BELOW_ROADS
  terrain.position.set((gx + 0.5) * tileSize, TERRAIN_HEIGHT + _swoopOffset, (gz + 0.5) * tileSize)
  return terrain
}

/** Adds a plane of water to tiles in the sea whose files contain none. The city's config lists these tiles. */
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
