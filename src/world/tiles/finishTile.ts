import { type Mesh, type Object3D, Vector3 } from 'three'
import { cityManager } from '@/core/CityManager'
import { GameConstants } from '@/core/GameConstants'
import { isMesh } from '@/core/threeKinds'
import type { City } from '../City'
import { applyGroundFog, groundFogFor } from '../groundFog'
import { hasHills, raiseGround } from '../heights/raiseGround'
import type { Tile } from '../tenants/Tenants'
import { divideHouses } from './divideHouses'
import { freeScene } from './freeTile'
import type { TileJob } from './TileJob'

/** The files of a tile besides its scene. They are requested together with it. */
export interface TileFiles {
  readonly trees: ReturnType<City['loadTreePositions']>
  readonly walls: ReturnType<City['walls']['load']>
}

/**
 * Turns the scene of a tile into a finished part of the city. The section may be removed during every wait. Until the
 * scene is added to the section, this function has to free it; afterwards it is freed with the section.
 */
export async function finishTile(job: TileJob, scene: Object3D, files: TileFiles, city: City): Promise<void> {
  const { section } = job
  const { container, tileKey } = section
  const sectionKey = `${section.gx},${section.gz}`
  scene.position.y = GameConstants.SCENE.GROUND_LEVEL_OFFSET

  const heights = hasHills() ? await raiseGround(job, city) : null
  const spots = await files.trees
  if (!(await job.turn())) return freeScene(scene)
  hideOwnTrees(scene, city)
  city.removeGLTFDuplicates(scene)

  if (!(await job.turn())) return freeScene(scene)
  const grove = city.trees?.plant(spots, container.position, GameConstants.SCENE.GROUND_LEVEL_OFFSET, heights)
  section.grove = grove ?? null

  if (!(await job.turn())) return freeScene(scene)
  scene.visible = false // until all its meshes are final
  container.add(scene)
  city.applyTileShaders(scene, heights, tileKey, sectionKey)

  if (!(await job.turn())) return
  const roofs = await city.walls.rebuild(sectionKey, scene, job.turn, files.walls)

  if (!(await job.turn())) return
  const { adaptiveGroundFog } = cityManager.getFogSettings()
  if (adaptiveGroundFog?.enabled) {
    section.fogProfile = groundFogFor(roofs, adaptiveGroundFog)
    applyGroundFog(section, scene)
  }

  if (!(await divideHouses(scene, job.turn)) || !(await job.turn())) return
  container.standStill()
  scene.visible = true
  section.loaded = true
  city.buildingShadowMap?.uploadTile(container)

  if (!(await job.turn())) return
  city._tileLoadRetries.delete(sectionKey)
  city.checkInitialTilesReady()
  city.shaderManager?.invalidateTimeCache()
  city.tenants.enter(describe(job, scene, city))
  city.renderShadows()
}

function describe({ section, turn }: TileJob, scene: Object3D, { config }: City): Tile {
  const water: Mesh[] = []
  const lawns: Mesh[] = []
  scene.traverse((mesh) => {
    if (!isMesh(mesh)) return
    if (mesh.userData.isWater) water.push(mesh)
    if (mesh.userData.cityMaterialType === 'grass') lawns.push(mesh)
  })
  const { x, z } = section.container.position
  return {
    section,
    column: config.baseTileX + section.gx,
    row: config.baseTileY + section.gz,
    center: new Vector3(x, 0, z),
    water,
    lawns,
    turn,
  }
}

/**
 * Hides the trees in a tile's file, since the city plants those in the tile's list. Also turns off the shadows of
 * single meshes, which the shadow map of the whole city replaces.
 */
function hideOwnTrees(scene: Object3D, city: City): void {
  scene.traverse((mesh) => {
    if (!isMesh(mesh)) return
    if (city.isTreeElement(mesh)) mesh.visible = false
    mesh.castShadow = mesh.receiveShadow = false
  })
}
