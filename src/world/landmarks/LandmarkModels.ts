import { Box3, Color, type Group, MathUtils, type Mesh, type Object3D, type ShaderMaterial, Vector3 } from 'three'
import { cityManager } from '@/core/CityManager'
import type { CustomModel, StaticModel } from '@/core/cities/types'
import { GameConstants } from '@/core/GameConstants'
import { isMesh } from '@/core/threeKinds'
import { latLonToWorld } from '@/core/tileMaths'
import type { CityState } from '../CityState'
import { applyBuildingSeed, generateSimpleUVs, ownCopy } from '../presentation/meshLook'
import { freeScene } from '../tiles/freeTile'
import { bakeSkinned } from './bakeSkinned'
import { topBandCentroid } from './topBand'

const BRILLIANT_GOLD = {
  baseColor: new Color(0.96, 0.62, 0.06),
  tipColor: new Color(1, 0.88, 0.24),
  buildingVariation: 0.015,
}
/** Neutral values for uniforms that differ from city to city, so that gold looks the same everywhere. */
const EVEN_LIGHT = {
  warmth: 1,
  heightBrightnessMin: 1,
  heightBrightnessMax: 1,
  heightGradientBrightMin: 1.3,
  heightGradientBrightMax: 1.3,
}

const { GROUND_LEVEL_OFFSET } = GameConstants.SCENE

/**
 * Models that stay in the city for the whole game, whichever tiles are loaded. They replace the landmark of a tile or
 * stand at coordinates of their own.
 */
export class LandmarkModels {
  /** Models by the reference of the landmark that they replace. Null while a model is loading. */
  readonly loadedCustomModels = new Map<string, Object3D | null>()
  readonly staticModelGroups: Object3D[] = []
  readonly #animated: ShaderMaterial[] = []

  constructor(readonly city: CityState) {}

  replaces(reference: string): boolean {
    return this.loadedCustomModels.has(reference)
  }

  /** Loads the landmark's own model, if the city has one, and puts it where `mesh` stands. Never fails. */
  async replace(reference: string, mesh: Mesh): Promise<void> {
    const custom = cityManager.getCurrentConfig().customModels?.[reference]
    if (custom && !this.replaces(reference)) await this.#loadCustomModel(reference, custom, mesh)
  }

  loadStaticModels(): void {
    for (const model of cityManager.getCurrentConfig().staticModels ?? []) void this.#loadStaticModel(model)
  }

  setTime(time: number): void {
    for (const { uniforms } of this.#animated) uniforms.time.value = time
  }

  dispose(): void {
    for (const model of [...this.loadedCustomModels.values(), ...this.staticModelGroups]) {
      model?.removeFromParent()
      if (model) freeScene(model)
    }
    this.loadedCustomModels.clear()
    this.staticModelGroups.length = this.#animated.length = 0
  }

  async #loadCustomModel(reference: string, custom: CustomModel, mesh: Mesh): Promise<void> {
    this.loadedCustomModels.set(reference, null)
    const { x, z } = new Box3().setFromObject(mesh).getCenter(new Vector3())
    try {
      const model = await this.#load(custom.model)
      if (!model) return
      const { scale = 1, rotation = 0, baseY = 0 } = custom
      model.scale.setScalar(scale)
      model.rotation.y = MathUtils.degToRad(rotation)
      model.position.set(x, GROUND_LEVEL_OFFSET - baseY * scale, z)
      this.#addToCity(model, { osmRef: reference })
      this.loadedCustomModels.set(reference, model)
      this.#reportTop(reference, model, custom.signLineDropFrac)
      console.info(
        `[CityGrid] Custom model placed: ${reference} at ${placeOf(model)}, scale=${custom.scale}, terrainY=0.0`,
      )
    } catch (error) {
      console.warn(`[CityGrid] Failed to load custom model for ${reference}:`, error)
      this.loadedCustomModels.delete(reference)
    }
  }

  async #loadStaticModel(entry: StaticModel): Promise<void> {
    const key = entry.name ?? entry.model
    const { x, z } = latLonToWorld(this.city.config, entry)
    try {
      const model = await this.#load(entry.model)
      if (!model) return
      if (entry.bakeSkinned) bakeSkinned(model)
      const foot = scaleModel(model, entry)
      model.position.set(x, GROUND_LEVEL_OFFSET - foot + (entry.liftY ?? 0), z)
      this.#addToCity(model, entry)
      this.staticModelGroups.push(model)
      if (entry.collision) this.#makeSolid(`__static_${key}__`, model, entry.collision.radiusScale || 0.6)
      if (entry.osmRef) this.#reportTop(entry.osmRef, model, entry.signLineDropFrac)
      console.info(`[CityGrid] Static model "${key}" placed at ${placeOf(model)}, scale=${entry.scale}, terrainY=0.0`)
    } catch (error) {
      console.warn(`[CityGrid] Failed to load static model "${key}":`, error)
    }
  }

  /** Loads a model. Returns null if the game has ended meanwhile. */
  async #load(path: string): Promise<Group | null> {
    const { scene } = await this.city.loader.loadAsync(path)
    if (this.city.container && this.city.shaderManager) return scene
    freeScene(scene)
    return null
  }

  /** Adds a model to the city and gives it the material of a sculpture. */
  #addToCity(model: Object3D, kind: SculptureKind): void {
    const { container, shaderManager, currentCity } = this.city
    const shared = shaderManager?.getShaderForMaterial('building', 'custom_model', currentCity)
    if (!container || !shared) return
    container.add(model)
    model.updateWorldMatrix(true, true)
    model.traverse((mesh) => {
      if (!isMesh(mesh)) return
      const material = sculptureMaterial(mesh, shared, kind)
      mesh.material = material
      mesh.castShadow = mesh.receiveShadow = false
      this.#animated.push(material)
    })
  }

  /** Makes a model solid: the bird flies around a cylinder. */
  #makeSolid(sectionKey: string, model: Object3D, radiusScale: number): void {
    const box = new Box3().setFromObject(model)
    if (box.isEmpty()) return
    const { x, z } = box.getCenter(new Vector3())
    const r = (Math.max(box.max.x - box.min.x, box.max.z - box.min.z) / 2) * radiusScale
    const yMin = box.min.y - this.city._swoopOffset
    const yMax = box.max.y - this.city._swoopOffset
    this.city.forcefields.set(sectionKey, [{ x, z, r, halfX: null, halfZ: null, broadR: r, yMin, yMax }])
  }

  /**
   * Reports the size of a model, so that the landmark's sign stands directly on it. `dropShare`: greatest length of the
   * sign's pole as a share of the model's height, 0 for no limit.
   */
  #reportTop(key: string, model: Object3D, dropShare = 0): void {
    const { streetLabels, _swoopOffset } = this.city
    const box = new Box3().setFromObject(model)
    if (!streetLabels || box.isEmpty()) return
    const { x, z } = topBandCentroid(model, box)
    streetLabels.setLandmarkMeshMetrics(key, {
      topY: box.max.y - _swoopOffset,
      bottomY: box.min.y - _swoopOffset,
      anchorX: x,
      anchorZ: z,
      anchorSnug: true,
      ...(dropShare > 0 && { lineMaxDrop: (box.max.y - box.min.y) * dropShare }),
    })
  }
}

type SculptureKind = Pick<StaticModel, 'osmRef' | 'brilliantGold'>

/**
 * Creates the material of a sculpture. Sculptures of landmarks get the city's gold for landmarks: with the colour of
 * plain walls they would be darker than landmarks of stone. The mesh must be in its place already, since its look
 * depends on it.
 */
export function sculptureMaterial(
  mesh: Mesh,
  shared: ShaderMaterial,
  { osmRef, brilliantGold }: SculptureKind,
): ShaderMaterial {
  if (!mesh.geometry.hasAttribute('uv')) generateSimpleUVs(mesh.geometry)
  const material = ownCopy(shared)
  applyBuildingSeed(mesh, material)
  const { uniforms } = material
  uniforms.landmarkBoost.value = 2
  const gold = uniforms.landmarkWarmGold.value
  const landmarkGold = osmRef && { baseColor: gold, tipColor: gold, ...EVEN_LIGHT }
  const look = brilliantGold ? BRILLIANT_GOLD : landmarkGold
  for (const [name, value] of Object.entries(look || {})) uniforms[name].value = value
  return material
}

/** Scales and rotates a model. Returns the height of its lowest point above its origin. */
function scaleModel(model: Object3D, { scale = 1, rotation = 0, baseY = 0, targetHeight }: StaticModel): number {
  model.scale.setScalar(scale)
  model.rotation.y = MathUtils.degToRad(rotation)
  const { min, max } = new Box3().setFromObject(model)
  if (!targetHeight || max.y - min.y <= 1e-6) return baseY * scale
  const factor = targetHeight / (max.y - min.y)
  model.scale.multiplyScalar(factor)
  return min.y * factor
}

const placeOf = ({ position }: Object3D): string => `(${position.toArray().map(Math.round).join(', ')})`
