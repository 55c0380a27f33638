/*
 * Sets up a generated city with a renderer, camera and shadow map, and draws it from any chosen
 * place. The constructor chooses seed and colours, `open` builds the sections in the middle and
 * waits for them, and `view` draws one picture. `open` has to finish before `view` shows a
 * complete city. The last view is remembered, so later calls name only what changes.
 */
import { Color, FogExp2, LinearSRGBColorSpace, MathUtils, PerspectiveCamera, Scene, WebGLRenderer } from 'three'
import { cityManager } from '@/core/CityManager'
import { getCityConfig } from '@/core/cities'
import { GameConstants } from '@/core/GameConstants'
import { setupProceduralCity } from '@/procgen/runtime'
import { BuildingShadowMap } from '@/render/BuildingShadowMap'
import { CityGrid } from '@/world/CityGrid'

/**
 * The ground's height in the scene. Heights of the view are counted from here, so 430 puts the
 * camera at 130.
 */
const GROUND = -300

/** Where to look from: metres above the ground, and degrees. */
const START = { x: 0, z: 0, height: 430, heading: 30, pitch: -22, roll: 0, fog: 0.0015, time: 0 }

/** The streamed city by itself, as the game shows it from behind the bird. */
export class CityYard {
  /**
   * The buffer is preserved so that the canvas can still be read after the picture was shown.
   */
  readonly renderer = new WebGLRenderer({ precision: 'mediump', preserveDrawingBuffer: true })
  readonly camera = new PerspectiveCamera(
    GameConstants.CAMERA.FOV,
    innerWidth / innerHeight,
    GameConstants.CAMERA.NEAR,
    GameConstants.CAMERA.FAR,
  )
  readonly scene = new Scene()
  /**
   * Fields are set in the order they are written, so the renderer has to stand above this.
   */
  readonly shadows = new BuildingShadowMap(this.renderer)
  readonly city: CityGrid
  readonly #view = { ...START }

  constructor(look: string, seed: number) {
    setupProceduralCity(seed)
    cityManager.setCurrentCity('procedural')
    // Has to follow `setCurrentCity`, since it changes the config of the city that is current.
    cityManager.getCurrentConfig().visuals = getCityConfig(look).visuals

    // The game draws into a target first, where colours stay as the shaders write them.
    this.renderer.outputColorSpace = LinearSRGBColorSpace
    this.renderer.setSize(innerWidth, innerHeight)
    document.body.append(this.renderer.domElement)

    const { osm, world } = cityManager.getCurrentConfig()
    // The bounds include both ends: from 3 to 6 there are 6 - 3 + 1 = 4 tiles.
    const { baseTile, tileBounds, zoomLevel } = osm
    this.city = new CityGrid(this.scene, this.camera, {
      zoom: zoomLevel,
      baseTileX: baseTile.x,
      baseTileY: baseTile.y,
      tilesX: tileBounds.maxX - tileBounds.minX + 1,
      tilesY: tileBounds.maxY - tileBounds.minY + 1,
      tileSize: world.tileSize,
    })
    Object.assign(this.#view, world.center)
  }

  /** Builds the middle of the city. */
  async open(): Promise<void> {
    const { city, shadows, scene } = this
    await city.initialize()
    city.shaderManager?.setShadowMap(shadows)

    const { tilesX, tilesY, tileSize } = city.config
    const [middleX, middleZ] = [Math.floor(tilesX / 2), Math.floor(tilesY / 2)]
    // Four by four sections around the middle: with 10 tiles across, 3 to 6.
    for (let gx = middleX - 2; gx <= middleX + 1; gx++) {
      for (let gz = middleZ - 2; gz <= middleZ + 1; gz++) city.createGridSection(gx, gz)
    }
    const loading = () => [...city.gridSections.values()].some(({ loaded }) => !loaded)
    while (loading()) await new Promise(requestAnimationFrame)
    // Only now, when all sections are loaded, can the shadows include all their buildings.
    shadows.render(scene, city.gridSections, tileSize)
  }

  /** Keeps what is not given from the last view. */
  view(changes: Partial<typeof START>) {
    const { x, z, height, heading, pitch, roll, fog, time } = Object.assign(this.#view, changes)
    const { camera, renderer, scene, city } = this
    const { r, g, b } = cityManager.getFogSettings().color
    // Brightens the fog's colour a little: 0.5 becomes about 0.53. Background and fog share the
    // result, so distant buildings fade into the sky.
    const air = new Color(r ** (1 / 1.1), g ** (1 / 1.1), b ** (1 / 1.1))
    scene.background = air
    scene.fog = new FogExp2(0, fog)
    scene.fog.color.copy(air)

    // A heading grows clockwise, a rotation about y the other way. So 90 looks towards positive x.
    const radians = [pitch, -heading, roll].map(MathUtils.degToRad)
    camera.position.set(x, GROUND + height, z)
    // In this order the camera turns first and then tilts, so the horizon stays level without
    // roll.
    camera.rotation.set(radians[0], radians[1], radians[2], 'YXZ')
    // Passes the difference from the shaders' present time, not the time itself.
    city.updateShaderTime(time - (city.shaderManager?.time ?? 0))
    renderer.info.reset()
    renderer.render(scene, camera)
    const { calls, triangles } = renderer.info.render
    return { calls, triangles, programs: renderer.info.programs?.length }
  }
}
