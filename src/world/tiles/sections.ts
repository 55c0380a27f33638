import type { Object3D } from 'three'
import { tileKey } from '@/core/tileMaths'
import type { City } from '../City'
import { forgetHills } from '../heights/raiseGround'
import { createTerrain, createWaterBackstop } from '../Terrain'
import type { TileSection } from '../tileSection'
import { finishTile } from './finishTile'
import { freeScene, freeSection } from './freeTile'
import { retryTile } from './retries'
import { StillGroup } from './StillGroup'
import { createTileJob, type TileJob } from './TileJob'

/**
 * Creates a section with its ground, and starts to load its tile. Does nothing if the section exists or is outside the
 * city.
 */
export function createSection(gx: number, gz: number, city: City): void {
  const { zoom, baseTileX, baseTileY, tilesX, tilesY, tileSize } = city.config
  const key = `${gx},${gz}`
  if (!city.container || city.gridSections.has(key) || gx < 0 || gz < 0 || gx >= tilesX || gz >= tilesY) return
  const container = new StillGroup()
  container.position.set((gx + 0.5) * tileSize, 0, (gz + 0.5) * tileSize)
  const section: TileSection = {
    gx,
    gz,
    tileKey: tileKey(zoom, baseTileX + gx, baseTileY + gz),
    container,
    terrain: city.ground ? null : createTerrain(city, { gx, gz }),
    loaded: false,
    grove: null,
    fogProfile: null,
    heights: null,
  }
  city.gridSections.set(key, section)
  if (section.terrain) city.scene.add(section.terrain)
  coverGround(city)
  city.container.add(container)
  createWaterBackstop(city, section)
  void loadTile(createTileJob(city, section), city)
}

/** Draws the flat ground below all sections, and wherever a tile could not be loaded. */
function coverGround({ ground, gridSections, _tileLoadRetries }: City): void {
  ground?.cover(new Set([...gridSections.keys(), ..._tileLoadRetries.keys()]))
}

async function loadTile(job: TileJob, city: City): Promise<void> {
  const { gx, gz, container, tileKey } = job.section
  const url = city.getTilePath(city.config.baseTileX + gx, city.config.baseTileY + gz)
  let scene: Object3D | null = null
  try {
    const builder = city.proceduralTileBuilder
    if (builder && !(await job.turn())) return
    const built = await builder?.build(gx, gz, job.turn)
    const loading = built ?? city.loader.loadTile(url, job.turn)
    const others = { trees: city.loadTreePositions(tileKey), walls: city.walls.load(tileKey) }
    scene = await loading
    if (!scene) return
    if (job.isWanted()) await finishTile(job, scene, others, city)
    else freeScene(scene)
  } catch (error) {
    if (scene && scene.parent !== container) freeScene(scene)
    console.warn(`Failed to load tile: ${url}`, error)
    if (job.isWanted() && !job.section.loaded) retryTile(job.section, city, scene !== null)
  }
}

/** Removes a section. Everything that tiles share is taken out first, since the rest is freed with the section. */
export function removeSection(gx: number, gz: number, city: City): void {
  const key = `${gx},${gz}`
  const section = city.gridSections.get(key)
  if (!section) return
  const { container, terrain, grove } = section
  city.tenants.leave(section)
  if (grove) city.trees?.remove(grove)
  forgetHills(section, city)
  container.removeFromParent()
  city.finalizeQueue.add({ gx, gz, isSeen: true, start: () => freeSection(container) })
  city.shaderManager?.invalidateTimeCache()
  city.shaderManager?.releaseScopedShaders(key)
  if (terrain) freeSection(terrain.removeFromParent())
  city.gridSections.delete(key)
  coverGround(city)
  city.renderShadows()
}
