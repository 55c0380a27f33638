import {
  type Camera,
  type InstancedBufferGeometry,
  MathUtils,
  Mesh,
  type Scene,
  type ShaderMaterial,
  Vector3,
} from 'three'
import { getPerformanceTier, isMobile } from '@/core/device/DevicePerformance'
import type { WindReport } from '@/core/wind'
import { addToScene, airMaterial, removeFromScene } from './air'
import { createParticleGeometry } from './createParticleGeometry'
import fragmentShader from './rain.frag.glsl?raw'
import vertexShader from './rain.vert.glsl?raw'

const { randFloat } = MathUtils

const INSTANCES = 800
const PHONE_INSTANCES = { low: 150, medium: 300, high: 500 }
/** Number of drops that each instance draws. */
const DROPS_PER_INSTANCE = 20
const WIND_SPEED = 20 // m/s in a storm

/** Rain around the camera. Showers come and go by themselves. */
export class Rain {
  rainActive = false
  rainIntensity = 0
  targetRainIntensity = 0
  /** Seconds since the rain last began or stopped. */
  rainTimer = 0
  nextRainChange = randFloat(5, 15) // value of `rainTimer` at which the rain begins or stops
  rainTransitionSpeed = 0.02 // share of the missing intensity that is added per frame
  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>

  #isEnabled = true
  #isForced = false
  /** Position of the camera in the previous frame, relative to the city. */
  readonly #before = new Vector3()
  /** Smoothed velocity of the camera, m/s. */
  readonly #flight = new Vector3()
  readonly #uniforms = {
    opacity: { value: 0 },
    time: { value: 0 },
    /** How far the wind has moved the drops, m. */
    drift: { value: new Vector3() },
    /** Velocity of the air relative to the camera, m/s. */
    passing: { value: new Vector3() },
  }

  constructor(scene: Scene) {
    const count = isMobile() ? PHONE_INSTANCES[getPerformanceTier()] : INSTANCES
    const material = airMaterial({ uniforms: this.#uniforms, vertexShader, fragmentShader })
    this.mesh = addToScene(scene, new Mesh(createParticleGeometry(count, DROPS_PER_INSTANCE), material))
    this.mesh.renderOrder = 10
    this.mesh.visible = false
  }

  /** Updates the rain for a frame. `lift`: how far a dive has raised the city, in metres. */
  update(camera: Camera | null, dt: number, wind: WindReport | null, lift: number): void {
    if (!this.#isEnabled) return
    this.updateRainTiming(dt)
    if (camera && this.mesh.visible) this.updateImprovedRain(camera.position, dt, wind, lift)
  }

  updateRainTiming(dt: number): void {
    if (!this.#isForced) this.rainTimer += dt
    if (this.rainTimer >= this.nextRainChange) this.#change()
    const missing = this.targetRainIntensity - this.rainIntensity
    if (Math.abs(missing) <= 0.001) return
    this.rainIntensity += missing * this.rainTransitionSpeed
    this.mesh.visible = this.rainIntensity > 0.01
  }

  #change(): void {
    this.rainActive = !this.rainActive
    this.rainTimer = 0
    this.targetRainIntensity = this.rainActive ? randFloat(0.5, 1) : 0
    this.nextRainChange = this.rainActive ? randFloat(10, 30) : randFloat(30, 90)
  }

  /** Switches rain on or off. Off ends a running shower at once and prevents new ones. */
  setEnabled(on: boolean): void {
    this.#isEnabled = on
    if (!on) this.forceRainVisible(false)
  }

  /**
   * `true` shows rain at full strength until the next call. `false` ends it at once; later showers come and go as
   * usual.
   */
  forceRainVisible(forced = false): void {
    this.#isForced = forced
    this.rainActive = forced
    this.rainIntensity = this.targetRainIntensity = forced ? 1 : 0
    this.mesh.visible = forced
  }

  updateImprovedRain(camera: Vector3, dt: number, wind: WindReport | null, lift: number): void {
    const { opacity, time, drift, passing } = this.#uniforms
    opacity.value = 0.35 * this.rainIntensity
    time.value += dt
    if (wind) passing.value.setFromCylindricalCoords(WIND_SPEED * wind.strength, wind.angle, 0)
    else passing.value.set(0, 0, 0)
    drift.value.addScaledVector(passing.value, dt).setY(lift)
    // The camera's velocity is smoothed: the camera shakes and may jump, which would tilt the streaks.
    const flown = this.#before.sub(camera)
    flown.y += lift
    flown.divideScalar(-Math.max(dt, 0.001)).clampLength(0, 80)
    passing.value.sub(this.#flight.lerp(flown, 0.1))
    this.#before.copy(camera).y -= lift
  }

  dispose(): void {
    removeFromScene(this.mesh)
  }
}
