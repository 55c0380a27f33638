import { Group, type Object3D } from 'three'
import { tileKey } from '@/core/tileMaths'
import type { CityGrid } from '../CityGrid'
import type { GridSection } from '../gridSection'
import { createTerrain, createWaterBackstop } from '../Terrain'
import { fellTrees } from '../Trees'
import { finishTile } from './finishTile'
import { freeScene, freeSection } from './freeTile'
import { retryTile } from './retries'
import { createTileJob, type TileJob } from './TileJob'

/** The cell's ground is there at once, its tile follows. Nothing happens for a live cell or one beyond the city. */
export function createSection(gx: number, gz: number, city: CityGrid): void {
  const { zoom, baseTileX, baseTileY, tilesX, tilesY, tileSize } = city.config
  const key = `${gx},${gz}`
  if (!city.container || city.gridSections.has(key) || gx < 0 || gz < 0 || gx >= tilesX || gz >= tilesY) return
  const container = new Group()
  container.position.set((gx + 0.5) * tileSize, 0, (gz + 0.5) * tileSize)
  const section: GridSection = {
    gx,
    gz,
    tileKey: tileKey(zoom, baseTileX + gx, baseTileY + gz),
    container,
    terrain: createTerrain(city, { gx, gz }),
    loaded: false,
    treeMeshes: null,
    fogProfile: null,
  }
  city.gridSections.set(key, section)
  city.scene.add(section.terrain)
  city.container.add(container)
  createWaterBackstop(city, section)
  void loadTile(createTileJob(city, section), city)
}

async function loadTile(tile: TileJob, city: CityGrid): Promise<void> {
  const { gx, gz, container } = tile.section
  const url = city.getTilePath(city.config.baseTileX + gx, city.config.baseTileY + gz)
  let scene: Object3D | undefined
  try {
    const builder = city.proceduralTileBuilder
    if (builder && !(await tile.turn())) return
    scene = builder ? await builder.build(gx, gz, tile.turn) : (await city.loader.loadAsync(url)).scene
    if (tile.isWanted()) await finishTile(tile, scene, city)
    else freeScene(scene)
  } catch (error) {
    if (scene && scene.parent !== container) freeScene(scene)
    console.warn(`Failed to load tile: ${url}`, error)
    if (tile.isWanted() && !tile.section.loaded) retryTile(tile.section, city)
  }
}

/** What is shared between tiles leaves the cell first: the rest is freed with it. */
export function removeSection(gx: number, gz: number, city: CityGrid): void {
  const key = `${gx},${gz}`
  const section = city.gridSections.get(key)
  if (!section) return
  const { tileKey, container, terrain, treeMeshes } = section
  city.streetLabels?.onTileUnloaded(tileKey)
  city.roadTraffic?.onTileUnloaded(tileKey)
  city.roadLamps?.onTileUnloaded(tileKey)
  city.windsockManager?.onTileUnloaded(tileKey)
  city.chimneySmoke?.unloadForTile(tileKey)
  city.landmarks?.remove(tileKey)
  city.signFloors?.forget(tileKey)
  city.walls?.clear(key)
  if (treeMeshes) fellTrees(treeMeshes)
  city.buoys?.remove(section)
  freeSection(container)
  container.removeFromParent()
  city.shaderManager?.invalidateTimeCache()
  city.shaderManager?.releaseScopedShaders(key)
  terrain.removeFromParent()
  freeSection(terrain)
  city.gridSections.delete(key)
  city.renderShadows()
}
