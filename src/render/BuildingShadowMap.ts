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

/** Pixels along an edge. */
const SHADOW_MAP_SIZE = 512
/** Texels between the taps of the blur. */
const SHADOW_BLUR_STEP = 0.5
const SHADOW_RENDER_DEBOUNCE_MS = 100

/** Live tiles of the city by "gx,gz". */
export type ShadowSections = ReadonlyMap<string, { readonly loaded: boolean; readonly container: Object3D | null }>
type RenderArgs = [scene: Scene, gridSections: ShadowSections, tileSize: number]

/**
 * The footprints of all buildings in view, white on black and blurred, as seen from straight above. The ground reads it
 * for soft shadows. It is drawn again when tiles have come or gone, never in a frame.
 */
export class BuildingShadowMap {
  enabled = true
  /** Looks straight down; the top of its picture is north, towards negative z. */
  readonly shadowCamera = new OrthographicCamera(-1, 1, 1, -1, 1, 800)
  /** Centre x and z, half width and half depth of what was drawn last. Written in place. */
  readonly shadowBounds = new Vector4(0, 0, 1, 1)
  readonly rtA: WebGLRenderTarget
  readonly rtB: WebGLRenderTarget
  _pendingRenderArgs: RenderArgs | null = null
  _debounceTimer: ReturnType<typeof setTimeout> | undefined
  /** The targets are one pixel small until the next render. */
  _rtReleased = false

  readonly #mine = new Belongings()
  /** Any face of a building makes it white from above. */
  readonly #white = this.#mine.keep(new MeshBasicMaterial({ fog: false, side: DoubleSide }))
  readonly #blur = this.#mine.keep(
    createScreenMaterial(fragmentShader, { tInput: { value: null }, stride: { value: new Vector2() } }),
  )
  readonly #postScene = new Scene()
  readonly #postCamera = new OrthographicCamera(-1, 1, 1, -1, 0, 1)
  readonly #savedClearColor = new Color()

  readonly #newcomer = new Scene()
  readonly #wholeWorld = new OrthographicCamera(-1e6, 1e6, 1e6, -1e6, -1e6, 1e6)

  constructor(readonly renderer: WebGLRenderer) {
    this.rtA = this.#mine.keep(new WebGLRenderTarget(SHADOW_MAP_SIZE, SHADOW_MAP_SIZE))
    this.rtB = this.#mine.keep(new WebGLRenderTarget(SHADOW_MAP_SIZE, SHADOW_MAP_SIZE, { depthBuffer: false }))
    this.shadowCamera.rotation.x = -Math.PI / 2
    this.shadowCamera.layers.set(SHADOW_LAYER)
    this.#wholeWorld.layers.enableAll()
    this.#newcomer.overrideMaterial = this.#white
    this.#newcomer.matrixWorldAutoUpdate = false
    const quad = new Mesh(this.#mine.keep(new PlaneGeometry(2, 2)), this.#blur)
    quad.frustumCulled = false
    this.#postScene.add(quad)
    this.#mine.onDispose(() => this.#forgetPending())
  }

  /** The same objects for the map's whole life. */
  get texture(): Texture {
    return this.rtA.texture
  }

  get bounds(): Vector4 {
    return this.shadowBounds
  }

  /** Whoever switches it on asks for a picture too. */
  setEnabled(on: boolean): void {
    this.enabled = on
    if (!on) this.#forgetPending()
  }

  /** Draws once the calls have paused for a moment. */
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
   * Hands a new tile to the graphics card, in a piece of work of its own. The map would else bring all that have come since
   * it was drawn last, in a single frame.
   */
  takeIn(tile: Object3D): void {
    const { renderer } = this
    const target = renderer.getRenderTarget()
    this.#newcomer.children = [tile] // it stays where it is
    renderer.setRenderTarget(this.rtB)
    renderer.render(this.#newcomer, this.#wholeWorld)
    renderer.setRenderTarget(target)
    this.#newcomer.children = []
  }

  /** Gives the memory back until the next render. */
  releaseRenderTargets(): void {
    this.#forgetPending()
    this.#resize(1)
  }

  dispose(): void {
    this.#mine.dispose()
  }

  /** False when there is nothing to see. */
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
