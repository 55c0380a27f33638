import { type Camera, Color, FogExp2, MathUtils, type Scene } from 'three'
import { cityManager } from '@/core/CityManager'
import { GameConstants } from '@/core/GameConstants'
import { isFogExp2 } from '@/core/threeKinds'
import type { WindReport } from '@/core/wind'
import { drawFreeColor, drawMoodColor, type FogMood, moodQuarter } from './fogTargets'
import { NebulaDome } from './NebulaDome'
import { Rain } from './Rain'

const { clamp } = MathUtils
const { FOG } = GameConstants

/**
 * The fog over a city. Its density rises and falls, and its colour drifts from one target to the next, warmer the
 * nearer the soulmate is. Sky and fog have the same colour, which is written to the scene; other materials read it
 * there.
 */
export class FogManager implements FogMood {
  fogDensity = FOG.INITIAL_DENSITY
  targetFogDensity = FOG.TARGET_DENSITY
  fogDensityStep = FOG.DENSITY_STEP // change per 1/60 s
  colorLerpFactor = FOG.COLOR_LERP_FACTOR // share of the way to the target per 1/60 s
  increasingFogDensity = true
  gamma = 1.1

  /** Colour of the fog before `gamma` is applied. */
  readonly fogColor = new Color()
  readonly originalFogColor = new Color()
  readonly targetFogColor = new Color()
  readonly monochrome: boolean
  readonly cityColorInfluence: number

  /** Closeness of the soulmate for which the current target colour was drawn. `targetMood` is the latest value. */
  mood = 0
  targetMood = 0
  freeCycling = false
  hintStrength = 0

  swoopOffset = 0
  readonly nebula: NebulaDome
  readonly rain: Rain
  readonly #shownColor = new Color(0, 0, 0)

  constructor(readonly scene: Scene) {
    const { color, monochrome = false } = cityManager.getFogSettings()
    for (const fog of [this.fogColor, this.originalFogColor]) fog.setRGB(color.r, color.g, color.b)
    this.monochrome = monochrome
    // Cities with a strong colour keep some of it, however near the soulmate is.
    this.cityColorInfluence = Math.min(2.5 * Math.hypot(color.r - 0.5, color.g - 0.5, color.b - 0.5), 0.5)
    scene.fog ??= new FogExp2(0, FOG.INITIAL_DENSITY)
    this.#paint(this.fogColor)
    this.nebula = new NebulaDome(scene, monochrome)
    this.rain = new Rain(scene)
    this.generateNewColorTarget()
  }

  /**
   * Updates fog, sky and rain for a frame. `swoopOffset`: how far a dive has raised the city, in metres; the sky rises
   * with it.
   */
  update(camera: Camera | null, dt = 0.016, wind: WindReport | null = null, swoopOffset = 0): void {
    this.swoopOffset = swoopOffset
    this.updateFogDensity(dt)
    this.updateFogColor(dt)
    this.updateSkyDomeTransform(camera)
    this.nebula.update(dt, this.#shownColor)
    this.rain.update(camera, dt, wind, swoopOffset)
  }

  updateFogDensity(dt: number): void {
    const step = this.fogDensityStep * dt * 60
    this.fogDensity += this.increasingFogDensity ? step : -step
    if (this.increasingFogDensity) this.increasingFogDensity = this.fogDensity < this.targetFogDensity
    else this.increasingFogDensity = this.fogDensity <= FOG.INITIAL_DENSITY
    this.#thicken()
  }

  updateFogColor(dt: number): void {
    const { fogColor: now, targetFogColor: next } = this
    now.lerp(next, this.colorLerpFactor * dt * 60)
    if (Math.hypot(now.r - next.r, now.g - next.g, now.b - next.b) < 0.01) this.generateNewColorTarget()
    const lift = 1 / this.gamma
    this.#paint(this.#shownColor.setRGB(now.r ** lift, now.g ** lift, now.b ** lift))
  }

  generateNewColorTarget(): void {
    const target = this.targetFogColor
    if (this.freeCycling) drawFreeColor(target, this.originalFogColor)
    else {
      this.mood = this.targetMood
      drawMoodColor(target, this.originalFogColor, this)
    }
    if (this.monochrome) target.setScalar(0.299 * target.r + 0.587 * target.g + 0.114 * target.b)
  }

  /** Sets how near the soulmate is: 0 far, 1 there. */
  setMood(mood: number): void {
    const before = moodQuarter(this.targetMood)
    this.targetMood = clamp(mood, 0, 1)
    if (moodQuarter(this.targetMood) !== before) this.generateNewColorTarget()
  }

  /**
   * Sets how clearly the colours show the distance to the soulmate: 0 not at all, 1 fully. It takes effect with the
   * next target colour.
   */
  setHintStrength(strength: number): void {
    this.hintStrength = clamp(strength, 0, 1)
  }

  /** Switches to free colours, which don't depend on the soulmate, or back. */
  setFreeCycling(on: boolean): void {
    if (on === this.freeCycling) return
    this.freeCycling = on
    if (on) this.generateNewColorTarget()
  }

  getFogDensity(): number {
    return this.fogDensity
  }

  setFogDensity(density: number): void {
    this.fogDensity = density
    this.#thicken()
  }

  getGamma(): number {
    return this.gamma
  }

  setGamma(gamma: number): void {
    this.gamma = gamma
  }

  updateSkyDomeTransform(camera: Camera | null): void {
    if (camera) this.nebula.moveTo(camera.position, this.swoopOffset)
  }

  setNebulaEnabled(on: boolean): void {
    this.nebula.mesh.visible = on
  }

  /** Switches rain on or off. A running shower ends at once. */
  setRainEnabled(on: boolean): void {
    this.rain.setEnabled(on)
  }

  forceRainVisible(forced = false): void {
    this.rain.forceRainVisible(forced)
  }

  dispose(): void {
    this.nebula.dispose()
    this.rain.dispose()
  }

  #thicken(): void {
    const { fog } = this.scene
    if (isFogExp2(fog)) fog.density = this.fogDensity
  }

  #paint(color: Color): void {
    this.scene.fog?.color.copy(color)
    const { background } = this.scene
    if (background && 'isColor' in background) background.copy(color)
  }
}
