import type { Camera, Scene } from 'three'
import type { CooingBird } from './beak'
import { type CooCallback, CooEffect } from './CooEffect'
import { cooEffectConfig as config } from './cooEffectConfig'
import { CooPlane } from './planes'
import { CooRing, spreadRings } from './rings'
import { rippleScreen, type ScreenRipple } from './ripple'

/** Shows the coo of one bird: rings that leave its beak, fly ahead and widen. */
export class CooEffectManager {
  /** Allows the distortion of the picture around a coo. It follows the player's settings. */
  screenDistortionEnabled = true
  readonly cooEffect = new CooEffect()
  cooRings: CooRing[] = []
  #planes: CooPlane[] = []

  /** `screen` distorts the picture: pass it only for the player's own coo. */
  constructor(
    scene: Scene,
    readonly screen?: ScreenRipple,
  ) {
    this.cooEffect.visible = false
    scene.add(this.cooEffect)
    this.rebuildRings()
  }

  /** Creates the rings again after their settings have changed. It may be called during a coo. */
  rebuildRings(): void {
    for (const ring of this.cooRings) ring.dispose()
    this.cooRings = Array.from({ length: config.ringCount }, (_, i) => new CooRing(i))
    this.cooEffect.add(...this.cooRings)
  }

  /** Starts a coo and passes it to `onMove` at once. Does nothing while another one is under way. */
  startCooing(bird: CooingBird, cooRadius: number, onMove?: CooCallback): void {
    const coo = this.cooEffect
    if (coo.isAnimating) return
    coo.launch(bird, cooRadius)
    for (const ring of this.cooRings) ring.visible = false
    onMove?.(coo)
  }

  /** Moves the coo by `dt` seconds and passes it to `onMove`. Does nothing without a coo. */
  updateCooEffect(bird: CooingBird, dt: number, camera: Camera, onMove?: CooCallback): void {
    const coo = this.cooEffect
    if (!coo.isAnimating) return
    coo.fly(bird, dt)
    coo.ringFrontZ = spreadRings(this.cooRings, coo)
    this.#showPlanes(camera, dt)
    if (this.screenDistortionEnabled && this.screen) rippleScreen(this.screen, camera, coo)
    onMove?.(coo)
    if (coo.progress < 1) return
    coo.isAnimating = coo.visible = false
    this.screen?.clearShockwave()
  }

  dispose(): void {
    this.screen?.clearShockwave()
    this.cooEffect.removeFromParent()
    for (const part of [...this.cooRings, ...this.#planes]) part.dispose()
    this.cooRings = []
    this.#planes = []
  }

  #showPlanes(camera: Camera, dt: number): void {
    if (config.legacyCooEnabled && !this.#planes.length) {
      this.#planes = Array.from({ length: config.planeCount }, (_, i) => new CooPlane(i))
      this.cooEffect.add(...this.#planes)
    }
    for (const plane of this.#planes) {
      plane.visible = config.legacyCooEnabled
      if (plane.visible) plane.update(this.cooEffect, camera.position, dt)
    }
  }
}
