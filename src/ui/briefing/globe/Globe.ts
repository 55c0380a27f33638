import {
  BufferAttribute,
  BufferGeometry,
  CatmullRomCurve3,
  CircleGeometry,
  DoubleSide,
  Group,
  LineBasicMaterial,
  LineSegments,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  Quaternion,
  Scene,
  SphereGeometry,
  TubeGeometry,
  Vector3,
  WebGLRenderer,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { cityConfigs, getCityIds } from '@/core/cities'
import type { CityId } from '@/core/cities/types'
import { isMobile } from '@/core/device/DevicePerformance'
import { fileAddress } from '@/core/fileAddress'
import { easeInOutCubic } from '@/core/maths'
import { HAND_OVER, type PigeonScreenPose } from '@/ui/intro/screenPose'
import { CAMERA_DISTANCE, FIELD_OF_VIEW, type Goal, hover } from './hoveringBird'
import { landSegments, latLonToVector3 } from './landOutline'

const REST_SCALE = 1.15
const NEAR_SCALE = 3.5
const OUTLINE_RADIUS = 1.07

// Times in seconds, and the speed of the idle spin in radians per second.
const TURN_TIME = 1.5
const FLY_IN_TIME = 1.2
const REST_AFTER_TURN = 0.5
const IDLE_SPIN = 0.02

const TOWARDS_VIEWER = new Vector3(0, 0, 1)
const POLES = new Vector3(0, 1, 0)
const SIDEWAYS = new Vector3(1, 0, 0)

/** The globe of the briefing. It turns the chosen city to the viewer, and zooms in when a game begins. */
export class Globe {
  /** Called in every frame with the pose of the bird in front of the globe, once `birdSize` is set. */
  onBird: ((pose: PigeonScreenPose) => void) | null = null
  /** Longest side of the bird's model, in the model's own units. 0 until the model has loaded. */
  birdSize = 0

  readonly ball = new Group()
  readonly #disposables = new Belongings()
  readonly #scene = new Scene()
  readonly #camera = new PerspectiveCamera(FIELD_OF_VIEW, 1, 0.1, 100)
  readonly #renderer: WebGLRenderer
  readonly #sea = this.#disposables.keep(new MeshBasicMaterial({ side: DoubleSide }))
  readonly #ink = this.#disposables.keep(new MeshBasicMaterial())
  readonly #outline: Mesh
  readonly #land = new Group()
  readonly #markers = new Map<CityId, Mesh>()

  #city: CityId = 'london'
  readonly #from = new Quaternion()
  readonly #to = new Quaternion()
  readonly #facing = new Quaternion()
  readonly #spin = new Quaternion()
  #turned = Number.POSITIVE_INFINITY
  #turnTime = TURN_TIME
  #idleAngle = 0
  /** Seconds since the zoom towards the city began. Infinite while there is none. */
  #flown = Number.POSITIVE_INFINITY
  #goal: Goal = HAND_OVER

  #frame = 0
  #seconds = 0
  #lastFrame: number | undefined
  /** Side of the square canvas, in CSS pixels. */
  #side = 0
  #place = new DOMRect()
  readonly #pose: PigeonScreenPose = { x: 0, y: 0, sizePx: 0, bank: 0, pitch: 0, opacity: 1 }

  /** Adds a square canvas, as large as fits into the container. Throws where there is no WebGL. */
  constructor(
    readonly container: HTMLElement,
    city: CityId,
    /**
     * Whether the player wants less motion. The globe then shows a city without turning to it, and neither spins nor
     * zooms.
     */
    readonly isCalm: boolean,
  ) {
    this.#renderer = new WebGLRenderer({ antialias: true, alpha: true })
    this.#disposables.onDispose(() => this.#discardRenderer())
    this.#renderer.setPixelRatio(Math.min(devicePixelRatio || 1, isMobile() ? 1.5 : 2))
    this.#renderer.setClearColor('black', 0)
    container.append(this.#renderer.domElement)
    this.#camera.position.z = CAMERA_DISTANCE
    this.#outline = this.#drawOutline()
    this.ball.add(this.#drawSea(), this.#land)
    this.#scene.add(this.ball, this.#outline)
    this.#markCities()
    void this.#drawLand()

    this.face(city)
    this.#turned = Number.POSITIVE_INFINITY // shows the first city without turning to it

    addEventListener('resize', this.#fit, { signal: this.#disposables.signal })
    this.#fit()
    this.#animate(performance.now())
  }

  /** Distance from the globe's middle to its outline, in CSS pixels. */
  get radius(): number {
    const { z } = this.#camera.position
    const reach = OUTLINE_RADIUS * this.ball.scale.x
    return ((this.#place.height / 2) * reach) / (z * Math.tan((FIELD_OF_VIEW * Math.PI) / 360))
  }

  /** Turns the globe from its present position until the city faces the viewer. */
  face(city: CityId): void {
    this.#city = city
    const { lat, lon } = cityConfigs[city].globe
    const { x, y, z } = latLonToVector3(lat, lon)
    this.#from.copy(this.ball.quaternion)
    this.#to.setFromUnitVectors(new Vector3(x, y, z).normalize(), TOWARDS_VIEWER)
    this.#turned = this.isCalm ? Number.POSITIVE_INFINITY : 0
    this.#idleAngle = 0
    this.#colour()
  }

  /** Zooms in on the city while the bird flies to `goal`. */
  startFlyIn(goal: Goal): void {
    this.#goal = goal
    this.#turnTime = FLY_IN_TIME
    this.face(this.#city)
    this.#flown = 0
  }

  /** Undoes `startFlyIn`, after a game that could not begin. */
  rest(): void {
    this.#flown = Number.POSITIVE_INFINITY
  }

  dispose(): void {
    cancelAnimationFrame(this.#frame)
    this.#disposables.dispose()
  }

  get #isFlyingIn(): boolean {
    return Number.isFinite(this.#flown)
  }

  #discardRenderer(): void {
    this.#renderer.dispose()
    if (isMobile()) this.#renderer.forceContextLoss()
    this.#renderer.domElement.remove()
  }

  // Meshes

  /**
   * Makes the sphere below the coastlines, small enough not to cover them. It is drawn from inside too, because the
   * zoom ends there.
   */
  #drawSea(): Mesh {
    return new Mesh(this.#disposables.keep(new SphereGeometry(0.985, 48, 32)), this.#sea)
  }

  #drawOutline(): Mesh {
    const points = Array.from({ length: 128 }, (_, i) => {
      const angle = (i / 128) * 2 * Math.PI
      return new Vector3(OUTLINE_RADIUS * Math.cos(angle), OUTLINE_RADIUS * Math.sin(angle), 0)
    })
    const tube = new TubeGeometry(new CatmullRomCurve3(points, true), 128, 0.005, 8, true)
    return new Mesh(this.#disposables.keep(tube), this.#ink)
  }

  #markCities(): void {
    const disc = this.#disposables.keep(new CircleGeometry(0.04, 32))
    const ink = this.#disposables.keep(new MeshBasicMaterial({ color: 'black', side: DoubleSide, depthTest: false }))
    for (const city of getCityIds()) {
      if (city === 'procedural') continue
      const { lat, lon } = cityConfigs[city].globe
      const marker = new Mesh(disc, ink)
      marker.position.copy(latLonToVector3(lat, lon, 1.01))
      marker.renderOrder = 999
      this.#markers.set(city, marker)
      this.ball.add(marker)
    }
  }

  async #drawLand(): Promise<void> {
    const { signal } = this.#disposables
    try {
      const answer = await fetch(fileAddress('./data/land-110m.json'), { signal })
      const coasts = landSegments(await answer.json(), 1.002)
      if (signal.aborted) return
      const lines = new BufferGeometry().setAttribute('position', new BufferAttribute(coasts, 3))
      const ink = new LineBasicMaterial({ color: 'black', transparent: true, opacity: 0.7 })
      this.#land.add(new LineSegments(this.#disposables.keep(lines), this.#disposables.keep(ink)))
    } catch (error) {
      if (!signal.aborted) console.warn('Failed to load landmasses:', error)
    }
  }

  /** Sets the colours. The globe of a generated city is dark and empty, because no map knows its world. */
  #colour(): void {
    const isUnknown = this.#city === 'procedural'
    this.#sea.color.set(isUnknown ? 0x161616 : 0xffffff)
    this.#ink.color.set(isUnknown ? 0xf2f2f2 : 0x1a1a1a)
    this.#land.visible = !isUnknown
    for (const marker of this.#markers.values()) marker.visible = !isUnknown
  }

  // Animation

  get #room(): number {
    return Math.min(this.container.clientWidth, this.container.clientHeight)
  }

  readonly #fit = (): void => {
    this.#side = this.#room
    this.#renderer.setSize(this.#side, this.#side)
    this.#place = this.#renderer.domElement.getBoundingClientRect()
  }

  readonly #animate = (now: number): void => {
    this.#frame = requestAnimationFrame(this.#animate)
    const dt = (now - (this.#lastFrame ?? now)) / 1000
    this.#lastFrame = now
    if (this.#room !== this.#side) this.#fit() // only now, because resizing empties the canvas
    this.#seconds += this.isCalm ? 0 : dt
    this.#turn(dt)
    this.#grow(dt)
    for (const [city, marker] of this.#markers) {
      marker.scale.setScalar(city === this.#city ? 1.3 : 0.8)
      marker.quaternion.copy(this.ball.quaternion).invert() // faces the camera
    }
    if (this.onBird && this.birdSize > 0) {
      hover(this.#pose, this.#place, this.birdSize, this.#seconds, this.#isFlyingIn ? this.#flown : 0, this.#goal)
      this.onBird(this.#pose)
    }
    this.#renderer.render(this.#scene, this.#camera)
  }

  #turn(dt: number): void {
    this.#turned += dt
    const share = Math.min(1, this.#turned / this.#turnTime)
    if (share < 1) this.#facing.slerpQuaternions(this.#from, this.#to, easeInOutCubic(share))
    else this.#facing.copy(this.#to)
    const isIdle = !this.isCalm && !this.#isFlyingIn && this.#turned > this.#turnTime + REST_AFTER_TURN
    if (isIdle) this.#idleAngle += IDLE_SPIN * dt
    this.ball.quaternion
      .copy(this.#facing)
      .multiply(this.#spin.setFromAxisAngle(POLES, this.#idleAngle))
      .multiply(this.#spin.setFromAxisAngle(SIDEWAYS, 0.02 * Math.sin(0.2 * this.#seconds)))
  }

  #grow(dt: number): void {
    this.#flown += dt
    const share = this.#isFlyingIn && !this.isCalm ? Math.min(1, this.#flown / FLY_IN_TIME) : 0
    const scale = REST_SCALE + (NEAR_SCALE - REST_SCALE) * share ** 3
    this.ball.scale.setScalar(scale)
    this.#outline.scale.setScalar(scale)
  }
}
