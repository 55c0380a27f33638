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
import { applyCityMaterials } from './tiles/applyCityMaterials'
import { isTreeElement, removeGLTFDuplicates } from './tiles/meshNames'
import { createSection, removeSection } from './tiles/sections'
import { createSurfaceTextures } from './tiles/surfaceTextures'

/**
 * The city around the bird, divided into square sections of one map tile each. Sections are created ahead of the bird
 * and removed behind it. Each loads the scene and the trees of its tile, and tells the tenants when it comes and goes.
 */
export class CityGrid extends CityState implements City {
  readonly walls = new Walls(this)
  readonly landmarks = new LandmarkMeshes(this)
  readonly finalizeQueue = new FinalizeQueue(
    () => this.#viewpoint(),
    () => this.initialTilesReadyFired,
  )
  readonly #disposables = new Belongings()
  readonly #forward = new Vector3()
  #textures: SurfaceTextures | null = null

  constructor(scene: Scene, camera: Camera, options: CityGridOptions) {
    super(scene, camera, options)
    const draco = this.#disposables.keep(new DRACOLoader().setDecoderPath('./draco/'))
    this.loader.setDRACOLoader(draco).setMeshoptDecoder(MeshoptDecoder)
    const plan = this.currentCity === 'procedural' ? getProceduralPlan() : null
    if (!plan && typeof Worker !== 'undefined') draco.preload() // else it loads after all tiles, which need it
    const getFog = () => this.shaderManager?.getCityFogSettings(this.currentCity) ?? null
    const thread = plan && typeof Worker !== 'undefined' ? this.#disposables.keep(new PlanThread(plan)) : null
    setPlanReader(thread && ((path) => thread.readFile(path)))
    this.proceduralTileBuilder =
      plan && new ProceduralTileBuilder(plan, getFog, thread && ((gx, gz) => thread.buildTile(gx, gz)))
  }

  /** Prepares everything that sections need. Await it before creating any. */
  async initialize(): Promise<void> {
    this.container = new Group()
    this.container.position.y = GameConstants.SCENE.GROUND_LEVEL_OFFSET
    this.container.updateMatrix()
    // Otherwise the matrices of all objects would be updated in each frame, even of those that stand still.
    this.scene.matrixAutoUpdate = this.container.matrixAutoUpdate = false
    this.scene.add(this.container)

    this.#textures = createSurfaceTextures(this.currentCity)
    const { aoTexture, gradientTexture, noiseTexture } = this.#textures
    for (const texture of Object.values(this.#textures)) this.#disposables.keep(texture)
    this.shaderManager = this.#disposables.keep(new ShaderManager(this.scene, aoTexture, gradientTexture, noiseTexture))
    this.setupCityFog()
    this.trees = this.#disposables.keep(
      new Trees(
        this.shaderManager.createTrunkShader(this.currentCity),
        this.shaderManager.createTreeShader(this.currentCity),
        isMobile() ? 4 : 12,
      ),
    )
    this.container.add(this.trees.container)
    if (!hasHills() && !cityManager.getFogSettings().adaptiveGroundFog?.enabled) {
      const material = this.shaderManager.createTerrainShader(this.currentCity)
      this.ground = this.#disposables.keep(new FlatGround(this.config, material))
      this.scene.add(this.ground.mesh)
    }
    this.tenants.moveIn(createTenants(this))
    this.container.add(this.tenants.container)
    await loadLandmarkWalls(this)
    this.landmarks.models.loadStaticModels()
  }

  // Streaming

  /** Creates and removes sections around the bird. Call it every tenth frame. `facing` is the direction of flight. */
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

  // Steps of loading a tile

  loadTreePositions(tile: string): Promise<TreeSpot[]> {
    return this.trees?.load(cityManager.getAssetPath('tiles', `optimized/${tile}_trees.json`)) ?? Promise.resolve([])
  }

  isTreeElement(object: Object3D): boolean {
    return isTreeElement(object)
  }

  removeGLTFDuplicates(root: Object3D): void {
    removeGLTFDuplicates(root)
  }

  /**
   * Gives the meshes of a tile the city's materials. With the key of the `tile`, its landmarks are added to those of
   * the other tiles, so that each is shown only once.
   */
  applyTileShaders(
    root: Object3D,
    heightmap: Heightmap | null = null,
    tile: string | null = null,
    section: string | null = null,
  ): void {
    applyCityMaterials(root, this, heightmap, section)
    if (tile) this.landmarks.add(root, tile)
  }

  renderShadows(): void {
    this.buildingShadowMap?.scheduleRender(this.scene, this.gridSections, this.config.tileSize)
  }

  // Every frame

  /** Advances everything that moves in the city by `dt` seconds. */
  updateShaderTime(dt: number, bird: Vector3 = this.camera.position): void {
    updateCityClock(this, dt, bird)
  }

  /** Raises the city by `offset` world units above its normal height, for a dive. */
  setSwoopOffset(offset: number): void {
    raiseCity(this, offset)
  }

  getBuildingForcefieldYOffset(): number {
    return this._swoopOffset
  }

  /**
   * Writes the solid shapes within `radius` of a position to `out`, in place of its old content. With a height `y` only
   * those that reach it, from `padBelow` below their bottom to `padAbove` above their top.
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

  /**
   * Height of the highest roof near a position. Always null without the setting `heightfieldEnabled`, which no city has
   * so far.
   */
  getBuildingCollisionHeightAt(x: number, z: number, around = 1): number | null {
    return this.walls.heightAt(x, z, around)
  }

  /** Stores the position of a landmark that was discovered in this game. */
  onLandmarkDiscovered({ x, z }: { x: number; z: number }): void {
    this.discoveredLandmarkPositions.push({ x, z })
  }

  // Roofs to sit on

  /**
   * The nearest roof within `radius` on which the bird can sit, or null. Every call returns the same object for a roof.
   */
  getNearestRoofAnchor(x: number, z: number, radius: number): RoofAnchor | null {
    const roof = this.rooftops?.nearest(x, z, radius) ?? null
    if (roof) roof.roofY = roof.ry + this.getRoofSwoopY()
    return roof
  }

  /** How far a dive has raised the roofs. */
  getRoofSwoopY(): number {
    return this._swoopOffset
  }

  async _loadRoofTotal(): Promise<void> {
    await this.rooftops?.count()
  }

  /** Number of roofs in the whole city, 0 until they are counted. */
  getTotalRoofs(): number {
    return this.rooftops?.total ?? 0
  }

  getRoofUnder(x: number, z: number, y: number, options?: RoofQuery): ReturnType<typeof getRoofUnder> {
    return getRoofUnder(this, x, z, y, options)
  }

  /** The last point of a roof in a direction, which must have the length 1. */
  findRoofEdge(x: number, z: number, roofY: number, dirX: number, dirZ: number): ReturnType<typeof findRoofEdge> {
    return findRoofEdge(this, x, z, roofY, dirX, dirZ)
  }

  /** Makes buildings near the camera of a perching bird partly transparent: 0 is off, 1 the full effect. */
  setPerchFade(amount: number): void {
    setPerchFade(this.container, amount)
  }

  // Appearance

  setupCityFog(): void {
    if (!this.shaderManager) return
    const { color, density } = this.shaderManager.getCityFogSettings(this.currentCity)
    const { fog } = this.scene
    if (isFogExp2(fog)) {
      fog.color.copy(color)
      fog.density = density
    } else this.scene.fog = new FogExp2(color, density)
  }

  /** Values from the tuning console, or null. */
  get shaderOverrides(): ShaderOverrides | null {
    return this.shaderManager?.shaderOverrides ?? null
  }

  /**
   * Applies values from the tuning console to all materials. Null resets new materials only; existing ones stay as they
   * are.
   */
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

  /** Uploads the shared textures again, after the WebGL context was lost. */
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
    this.#disposables.dispose()
    this.trees = this.ground = this.shaderManager = this.#textures = null
    setPlanReader(null)
    this.finalizeQueue.flush() // ends all waiting work, whose sections are gone
  }

  #viewpoint(): Viewpoint {
    const { x, z } = this.camera.getWorldDirection(this.#forward)
    const length = Math.hypot(x, z)
    const scale = length > 1e-6 ? 1 / length : 0
    return { gx: this.currentGridX, gz: this.currentGridZ, forwardX: scale * x, forwardZ: scale * z }
  }
}
