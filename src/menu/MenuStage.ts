import '@/render/versionedLoaders'
import {
  AmbientLight,
  DirectionalLight,
  Fog,
  LinearSRGBColorSpace,
  PerspectiveCamera,
  Raycaster,
  Scene,
  Vector2,
  WebGLRenderer,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { desktopShell } from '@/host/desktopShell'
import { discardRenderer, screenPixelRatio } from '@/render/canvas'
import { shapeOf } from '@/render/models'
import { createFlocks } from './birds/createFlocks'
import { fitCamera, glideCamera, isPortrait } from './camera'
import { type Cityscape, createCityscape } from './city/createCityscape'
import { createClouds } from './clouds/createClouds'
import { paintPuffs } from './clouds/paintPuffs'
import { loadCity, loadModel } from './models'
import { MENU_PALETTE_COMPLETED, MENU_PALETTE_DEFAULT } from './palettes'
import { MENU_PARAMS, type MenuParams } from './params'
import { MenuPicture } from './picture/MenuPicture'
import { warmUp } from './picture/warmUp'
import type { Scenery, Turn } from './scenery'
import { createStreetlights } from './scenery/createStreetlights'
import { createTree } from './scenery/createTree'
import type { MenuEntry } from './signs/MenuEntry'
import { type Pointed, Signposts } from './signs/Signposts'
import { createSky } from './sky/createSky'
import { createTelephoneWires } from './wires/createTelephoneWires'

/** Longest time by which a frame advances the scene, s. So the scene stands still while the page is hidden. */
const LONGEST_STEP = 0.1

/** The title scene behind the start menu. It fills its container. Vue does not track what is in it. */
export class MenuStage {
  readonly params: MenuParams
  readonly camera = new PerspectiveCamera(1, 1, 0.1, 500)
  readonly scene = new Scene()
  readonly renderer: WebGLRenderer
  readonly signposts: Signposts
  readonly #disposables = new Belongings()
  readonly #leaving = this.#disposables.signal
  readonly #picture: MenuPicture
  readonly #sky
  readonly #lights = { ambient: new AmbientLight(0x88aacc), directional: new DirectionalLight(0xfffaf0) }
  readonly #fog = new Fog(0, 20, 80)
  readonly #raycaster = new Raycaster()
  /** The pieces of the scene in the order of their updates. They are drawn by depth and `renderOrder`. */
  #scenery: readonly Scenery[] = []
  #city: Cityscape | undefined
  /** Size of the container to which the scene was last fitted, in CSS pixels. */
  readonly #fitted = new Vector2()
  #frame = 0
  #time = 0
  #lastFrame: number | undefined

  /** Throws if the browser has no WebGL. */
  constructor(
    readonly container: HTMLElement,
    isColorMode: boolean,
  ) {
    this.params = { ...MENU_PARAMS, ...(isColorMode && MENU_PALETTE_COMPLETED), isColorMode }
    this.renderer = createRenderer()
    this.#disposables.onDispose(() => discardRenderer(this.renderer))
    container.append(this.renderer.domElement)
    this.#picture = this.#disposables.keep(new MenuPicture(this.renderer, this.params))
    this.#sky = createSky(this.params)
    this.signposts = new Signposts(this.params, this.camera, this.#turn)
    this.scene.fog = this.#fog
    const fill = new DirectionalLight(0xffeedd, 0.5)
    fill.position.set(-5, 3, 2)
    for (const light of [this.#lights.ambient, this.#lights.directional, fill]) {
      light.layers.enableAll()
      this.scene.add(light)
    }
    this.#light()
    this.#fit()
  }

  /** Loads the scene and draws it for the first time. The work is done in steps between which the page can respond. */
  async build(entries: readonly MenuEntry[]): Promise<void> {
    const { params, camera, signposts } = this
    const turn = this.#turn
    const [city, ...others] = await Promise.all([
      loadCity().then((tile) => createCityscape(tile, params, turn)),
      this.#sky,
      signposts.write(entries).then(() => signposts),
      paintPuffs(turn).then((puffs) => createClouds(puffs, params, camera)),
      loadModel('untitled2').then((model) => createFlocks(shapeOf(model))),
      loadModel('pigeon_still').then((model) => createTelephoneWires(params, shapeOf(model))),
      createStreetlights(params, camera.position),
      loadModel('tree').then((model) => model && createTree(model, params)),
    ])
    this.#city = city
    this.#scenery = [city, ...others].filter((piece) => piece !== null)
    for (const piece of this.#scenery) this.scene.add(this.#disposables.keep(piece).object)
    await warmUp(this.renderer, this.scene, camera, turn)
    this.#picture.draw(this.scene, camera, city)
    await turn()
    this.#animate(performance.now())
    this.#disposables.onDispose(() => cancelAnimationFrame(this.#frame))
  }

  applyColorMode(isOn: boolean): void {
    Object.assign(this.params, isOn ? MENU_PALETTE_COMPLETED : MENU_PALETTE_DEFAULT, { isColorMode: isOn })
    this.refresh()
  }

  /** Applies changed parameters. */
  refresh(): void {
    this.#light()
    this.#fit()
    for (const piece of this.#scenery) piece.refresh?.()
  }

  /** The board at this position on the page. */
  pick(clientX: number, clientY: number): Pointed | null {
    const { left, top, width, height } = this.container.getBoundingClientRect()
    const place = new Vector2(((clientX - left) / width) * 2 - 1, 1 - ((clientY - top) / height) * 2)
    this.#raycaster.setFromCamera(place, this.camera)
    return this.signposts.pick(this.#raycaster)
  }

  dispose(): void {
    this.#disposables.dispose()
  }

  readonly #turn: Turn = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    this.#leaving.throwIfAborted()
  }

  #light(): void {
    const { params } = this
    const { ambient, directional } = this.#lights
    ambient.intensity = params.ambientIntensity
    directional.intensity = params.directionalIntensity
    directional.position.set(params.directionalX, params.directionalY, params.directionalZ)
    this.#fog.color.set(params.skyMidColor)
  }

  #fit(): void {
    const { clientWidth, clientHeight } = this.container
    this.#fitted.set(clientWidth, clientHeight)
    const [width, height] = [Math.max(1, clientWidth), Math.max(1, clientHeight)]
    const ratio = screenPixelRatio()
    this.renderer.setPixelRatio(ratio)
    this.renderer.setSize(width, height, false)
    fitCamera(this.camera, width / height, this.params)
    this.#picture.fit()
    this.#sky.fit(Math.round(width * ratio), Math.round(height * ratio))
    this.signposts.fit(isPortrait(width / height))
  }

  readonly #animate = (now: number): void => {
    this.#frame = requestAnimationFrame(this.#animate)
    const dt = Math.min(LONGEST_STEP, (now - (this.#lastFrame ?? now)) / 1000)
    this.#lastFrame = now
    this.#time += dt
    const { clientWidth, clientHeight } = this.container
    const isFitted = clientWidth === this.#fitted.x && clientHeight === this.#fitted.y
    if (!isFitted) this.#fit() // right before the canvas is drawn, because a new size empties it
    glideCamera(this.camera, this.#time, this.params)
    for (const piece of this.#scenery) piece.update?.(this.#time, dt)
    this.#picture.draw(this.scene, this.camera, this.#city as Cityscape)
  }
}

function createRenderer(): WebGLRenderer {
  const shell = desktopShell()
  try {
    const renderer = new WebGLRenderer({ powerPreference: 'high-performance' })
    renderer.outputColorSpace = LinearSRGBColorSpace
    const gl = renderer.getContext()
    const [name, vendor, version] = [gl.RENDERER, gl.VENDOR, gl.VERSION].map((what) => gl.getParameter(what))
    shell?.reportStartupMilestone?.('webgl-created', { renderer: name, vendor, version })
    return renderer
  } catch (error) {
    const { message, stack = '' } = error instanceof Error ? error : { message: String(error) }
    shell?.reportRendererError?.('webgl-create-failed', { message, stack })
    throw error
  }
}
