import { type Camera, FogExp2, Group, type Object3D, type Scene, Vector3 } from 'three'
import { MeshoptDecoder } from 'three/addons/libs/meshopt_decoder.module.js'
import { DRACOLoader } from 'three/addons/loaders/DRACOLoader.js'
import { Belongings } from '@/core/Belongings'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { GameConstants } from '@/core/GameConstants'
import { isFogExp2 } from '@/core/threeKinds'
import { tileKey } from '@/core/tileMaths'
import { ProceduralTileBuilder } from '@/procgen/meshes/ProceduralTileBuilder'
import { getProceduralPlan, setPlanReader } from '@/procgen/registry'
import type { ShaderOverrides } from '@/render/city/overrides'
import { ShaderManager } from '@/render/city/ShaderManager'
import type { Heightmap, SurfaceTextures } from '@/render/city/surface'
import type { City } from './City'
import { CityState } from './CityState'
import type { BuildingForcefield } from './collision/BuildingForcefield'
import { Walls } from './collision/Walls'
import { FlatGround } from './FlatGround'
import { PlanThread } from './generated/PlanThread'
import { hasHills } from './heights/raiseGround'
import { loadLandmarkWalls } from './landmarks/bakedWalls'
import { LandmarkMeshes } from './landmarks/LandmarkMeshes'
import { updateCityClock } from './presentation/cityClock'
import { raiseCity } from './presentation/swoop'
import { applyOverrides, setFarFade } from './presentation/tuning'
import { findRoofEdge, getRoofUnder, type RoofQuery } from './roofs/findRoof'
import { setPerchFade } from './roofs/perchFade'
import type { RoofAnchor } from './roofs/Rooftops'
import { FinalizeQueue, type Viewpoint } from './streaming/FinalizeQueue'
import { checkInitialTilesReady, waitForInitialTiles } from './streaming/startGate'
import { streamAround } from './streaming/streamAround'
import { type TreeSpot, Trees } from './Trees'
import { createTenants } from './tenants/createTenants'
import type { CityGridOptions } from './tileSection'
import { dressTile } from './tiles/dressTile'
import { isTreeElement, removeGLTFDuplicates } from './tiles/meshNames'
import { createSection, removeSection } from './tiles/sections'
import { createSurfaceTextures } from './tiles/surfaceTextures'

/**
 * The city around the bird, in square sections of one map tile each. They appear ahead and vanish behind; each brings its
 * tile's scene, its trees and its ground, and all that lives on tiles hears of it.
 */
export class CityGrid extends CityState implements City {
  readonly walls = new Walls(this)
  readonly landmarks = new LandmarkMeshes(this)
  readonly finalizeQueue = new FinalizeQueue(
    () => this.#viewpoint(),
    () => this.initialTilesReadyFired,
  )
  readonly #mine = new Belongings()
  readonly #forward = new Vector3()
  #textures: SurfaceTextures | null = null

  constructor(scene: Scene, camera: Camera, options: CityGridOptions) {
    super(scene, camera, options)
    const draco = this.#mine.keep(new DRACOLoader().setDecoderPath('./draco/'))
    this.loader.setDRACOLoader(draco).setMeshoptDecoder(MeshoptDecoder)
    const plan = this.currentCity === 'procedural' ? getProceduralPlan() : null
    if (!plan && typeof Worker !== 'undefined') draco.preload() // else it waits behind all tiles, which wait for it
    const getFog = () => this.shaderManager?.getCityFogSettings(this.currentCity) ?? null
    const thread = plan && typeof Worker !== 'undefined' ? this.#mine.keep(new PlanThread(plan)) : null
    setPlanReader(thread && ((path) => thread.readFile(path)))
    this.proceduralTileBuilder =
      plan && new ProceduralTileBuilder(plan, getFog, thread && ((gx, gz) => thread.buildTile(gx, gz)))
  }

  /** Sections can be created once this is done. */
  async initialize(): Promise<void> {
    this.container = new Group()
    this.container.position.y = GameConstants.SCENE.GROUND_LEVEL_OFFSET
    this.container.updateMatrix()
    this.container.matrixAutoUpdate = false // else all that stands in the city would be placed anew in each frame
    this.scene.add(this.container)

    this.#textures = createSurfaceTextures(this.currentCity)
    const { aoTexture, gradientTexture, noiseTexture } = this.#textures
    for (const texture of Object.values(this.#textures)) this.#mine.keep(texture)
    this.shaderManager = this.#mine.keep(new ShaderManager(this.scene, aoTexture, gradientTexture, noiseTexture))
    this.setupCityFog()
    this.trees = this.#mine.keep(
      new Trees(
        this.shaderManager.createTrunkShader(this.currentCity),
        this.shaderManager.createTreeShader(this.currentCity),
        isMobile() ? 4 : 12,
      ),
    )
    this.container.add(this.trees.inSight)
    if (!hasHills() && !cityManager.getFogSettings().adaptiveGroundFog?.enabled) {
      const material = this.shaderManager.createTerrainShader(this.currentCity)
      this.ground = this.#mine.keep(new FlatGround(this.config, material))
      this.scene.add(this.ground.mesh)
    }
    this.tenants.moveIn(createTenants(this))
    this.container.add(this.tenants.container)
    await loadLandmarkWalls(this)
    this.landmarks.models.loadStaticModels()
  }

  // Streaming

  /** Call it every tenth frame. `facing` is the direction of flight. */
  updateWithFacingDirection(position: { x: number; z: number }, facing: { x: number; z: number }): void {
    streamAround(position, facing, this)
  }

  createGridSection(gx: number, gz: number): void {
    createSection(gx, gz, this)
  }

  removeGridSection(gx: number, gz: number): void {
    removeSection(gx, gz, this)
  }

  setInitialTilesRequired(count: number): void {
    this.initialTilesRequired = count
    this.initialTilesReadyFired = false
  }

  checkInitialTilesReady(): void {
    checkInitialTilesReady(this)
  }

  waitForInitialTiles(count = 4): Promise<void> {
    return waitForInitialTiles(this, count)
  }

  getTilePath(tileX: number, tileY: number): string {
    return cityManager.getAssetPath('tiles', `optimized/${tileKey(this.config.zoom, tileX, tileY)}.glb`)
  }

  // What a tile goes through

  loadTreePositions(tile: string): Promise<TreeSpot[]> {
    return this.trees?.load(cityManager.getAssetPath('tiles', `optimized/${tile}_trees.json`)) ?? Promise.resolve([])
  }

  isTreeElement(object: Object3D): boolean {
    return isTreeElement(object)
  }

  removeGLTFDuplicates(root: Object3D): void {
    removeGLTFDuplicates(root)
  }

  /** Gives its meshes the city's look. Landmarks of a tile then find their place among those of the others. */
  applyTileShaders(
    root: Object3D,
    heightmap: Heightmap | null = null,
    tile: string | null = null,
    section: string | null = null,
  ): void {
    dressTile(root, this, heightmap, section)
    if (tile) this.landmarks.settle(root, tile)
  }

  renderShadows(): void {
    this.buildingShadowMap?.scheduleRender(this.scene, this.gridSections, this.config.tileSize)
  }

  // Every frame

  /** `dt` is seconds. */
  updateShaderTime(dt: number, bird: Vector3 = this.camera.position): void {
    updateCityClock(this, dt, bird)
  }

  /** World units by which the city is raised. */
  setSwoopOffset(offset: number): void {
    raiseCity(this, offset)
  }

  getBuildingForcefieldYOffset(): number {
    return this._swoopOffset
  }

  /**
   * What is solid within `radius`. With a height `y` only what reaches it, from `padBelow` under its foot to `padAbove`
   * over its top. Give a list of your own: it is filled anew.
   */
  getNearbyBuildingForcefields(
    x: number,
    z: number,
    radius: number,
    out: BuildingForcefield[] = [],
    y: number | null = null,
    padBelow = 0,
    padAbove = 0,
  ): BuildingForcefield[] {
    const lowest = y === null ? Number.NEGATIVE_INFINITY : y - this._swoopOffset - padAbove
    const highest = y === null ? Number.POSITIVE_INFINITY : y - this._swoopOffset + padBelow
    this.forcefields.findNear(x, z, radius, out, lowest, highest)
    return out
  }

  /** Only in a city whose settings keep the heights of its roofs: none does so far. */
  getBuildingCollisionHeightAt(x: number, z: number, around = 1): number | null {
    return this.walls.heightAt(x, z, around)
  }

  /** Where the game's discovered landmarks stand. */
  onLandmarkDiscovered({ x, z }: { x: number; z: number }): void {
    this.discoveredLandmarkPositions.push({ x, z })
  }

  // Roofs to sit on

  /** The one nearest to a place. The same record each time. */
  getNearestRoofAnchor(x: number, z: number, radius: number): RoofAnchor | null {
    const roof = this.rooftops?.nearest(x, z, radius) ?? null
    if (roof) roof.roofY = roof.ry + this.getRoofSwoopY()
    return roof
  }

  /** How far above their rest the roofs are drawn. */
  getRoofSwoopY(): number {
    return this._swoopOffset
  }

  async _loadRoofTotal(): Promise<void> {
    await this.rooftops?.count()
  }

  /** 0 while nobody has counted them. */
  getTotalRoofs(): number {
    return this.rooftops?.total ?? 0
  }

  getRoofUnder(x: number, z: number, y: number, options?: RoofQuery): ReturnType<typeof getRoofUnder> {
    return getRoofUnder(this, x, z, y, options)
  }

  /** Where the roof ends in a direction of length 1. */
  findRoofEdge(x: number, z: number, roofY: number, dirX: number, dirZ: number): ReturnType<typeof findRoofEdge> {
    return findRoofEdge(this, x, z, roofY, dirX, dirZ)
  }

  /** What stands in the view of a perched bird fades: 0 to 1. */
  setPerchFade(amount: number): void {
    setPerchFade(this.container, amount)
  }

  // Looks

  setupCityFog(): void {
    if (!this.shaderManager) return
    const { color, density } = this.shaderManager.getCityFogSettings(this.currentCity)
    const { fog } = this.scene
    if (isFogExp2(fog)) {
      fog.color.copy(color)
      fog.density = density
    } else this.scene.fog = new FogExp2(color, density)
  }

  /** What the tuning console has changed, if anything. */
  get shaderOverrides(): ShaderOverrides | null {
    return this.shaderManager?.shaderOverrides ?? null
  }

  /** Null forgets them: new materials begin as the city's, the others stay as they are. */
  setShaderOverrides(overrides: ShaderOverrides | null): void {
    if (!this.shaderManager) return
    this.shaderManager.shaderOverrides = overrides && JSON.parse(JSON.stringify(overrides))
    applyOverrides(this)
  }

  applyShaderOverrideForCategory(category: string, values: ShaderOverrides[string]): void {
    this.setShaderOverrides({ ...this.shaderOverrides, [category]: values })
  }

  setFarFade(enabled: boolean, start: number, end: number): void {
    setFarFade(this, enabled, start, end)
  }

  /** After a lost WebGL context: the pictures are drawn onto the graphics card again. */
  invalidateSharedTextures(): void {
    for (const texture of Object.values(this.#textures ?? {})) texture.needsUpdate = true
  }

  dispose(): void {
    for (const timer of this._tileRetryTimers) clearTimeout(timer)
    this._tileRetryTimers.clear()
    this._tileLoadRetries.clear()
    this.tenants.dispose()
    for (const { gx, gz } of this.gridSections.values()) this.removeGridSection(gx, gz)
    this.discoveredLandmarkPositions = []
    this.container?.removeFromParent()
    this.container = null
    this.#mine.dispose()
    this.trees = this.ground = this.shaderManager = this.#textures = null
    setPlanReader(null)
    this.finalizeQueue.flush() // what still waited finds its section gone
  }

  #viewpoint(): Viewpoint {
    const { x, z } = this.camera.getWorldDirection(this.#forward)
    const length = Math.hypot(x, z)
    const scale = length > 1e-6 ? 1 / length : 0
    return { gx: this.currentGridX, gz: this.currentGridZ, forwardX: scale * x, forwardZ: scale * z }
  }
}
