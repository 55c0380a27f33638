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
import { airMaterial, hang, takeDown } from './air'
import { createSheaves } from './createSheaves'
import fragmentShader from './rain.frag.glsl?raw'
import vertexShader from './rain.vert.glsl?raw'

const { randFloat } = MathUtils

const DROPS = 800
const PHONE_DROPS = { low: 150, medium: 300, high: 500 }
/** For each of them so many fall. */
const SHEAF = 20
const WIND_SPEED = 20 // m/s of a storm

/** Showers that come and go. */
export class Rain {
  rainActive = false
  rainIntensity = 0
  targetRainIntensity = 0
  /** Seconds since it last began or stopped, and after how many it changes again. */
  rainTimer = 0
  nextRainChange = randFloat(5, 15)
  rainTransitionSpeed = 0.02 // a frame
  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>

  #isEnabled = true
  #isForced = false
  /** Where the camera was over the city, and how fast it flies, m/s. */
  readonly #before = new Vector3()
  readonly #flight = new Vector3()
  readonly #uniforms = {
    opacity: { value: 0 },
    time: { value: 0 },
    /** How far the air has moved, and how the drops pass the camera, m/s. */
    drift: { value: new Vector3() },
    passing: { value: new Vector3() },
  }

  constructor(scene: Scene) {
    const count = isMobile() ? PHONE_DROPS[getPerformanceTier()] : DROPS
    const material = airMaterial({ uniforms: this.#uniforms, vertexShader, fragmentShader })
    this.mesh = hang(scene, new Mesh(createSheaves(count, SHEAF), material))
    this.mesh.renderOrder = 10
    this.mesh.visible = false
  }

  /** `lift`: metres by which a dive has raised the city. */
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

  /** Off: a shower stops at once, and none begins. */
  setEnabled(on: boolean): void {
    this.#isEnabled = on
    if (!on) this.forceRainVisible(false)
  }

  /** False stops the shower at once, and the next one comes in its time. True holds it at full strength until then. */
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
    // The camera shakes, and may jump: the streaks show how it flies on the whole.
    const flown = this.#before.sub(camera)
    flown.y += lift
    flown.divideScalar(-Math.max(dt, 0.001)).clampLength(0, 80)
    passing.value.sub(this.#flight.lerp(flown, 0.1))
    this.#before.copy(camera).y -= lift
  }

  dispose(): void {
    takeDown(this.mesh)
  }
}
