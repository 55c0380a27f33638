import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  CircleGeometry,
  FogExp2,
  Group,
  MathUtils,
  Mesh,
  Scene,
  type ShaderMaterial,
} from 'three'
import { OrbitControls } from 'three/addons/controls/OrbitControls.js'
import { CSS2DRenderer } from 'three/addons/renderers/CSS2DRenderer.js'
import { cityManager } from '@/core/CityManager'
import { GameConstants } from '@/core/GameConstants'
import { createCamera, createRenderer } from '@/game/stage'
import type { Geometry } from '@/procgen/meshes/GeometryAccumulator'
import { ShaderManager } from '@/render/city/ShaderManager'
import { PostProcessingManager } from '@/render/post/PostProcessingManager'
import { sculptureMaterial } from '@/world/landmarks/LandmarkModels'
import { ownCopy } from '@/world/presentation/meshLook'
import { createSurfaceTextures } from '@/world/tiles/surfaceTextures'
import type { SketchLandmark } from '../../../assets/cities/landmarks'
import { createRuler } from './ruler'

/** First direction of view: degrees to the right of the landmark's front, and above the ground. */
const FIRST_LOOK = { aside: 35, above: 12 }
/** Greatest distance of the first view, metres. From farther away fog hides the landmark. */
const FARTHEST = 1500

/** Shows a landmark of the current city, alone on the ground, in the light, fog and colours of the game. */
export class Turntable {
  readonly renderer = createRenderer()
  readonly camera = createCamera()
  readonly scene = new Scene()
  readonly picture = new PostProcessingManager(this.renderer, this.scene, this.camera)
  /** Draws the numbers of the ruler over the picture. */
  readonly marks = new CSS2DRenderer()
  readonly controls = new OrbitControls(this.camera, this.marks.domElement)
  readonly #shaders: ShaderManager
  readonly #site = new Group()
  readonly #landmark = new Mesh<BufferGeometry, ShaderMaterial>()
  readonly #water: Mesh<BufferGeometry, ShaderMaterial>
  #ruler: Group | null = null

  constructor() {
    const city = cityManager.currentCity
    const { aoTexture, gradientTexture, noiseTexture } = createSurfaceTextures(city)
    this.#shaders = new ShaderManager(this.scene, aoTexture, gradientTexture, noiseTexture)
    this.#shaders.setGroundShadowsEnabled(false)
    const { color, density } = this.#shaders.getCityFogSettings(city)
    this.scene.background = color
    this.scene.fog = new FogExp2(color, density)
    const ground = new CircleGeometry(GameConstants.CAMERA.FAR, 64).rotateX(-Math.PI / 2).translate(0, -0.3, 0)
    this.#water = new Mesh(new BufferGeometry(), this.#shaders.createWaterShader(city))
    this.#water.position.y = 0.5 // in the city it lies below the ground, which has no holes here
    this.#site.add(this.#landmark, this.#water, new Mesh(ground, this.#shaders.createTerrainShader(city)))
    // The middle of the city, from where no edge of the world is visible, at the height on which all tiles stand.
    const { x, z } = cityManager.getCurrentConfig().world.center
    this.#site.position.set(x, 2 * GameConstants.SCENE.GROUND_LEVEL_OFFSET, z)
    this.scene.add(this.#site)
    this.picture.applyCityVisuals()

    this.controls.autoRotate = true
    this.controls.enablePan = false
    this.controls.maxPolarAngle = MathUtils.degToRad(89)
    this.marks.domElement.style.cssText = 'position: absolute; top: 0'
    document.body.append(this.renderer.domElement, this.marks.domElement)
    this.#resize()
    addEventListener('resize', () => this.#resize())
    this.renderer.setAnimationLoop((time) => this.#draw(time / 1000))
  }

  /**
   * Shows a landmark, and the water in its basins, instead of the one before. The camera stays where it is, except for
   * the first.
   */
  show(landmark: SketchLandmark, shape: Geometry, water: Geometry | null): void {
    this.#landmark.geometry.dispose()
    this.#landmark.geometry = toBuffers(shape)
    this.#water.geometry.dispose()
    this.#water.visible = water !== null
    if (water) this.#water.geometry = toBuffers(water)
    this.#landmark.updateWorldMatrix(true, false)
    this.#landmark.material = this.#materialFor(landmark.key)

    const { min, max } = new Box3().setFromObject(this.#landmark)
    const reach = Math.hypot(max.x - min.x, max.z - min.z) / 2
    const isFirst = !this.#ruler
    this.#ruler?.clear() // also removes its numbers from the page
    this.#ruler = createRuler(landmark.height, 1.1 * reach)
    this.#site.add(this.#ruler)
    if (isFirst) this.#lookAt(landmark, reach)
  }

  /** The material that a landmark has in the game: some are models of their own and look like sculptures. */
  #materialFor(key: string): ShaderMaterial {
    const { customModels = {}, staticModels = [] } = cityManager.getCurrentConfig()
    const model = staticModels.find(({ osmRef, name }) => key === (osmRef ?? `custom/${name}`))
    const shared = this.#shaders.getShaderForMaterial('generic', 'landmark', cityManager.currentCity)
    if (model || key in customModels) return sculptureMaterial(this.#landmark, shared, model ?? { osmRef: key })
    const material = ownCopy(shared)
    material.uniforms.landmarkBoost.value = 1
    return material
  }

  /** Places the camera so that it sees the whole landmark, from a little to the side of its front. */
  #lookAt({ heading, height }: SketchLandmark, reach: number): void {
    const { controls, camera } = this
    const { degToRad } = MathUtils
    const away = Math.hypot(height / 2, reach) / Math.sin(degToRad(camera.fov / 2))
    const around = degToRad(180 - heading - FIRST_LOOK.aside)
    controls.target.copy(this.#site.position).y += height / 2
    camera.position
      .setFromSphericalCoords(Math.min(away, FARTHEST), degToRad(90 - FIRST_LOOK.above), around)
      .add(controls.target)
  }

  #draw(time: number): void {
    const { controls, marks, scene, camera } = this
    controls.update()
    this.#ruler?.rotation.set(0, controls.getAzimuthalAngle(), 0)
    this.#landmark.material.uniforms.time.value = time
    this.picture.render()
    marks.render(scene, camera)
  }

  #resize(): void {
    this.renderer.setSize(innerWidth, innerHeight)
    this.marks.setSize(innerWidth, innerHeight)
    this.camera.aspect = innerWidth / innerHeight
    this.camera.updateProjectionMatrix()
    this.picture.setSize(innerWidth, innerHeight)
  }
}

function toBuffers({ position, normal, uv, uv1, index }: Geometry): BufferGeometry {
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setAttribute('normal', new BufferAttribute(normal, 3))
    .setAttribute('uv', new BufferAttribute(uv, 2))
    .setIndex(new BufferAttribute(index, 1))
  return uv1 ? geometry.setAttribute('uv1', new BufferAttribute(uv1, 2)) : geometry
}
