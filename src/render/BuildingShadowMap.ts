import {
  Box2,
  Color,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  OrthographicCamera,
  PlaneGeometry,
  Scene,
  type Texture,
  Vector2,
  Vector4,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { SHADOW_LAYER } from '@/core/renderLayers'
import fragmentShader from './buildingShadowBlur.frag.glsl?raw'
import { createScreenMaterial } from './screenMaterial'

/** Width and height of the shadow map in pixels. */
const SHADOW_MAP_SIZE = 512
/** Distance between two samples of the blur, in texels. */
const SHADOW_BLUR_STEP = 0.5
const SHADOW_RENDER_DEBOUNCE_MS = 100

/** The tiles of the city by their key "gx,gz". */
export type ShadowSections = ReadonlyMap<string, { readonly loaded: boolean; readonly container: Object3D | null }>
type RenderArgs = [scene: Scene, gridSections: ShadowSections, tileSize: number]

/**
 * A texture with the footprints of all loaded buildings, white on black and blurred, as seen from straight above. The
 * ground reads it for soft shadows. It is drawn again after tiles were loaded or removed, outside the frame loop.
 */
export class BuildingShadowMap {
  enabled = true
  /** Looks straight down. The top of its picture is north, which is negative z. */
  readonly shadowCamera = new OrthographicCamera(-1, 1, 1, -1, 1, 800)
  /** The area that the texture covers: centre x, centre z, half width, half depth. The vector is updated in place. */
  readonly shadowBounds = new Vector4(0, 0, 1, 1)
  readonly rtA: WebGLRenderTarget
  readonly rtB: WebGLRenderTarget
  _pendingRenderArgs: RenderArgs | null = null
  _debounceTimer: ReturnType<typeof setTimeout> | undefined
  /** Whether the render targets are shrunk to one pixel until the next render, to free memory. */
  _rtReleased = false

  readonly #disposables = new Belongings()
  /** Draws buildings plain white, also faces that are seen from behind. */
  readonly #white = this.#disposables.keep(new MeshBasicMaterial({ fog: false, side: DoubleSide }))
  readonly #blur = this.#disposables.keep(
    createScreenMaterial(fragmentShader, { tInput: { value: null }, stride: { value: new Vector2() } }),
  )
  readonly #postScene = new Scene()
  readonly #postCamera = new OrthographicCamera(-1, 1, 1, -1, 0, 1)
  readonly #savedClearColor = new Color()

  readonly #uploadScene = new Scene()
  readonly #wholeWorld = new OrthographicCamera(-1e6, 1e6, 1e6, -1e6, -1e6, 1e6)

  constructor(readonly renderer: WebGLRenderer) {
    this.rtA = this.#disposables.keep(new WebGLRenderTarget(SHADOW_MAP_SIZE, SHADOW_MAP_SIZE))
    this.rtB = this.#disposables.keep(new WebGLRenderTarget(SHADOW_MAP_SIZE, SHADOW_MAP_SIZE, { depthBuffer: false }))
    this.shadowCamera.rotation.x = -Math.PI / 2
    this.shadowCamera.layers.set(SHADOW_LAYER)
    this.#wholeWorld.layers.enableAll()
    this.#uploadScene.overrideMaterial = this.#white
    this.#uploadScene.matrixWorldAutoUpdate = false
    const quad = new Mesh(this.#disposables.keep(new PlaneGeometry(2, 2)), this.#blur)
    quad.frustumCulled = false
    this.#postScene.add(quad)
    this.#disposables.onDispose(() => this.#forgetPending())
  }

  /** The shadow texture. The object stays the same as long as the map exists. */
  get texture(): Texture {
    return this.rtA.texture
  }

  /** The area that the texture covers, see `shadowBounds`. */
  get bounds(): Vector4 {
    return this.shadowBounds
  }

  /** Switches the map on or off. After switching it on, call `scheduleRender`: it doesn't draw by itself. */
  setEnabled(on: boolean): void {
    this.enabled = on
    if (!on) this.#forgetPending()
  }

  /** Draws the map 100 ms after the last call, so that a group of new tiles causes only one render. */
  scheduleRender(...args: RenderArgs): void {
    if (!this.enabled) return
    clearTimeout(this._debounceTimer)
    this._pendingRenderArgs = args
    this._debounceTimer = setTimeout(() => {
      this.#forgetPending()
      this.render(...args)
    }, SHADOW_RENDER_DEBOUNCE_MS)
  }

  render(scene: Scene, gridSections: ShadowSections, tileSize: number): void {
    if (!this.enabled) return
    if (this._rtReleased) this.#resize(SHADOW_MAP_SIZE)
    if (!this.#frameLoadedSections(gridSections, tileSize)) return

    const { renderer, rtA, rtB } = this
    const { overrideMaterial, background } = scene
    const target = renderer.getRenderTarget()
    const clearAlpha = renderer.getClearAlpha()
    renderer.getClearColor(this.#savedClearColor)

    scene.overrideMaterial = this.#white
    scene.background = null
    renderer.setClearColor(0x000000, 1)
    renderer.setRenderTarget(rtA)
    renderer.clear()
    renderer.render(scene, this.shadowCamera)
    scene.overrideMaterial = overrideMaterial
    scene.background = background

    const stride = SHADOW_BLUR_STEP / SHADOW_MAP_SIZE
    this.#renderPost(rtA, rtB, stride, 0)
    this.#renderPost(rtB, rtA, 0, stride)

    renderer.setRenderTarget(target)
    renderer.setClearColor(this.#savedClearColor, clearAlpha)
  }

  /**
   * Uploads a new tile to the graphics card, in a task of its own. Otherwise the next render of the map would upload
   * all new tiles within a single frame.
   */
  uploadTile(tile: Object3D): void {
    const { renderer } = this
    const target = renderer.getRenderTarget()
    this.#uploadScene.children = [tile] // set directly, since `add` would take the tile away from its parent
    renderer.setRenderTarget(this.rtB)
    renderer.render(this.#uploadScene, this.#wholeWorld)
    renderer.setRenderTarget(target)
    this.#uploadScene.children = []
  }

  /** Frees the texture's memory until the next render. */
  releaseRenderTargets(): void {
    this.#forgetPending()
    this.#resize(1)
  }

  dispose(): void {
    this.#disposables.dispose()
  }

  /** Points the camera at the area of all loaded tiles. Returns false when there are none. */
  #frameLoadedSections(gridSections: ShadowSections, tileSize: number): boolean {
    const area = new Box2()
    for (const [key, { loaded, container }] of gridSections) {
      if (!loaded || !container) continue
      const corner = new Vector2(...(key.split(',').map(Number) as [number, number]))
      area.expandByPoint(corner).expandByPoint(corner.addScalar(1))
    }
    if (area.isEmpty()) return false
    const center = area.getCenter(new Vector2()).multiplyScalar(tileSize)
    const half = area.getSize(new Vector2()).multiplyScalar(tileSize / 2)
    const camera = this.shadowCamera
    Object.assign(camera, { left: -half.x, right: half.x, top: half.y, bottom: -half.y })
    camera.updateProjectionMatrix()
    camera.position.set(center.x, 400, center.y)
    camera.updateMatrixWorld()
    this.shadowBounds.set(center.x, center.y, half.x, half.y)
    return true
  }

  #renderPost(from: WebGLRenderTarget, to: WebGLRenderTarget, strideX: number, strideY: number): void {
    this.#blur.uniforms.tInput.value = from.texture
    this.#blur.uniforms.stride.value.set(strideX, strideY)
    this.renderer.setRenderTarget(to)
    this.renderer.render(this.#postScene, this.#postCamera)
  }

  #forgetPending(): void {
    clearTimeout(this._debounceTimer)
    this._debounceTimer = undefined
    this._pendingRenderArgs = null
  }

  #resize(size: number): void {
    this._rtReleased = size === 1
    this.rtA.setSize(size, size)
    this.rtB.setSize(size, size)
  }
}
