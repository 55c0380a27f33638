import { Color, MathUtils, PerspectiveCamera, Scene, Vector3, WebGLRenderer } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { BuildingShadowMap } from '@/render/BuildingShadowMap'
import { drawInScreenColors } from '@/render/screenColors'
import { CityGrid } from '@/world/CityGrid'
import type { CityGridOptions } from '@/world/tileSection'

/** Speed of the camera, world units per second: five times the bird's top speed. Shift triples it. */
const SPEED = 290

/** Directions of the keys: right, up, backward. */
const KEYS: Record<string, [x: number, y: number, z: number]> = {
  KeyW: [0, 0, -1],
  KeyS: [0, 0, 1],
  KeyA: [-1, 0, 0],
  KeyD: [1, 0, 0],
  KeyE: [0, 1, 0],
  KeyQ: [0, -1, 0],
}

/** Shows only the streamed city, through a camera that can be flown anywhere. */
export class FreeCamera {
  readonly renderer = new WebGLRenderer({ antialias: true })
  readonly scene = new Scene()
  readonly camera: PerspectiveCamera
  readonly shadows = new BuildingShadowMap(this.renderer)
  readonly cityGrid: CityGrid
  readonly #held = new Set<string>()
  readonly #facing = new Vector3()
  readonly #step = new Vector3()
  #frame = 0

  constructor(options: CityGridOptions) {
    const { FOV, NEAR, FAR } = GameConstants.CAMERA
    this.camera = new PerspectiveCamera(FOV, 1, NEAR, FAR)
    this.camera.rotation.order = 'YXZ'
    drawInScreenColors(this.renderer)
    this.cityGrid = new CityGrid(this.scene, this.camera, options)
    this.#listen()
  }

  async start(): Promise<void> {
    const { cityGrid, shadows } = this
    await cityGrid.initialize()
    cityGrid.buildingShadowMap = shadows
    cityGrid.shaderManager?.setShadowMap(shadows)
    this.scene.background = this.scene.fog?.color ?? new Color()
    this.#resize()
    document.body.style.margin = '0'
    document.body.append(this.renderer.domElement)
    let last = performance.now()
    this.renderer.setAnimationLoop(() => {
      const now = performance.now()
      this.update(Math.min((now - last) / 1000, GameConstants.PERFORMANCE.MAX_DELTA_TIME))
      last = now
      this.renderer.render(this.scene, this.camera)
    })
  }

  /**
   * Moves the camera to a position in world units. `turn` is degrees to the left of north, `tilt` degrees above the
   * horizon. Resolves when every tile is loaded.
   */
  place(x: number, y: number, z: number, turn = 0, tilt = 0): Promise<void> {
    this.camera.position.set(x, y, z)
    this.camera.rotation.set(MathUtils.degToRad(tilt), MathUtils.degToRad(turn), 0)
    this.#stream()
    return this.cityGrid.waitForInitialTiles(this.cityGrid.gridSections.size)
  }

  /** Draws one picture of a place when every tile is loaded, and returns what it cost. No further frame is drawn. */
  async still(x: number, y: number, z: number, turn = 0, tilt = 0) {
    const { renderer, scene, camera } = this
    renderer.setAnimationLoop(null) // without a graphics card each frame takes long
    await this.place(x, y, z, turn, tilt)
    // Shadows, names and lamps come a little later.
    const { finalizeQueue, tenants } = this.cityGrid
    for (let quiet = 0; quiet < 5; quiet = finalizeQueue.isEmpty && !tenants.busy ? quiet + 1 : 0)
      await new Promise((resolve) => setTimeout(resolve, 50))
    renderer.render(scene, camera)
    const { info } = renderer
    const { calls, triangles } = info.render
    return { calls, triangles, ...info.memory, programs: info.programs?.length }
  }

  /** Whether every tile is loaded. */
  get complete(): boolean {
    return [...this.cityGrid.gridSections.values()].every(({ loaded }) => loaded)
  }

  update(dt: number): void {
    this.#step.set(0, 0, 0)
    for (const key of this.#held) if (KEYS[key]) this.#step.add(this.#facing.fromArray(KEYS[key]))
    const speed = this.#held.has('ShiftLeft') ? 3 * SPEED : SPEED
    this.camera.position.add(this.#step.applyQuaternion(this.camera.quaternion).multiplyScalar(speed * dt))
    if (this.#frame++ % 10 === 0) this.#stream()
    this.cityGrid.updateShaderTime(dt)
  }

  #stream(): void {
    this.cityGrid.updateWithFacingDirection(this.camera.position, this.camera.getWorldDirection(this.#facing))
  }

  #listen(): void {
    addEventListener('resize', () => this.#resize())
    addEventListener('keydown', ({ code }) => this.#held.add(code))
    addEventListener('keyup', ({ code }) => this.#held.delete(code))
    addEventListener('blur', () => this.#held.clear())
    addEventListener('pointermove', ({ buttons, movementX, movementY }) => {
      if (!buttons) return
      const { rotation } = this.camera
      rotation.y += 0.003 * movementX
      rotation.x = MathUtils.clamp(rotation.x + 0.003 * movementY, -Math.PI / 2, Math.PI / 2)
    })
  }

  #resize(): void {
    this.renderer.setSize(innerWidth, innerHeight)
    this.camera.aspect = innerWidth / innerHeight
    this.camera.updateProjectionMatrix()
  }
}
