import { Mesh, type Object3D, Vector3 } from 'three'
import { cityManager } from '@/core/CityManager'
import { GameConstants } from '@/core/GameConstants'
import type { CityGrid } from '../CityGrid'
import { applyGroundFog, groundFogFor } from '../groundFog'
import { freeScene } from './freeTile'
import type { TileJob } from './TileJob'

/**
 * Takes a tile's own scene, from a file or from the generator, to a finished piece of the city. After every wait the
 * cell may have left: until the scene stands in its section it is ours to free, then whoever removed the section has.
 */
export async function finishTile(tile: TileJob, scene: Object3D, city: CityGrid): Promise<void> {
  const { section } = tile
  const { container, tileKey } = section
  const sectionKey = `${section.gx},${section.gz}`
  scene.position.y = GameConstants.SCENE.GROUND_LEVEL_OFFSET

  const spots = await city.loadTreePositions(tileKey)
  if (!(await tile.turn())) return freeScene(scene)
  section.treeMeshes = city.createTreeMeshesFromPositions(spots)
  hideOwnTrees(scene, city)
  city.removeGLTFDuplicates(scene)

  if (!(await tile.turn())) return freeScene(scene)
  if (section.treeMeshes) container.add(section.treeMeshes.trunk, section.treeMeshes.canopy)
  container.add(scene)
  city.applyTileShaders(scene, null, tileKey, sectionKey)

  if (!(await tile.turn())) return
  const heights = await city.walls?.rebuild(sectionKey, scene, tile.turn)

  if (!(await tile.turn())) return
  const { adaptiveGroundFog } = cityManager.getFogSettings()
  if (heights && adaptiveGroundFog?.enabled) {
    section.fogProfile = groundFogFor(heights, adaptiveGroundFog)
    applyGroundFog(section, scene)
  }
  const water: Mesh[] = []
  scene.traverse((mesh) => {
    if (mesh instanceof Mesh && mesh.userData.isWater) water.push(mesh)
  })
  if (water.length) city.buoys?.float(water, section)

  section.loaded = true
  city._tileLoadRetries.delete(sectionKey)
  city.checkInitialTilesReady()
  city.shaderManager?.invalidateTimeCache()
  announceTile(tile, water, city)
  city.renderShadows()
}

/** The order counts: later ones rely on earlier ones. Nobody waits for them. */
function announceTile({ section, turn }: TileJob, water: Mesh[], city: CityGrid): void {
  const { tileKey, container } = section
  const { zoom, baseTileX, baseTileY, tileSize } = city.config
  const { x, z } = container.position
  city.streetLabels?.onTileLoaded(tileKey, new Vector3(x, 0, z), null, turn).then(
    () => city.signFloors?.queue(tileKey, container),
    (error) => console.warn('Landmark sign floor pass skipped:', error),
  )
  city.roadTraffic?.onTileLoaded(tileKey, null, turn)
  city.roadLamps?.onTileLoaded(tileKey, null, turn)
  city.chimneySmoke?.loadForTile(
    tileKey,
    cityManager.getAssetPath('tiles'),
    zoom,
    baseTileX + section.gx,
    baseTileY + section.gz,
    container,
    GameConstants.SCENE.GROUND_LEVEL_OFFSET,
    water,
  )
  city.windsockManager?.onTileLoaded(tileKey, x, z, tileSize, null)
  const windsock = city.windsockManager?.windsocks.get(tileKey)
  if (windsock) windsock.position.y += city._swoopOffset
}

/** Trees are planted from the tile's list instead. The shadow map of the whole city stands in for single shadows. */
function hideOwnTrees(scene: Object3D, city: CityGrid): void {
  scene.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return
    if (city.isTreeElement(mesh)) mesh.visible = false
    mesh.castShadow = mesh.receiveShadow = false
  })
}
