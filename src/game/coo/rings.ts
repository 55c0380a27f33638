/*
 * Builds the rings of a coo once and then poses them from its state. The constructor fixes the
 * shape and thickness of a ring by its index, and leaves it hidden. `spreadRings` works out
 * visibility, place, scale and uniforms from `progress` and `strength` alone, without memory of
 * the previous call.
 */
import { type BufferGeometry, DoubleSide, MathUtils, Mesh, ShaderMaterial, Vector4 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { CooEffect } from './CooEffect'
import { cooEffectConfig as config } from './cooEffectConfig'
import { createHandDrawnRing } from './handDrawnRing'
import ringFragment from './ring.frag.glsl?raw'
import ringVertex from './ring.vert.glsl?raw'

const { clamp, lerp } = MathUtils

const viewport = new Vector4()

export class CooRing extends Mesh<BufferGeometry, ShaderMaterial> {
  readonly unitRadius: number

  constructor(readonly ringIndex: number) {
    const { ringCount, ringSpread, coneMinLatitude, coneMaxLatitude, ringThicknessBase, dashCount, dashRatio } = config
    // With 4 rings and a spread of 1 the shares are 0.125, 0.375, 0.625 and 0.875. A larger spread
    // moves them towards `coneMinLatitude`.
    const share = ((ringIndex + 0.5) / ringCount) ** ringSpread
    const latitude = (lerp(coneMinLatitude, coneMaxLatitude, share) * Math.PI) / 2
    const unitRadius = Math.sin(latitude)
    const thickness = Math.max(0.001, ringThicknessBase * (0.5 + 0.5 * Math.cos(latitude)))
    super(
      createHandDrawnRing(unitRadius, ringIndex),
      new ShaderMaterial({
        vertexShader: ringVertex,
        fragmentShader: ringFragment,
        uniforms: {
          thickness: { value: thickness },
          opacity: { value: 0 },
          drawn: { value: 0 },
          dashAmount: { value: 0 },
          dashCount: { value: dashCount },
          dashRatio: { value: dashRatio },
          viewHeight: { value: 1 },
        },
        transparent: true,
        depthWrite: false,
        side: DoubleSide,
      }),
    )
    this.unitRadius = unitRadius
    this.visible = false
    // The height is read just before drawing, because it belongs to the viewport in use at that
    // moment.
    this.onBeforeRender = (renderer) => {
      this.material.uniforms.viewHeight.value = renderer.getCurrentViewport(viewport).w
    }
  }

  override dispose(): void {
    super.dispose()
    this.removeFromParent()
    this.geometry.dispose()
    this.material.dispose()
  }
}

/** Moves the rings, which fly ahead one by one and widen up to the coo's reach. Returns how far the first one is. */
export function spreadRings(rings: readonly CooRing[], { progress, strength, reach }: CooEffect): number {
  const { ringCount, ringMinCount, ringFadeInStaggerMax, ringFadeInStaggerMin, dashFadeRadiusT } = config
  const fewest = Math.min(ringMinCount, ringCount)
  const shown = Math.round(lerp(fewest, ringCount, strength))
  const stagger = lerp(ringFadeInStaggerMax, ringFadeInStaggerMin, strength)
  const run = config.ringMaxForwardZ * (0.55 + 0.45 * strength)
  const heldBack = config.ringPullbackFactor * progress * GameConstants.COO.EFFECT_FORWARD_DISTANCE
  const startShare = 0.15 + 0.15 * strength
  // Stays 0 if no ring is visible or all of them are held back behind the origin.
  let front = 0
  for (const ring of rings) {
    const start = ring.ringIndex * stagger
    const own = progress - start // progress of this ring
    ring.visible = ring.ringIndex < shown && own > 0
    if (!ring.visible) continue
    const z = (1 - (1 - own) ** 3) * run - heldBack
    front = Math.max(front, z)
    ring.position.set(0, -config.ringDropY, z)
    // Ring 0 has no delay, so its share is 1. With a stagger of 0.1 and strength 1, ring 2 at
    // progress 0.4 has `own` 0.2 and a radius of 0.3 + 0.7 * 0.5 = 0.65 of the reach.
    const radius = lerp(startShare, 1, own / Math.max(0.01, progress)) * reach
    // Dividing by the radius of the geometry cancels it out, so that the scaled ring has exactly
    // `radius`.
    ring.scale.setScalar(Math.max(0.001, radius / Math.max(0.001, ring.unitRadius)))
    const { uniforms } = ring.material
    // At strength 1 this begins at 0.12 and meets its limit when `own` is 0.1075.
    uniforms.drawn.value = Math.min(0.55, 0.25 - 0.13 * strength + 4 * own)
    uniforms.dashAmount.value = dashFadeRadiusT > 0 ? clamp(1 - strength / dashFadeRadiusT, 0, 1) : 0
    // Full after 0.05 of its own progress, then falling so that late rings also reach 0 when
    // `progress` is 1.
    uniforms.opacity.value =
      config.ringBaseOpacity * Math.min(1, 20 * own) * Math.max(0, 1 - own / Math.max(0.01, 1 - start))
  }
  return front
}
