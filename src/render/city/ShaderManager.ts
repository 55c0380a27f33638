import { type Material, type Object3D, type Scene, type ShaderMaterial, type Texture, Vector4 } from 'three'
import { cityManager } from '@/core/CityManager'
import { getCityConfig } from '@/core/cities'
import { isMesh, isShaderMaterial } from '@/core/threeKinds'
import { createBuildingMaterial } from './building/createBuildingMaterial'
import { type BuildingValues, randomBuildingValues, writeBuildingValues } from './building/randomLook'
import { createGrassMaterial, createRoadMaterial, createTerrainMaterial, createWaterMaterial } from './ground/materials'
import { isTreeElement, type MaterialKind, materialKind } from './materialKind'
import { overrideMaterial, type ShaderOverrides } from './overrides'
import {
  FLAT,
  type Heightmap,
  heightmapUniforms,
  type SurfaceSource,
  toColor,
  worldEdgeUniforms,
  writeHeightmap,
} from './surface'
import { createTreeMaterial, createTrunkMaterial } from './trees/materials'

type CityName = string | null
/** The sections of the city by key. Materials are found through their containers. */
export type Sections = ReadonlyMap<string, { readonly container: Object3D }>

const HILLS = Object.keys(heightmapUniforms(FLAT))

/** Creates the materials of the city's surfaces, shares them between tiles, updates their time and frees them. */
export class ShaderManager {
  /** Time of all animated materials in seconds. */
  time = 0
  groundShadowsEnabled = true
  readonly materialCache = new Map<string, ShaderMaterial>()
  /** Keys of `materialCache` by scope: "global", or the key of the only section that uses the materials. */
  readonly materialCacheByScope = new Map<string, Set<string>>()
  /** Uniforms that all ground materials share, so that a new shadow map reaches all of them at once. */
  readonly shadowUniforms = {
    buildingShadowMap: { value: null as Texture | null },
    shadowMapBounds: { value: new Vector4(0, 0, 300, 300) },
    shadowStrength: { value: 1 },
    shadowColor: { value: toColor({ r: 0, g: 0, b: 0 }) },
  }
  /** Values from the tuning console. New materials start with them. */
  shaderOverrides: ShaderOverrides | null = null
  _cachedTimeMaterials: ShaderMaterial[] | null = null
  readonly #underBuildings = new Set<ShaderMaterial>()

  constructor(
    readonly scene: Scene,
    readonly aoTexture: Texture,
    readonly gradientTexture: Texture,
    readonly noiseTexture: Texture,
  ) {}

  /**
   * The shared material for a mesh of a tile. Pass the `sectionKey`, because sections may need materials of their own.
   */
  getShaderForMaterial(
    materialName: string,
    meshName: string,
    city: CityName,
    heightmap: Heightmap | null = null,
    sectionKey: string | null = null,
    openWater = false,
  ): ShaderMaterial {
    const kind = materialKind(materialName, meshName, openWater)
    const scoped = this._shouldUseScopedFogMaterials(city, kind, sectionKey, heightmap !== null)
    const scope = scoped ? (sectionKey ?? 'tile') : 'global'
    const material = this.getSharedShader(kind, city, heightmap !== null, scope)
    if (heightmap) this.applyHeightmapToMaterial(material, heightmap)
    return material
  }

  /** The material for landmarks among buildings with the material `shared`. */
  getLandmarkShader({ userData, uniforms }: ShaderMaterial): ShaderMaterial {
    const { sharedShaderCity, sharedShaderUseHeightmap, sharedShaderScopeKey } = userData
    const material = this.getSharedShader('landmark', sharedShaderCity, sharedShaderUseHeightmap, sharedShaderScopeKey)
    for (const name of HILLS) material.uniforms[name] = uniforms[name]
    return material
  }

  getSharedShader(kind: MaterialKind, city: CityName, useHeightmap: boolean, scope = 'global'): ShaderMaterial {
    const key = [kind, city, useHeightmap, scope].join(':')
    const cached = this.materialCache.get(key)
    if (cached) return cached

    const material = this.#create(kind, city, useHeightmap ? FLAT : null)
    Object.assign(material.userData, {
      isSharedCityShader: true,
      sharedShaderType: kind,
      sharedShaderCity: city,
      sharedShaderUseHeightmap: useHeightmap,
      sharedShaderScopeKey: scope,
    })
    this.materialCache.set(key, material)
    const keys = this.materialCacheByScope.get(scope) ?? new Set()
    this.materialCacheByScope.set(scope, keys.add(key))
    this.invalidateTimeCache()
    return material
  }

  /** Frees all materials of a scope and returns their number. */
  releaseScopedShaders(scope: string): number {
    const keys = this.materialCacheByScope.get(scope)
    if (!keys) return 0
    let released = 0
    for (const key of keys) {
      this.materialCache.get(key)?.dispose()
      if (this.materialCache.delete(key)) released++
    }
    this.materialCacheByScope.delete(scope)
    this.invalidateTimeCache()
    return released
  }

  applyHeightmapToMaterial(material: Material, heightmap: Heightmap | null = null): void {
    if (!(isShaderMaterial(material) && material.uniforms.heightmapTexture)) return
    writeHeightmap(material.uniforms, heightmap ?? FLAT)
  }

  isTreeElement(meshName?: string, materialName?: string): boolean {
    return isTreeElement(meshName, materialName)
  }

  // New materials. The caller must dispose of them. `city` may be null for the current city.

  createBuildingShader(city: CityName = 'london-abridged', heightmap: Heightmap | null = null): ShaderMaterial {
    return createBuildingMaterial(this.#source(city, heightmap))
  }

  createRoadShader(city: CityName = 'london-abridged', heightmap: Heightmap | null = null): ShaderMaterial {
    return this.#tune(this._addShadowUniforms(createRoadMaterial(this.#source(city, heightmap))))
  }

  createWaterShader(
    city: CityName = 'london-abridged',
    heightmap: Heightmap | null = null,
    { openWater = false } = {},
  ): ShaderMaterial {
    return this.#tune(createWaterMaterial(this.#source(city, heightmap), openWater))
  }

  createGrassShader(city: CityName = 'london-abridged', heightmap: Heightmap | null = null): ShaderMaterial {
    return this.#tune(this._addShadowUniforms(createGrassMaterial(this.#source(city, heightmap))))
  }

  createTerrainShader(city: CityName = 'london-abridged', heightmap: Heightmap | null = null): ShaderMaterial {
    return this.#tune(this._addShadowUniforms(createTerrainMaterial(this.#source(city, heightmap))))
  }

  createTreeShader(city: CityName = 'london-abridged', heightmap: Heightmap | null = null): ShaderMaterial {
    return this.#tune(createTreeMaterial(this.#source(city, heightmap)))
  }

  createTrunkShader(city: CityName = 'london-abridged'): ShaderMaterial {
    return this.#tune(createTrunkMaterial(this.#source(city, null)))
  }

  getCityFogSettings(city: CityName) {
    const config = this.#config(city)
    const { lighting, fog } = config.visuals
    return { color: toColor(lighting.fogColor), density: fog.density, worldEdge: worldEdgeUniforms(config) }
  }

  // Shadows of the buildings on the ground

  /**
   * Sets the shadow map of the buildings. Materials hold references to `texture` and `bounds`, so these must stay the
   * same objects.
   */
  setShadowMap({ texture, bounds }: { texture: Texture; bounds: Vector4 }): void {
    this.shadowUniforms.buildingShadowMap.value = texture
    this.shadowUniforms.shadowMapBounds.value = bounds
  }

  setGroundShadowsEnabled(enabled: boolean): void {
    if (enabled === this.groundShadowsEnabled) return
    this.groundShadowsEnabled = enabled
    for (const material of this.#underBuildings) {
      this.#defineShadows(material)
      material.needsUpdate = true
    }
  }

  _addShadowUniforms(material: ShaderMaterial): ShaderMaterial {
    Object.assign(material.uniforms, this.shadowUniforms)
    this.#defineShadows(material)
    this.#underBuildings.add(material)
    material.addEventListener('dispose', () => this.#underBuildings.delete(material))
    return material
  }

  // Time

  updateShaderTime(dt: number, sections: Sections): void {
    this.time += dt
    this._cachedTimeMaterials ??= [...materialsWith('time', sections)]
    for (const { uniforms } of this._cachedTimeMaterials) uniforms.time.value = this.time
  }

  /** Call it when sections have gained or lost materials. */
  invalidateTimeCache(): void {
    this._cachedTimeMaterials = null
  }

  // For the tuning console

  randomizeBuildingSettings(): BuildingValues {
    return randomBuildingValues()
  }

  applyRandomizedBuildingSettings(sections: Sections, values = this.randomizeBuildingSettings()): BuildingValues {
    for (const material of materialsWith('windowTint', sections)) writeBuildingValues(material, values)
    return values
  }

  dispose(): void {
    for (const material of this.materialCache.values()) material.dispose()
    this.materialCache.clear()
    this.materialCacheByScope.clear()
    this.invalidateTimeCache()
  }

  /** Whether a section needs materials of its own, because it has hills or ground fog of its own. */
  _shouldUseScopedFogMaterials(
    city: CityName,
    kind: MaterialKind,
    sectionKey: string | null,
    hasHeightmap: boolean,
  ): boolean {
    if (hasHeightmap) return true
    const { adaptiveGroundFog } = this.#config(city).visuals.fog
    return Boolean(sectionKey && adaptiveGroundFog?.enabled && ['building', 'road', 'grass'].includes(kind))
  }

  #create(kind: MaterialKind, city: CityName, heightmap: Heightmap | null): ShaderMaterial {
    if (kind === 'tree') return this.createTreeShader(city, heightmap)
    if (kind === 'water') return this.createWaterShader(city, heightmap)
    if (kind === 'water_open') return this.createWaterShader(city, heightmap, { openWater: true })
    if (kind === 'grass') return this.createGrassShader(city, heightmap)
    if (kind === 'road') return this.createRoadShader(city, heightmap)
    const material = this.createBuildingShader(city, heightmap)
    if (kind === 'landmark') {
      material.uniforms.landmarkBoost.value = 1
      material.polygonOffsetFactor = material.polygonOffsetUnits = -1
    }
    return material
  }

  #tune(material: ShaderMaterial): ShaderMaterial {
    if (this.shaderOverrides) overrideMaterial(material, this.shaderOverrides)
    return material
  }

  #config = (city: CityName) => (city ? getCityConfig(city) : cityManager.getCurrentConfig())

  #source(city: CityName, heightmap: Heightmap | null): SurfaceSource {
    const { aoTexture, gradientTexture, noiseTexture } = this
    return { city: this.#config(city), heightmap, textures: { aoTexture, gradientTexture, noiseTexture } }
  }

  #defineShadows({ defines }: ShaderMaterial): void {
    if (this.groundShadowsEnabled) defines.USE_BUILDING_GROUND_SHADOWS = ''
    else delete defines.USE_BUILDING_GROUND_SHADOWS
  }
}

/** The different materials in the sections that have the given uniform. */
function materialsWith(uniform: string, sections: Sections): Set<ShaderMaterial> {
  const found = new Set<ShaderMaterial>()
  for (const { container } of sections.values()) {
    container.traverse((mesh) => {
      if (isMesh(mesh) && isShaderMaterial(mesh.material) && mesh.material.uniforms[uniform]) found.add(mesh.material)
    })
  }
  return found
}
