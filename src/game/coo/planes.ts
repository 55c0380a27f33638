/*
 * Paints a round glow on a canvas once, in the constructor, and shows it on a see-through square.
 * `update` then derives opacity, glow, place and size from the state of the coo and turns the
 * square to the viewer, so it has to run in each frame. A plane begins invisible and owns its
 * geometry, texture and material until `dispose`.
 */
import { CanvasTexture, DoubleSide, MathUtils, Mesh, MeshStandardMaterial, PlaneGeometry, type Vector3 } from 'three'
import { easeOutCubic } from '../texts/ScreenUtils'
import type { CooEffect } from './CooEffect'
import { cooEffectConfig as config } from './cooEffectConfig'
import { planeScale } from './growth'

/** A disc of light that faces the viewer. Drawn only if the tuning console has switched on the old look of a coo. */
export class CooPlane extends Mesh<PlaneGeometry, MeshStandardMaterial> {
  constructor(readonly planeIndex: number) {
    const { r, g, b } = config.emissiveColors[planeIndex] ?? config.emissiveColors[0]
    const material = new MeshStandardMaterial({
      map: new CanvasTexture(drawGlow(planeIndex)),
      transparent: true,
      opacity: 0,
      depthWrite: false,
      side: DoubleSide,
    })
    material.emissive.setRGB(r, g, b).multiplyScalar(config.emissiveMultiplier)
    super(new PlaneGeometry(config.planeSize, config.planeSize), material)
  }

  update(coo: CooEffect, viewer: Vector3, dt: number): void {
    const { bloom, progress } = coo
    const i = this.planeIndex
    this.material.opacity = opacityAt(i, progress, bloom) * config.legacyCooOpacity
    // The boost shrinks with the index: plane 0 gets all of it, plane 2 half.
    this.material.emissiveIntensity = 1 + bloom * config.bloomEmissiveBoost * (1 - 0.25 * i)
    this.position.z = config.zPositions[i] ?? 0
    this.scale.setScalar(planeScale(i, coo))
    this.lookAt(viewer)
    this.rotateZ(config.planeRotationSpeed * dt * (i + 1))
  }

  override dispose(): void {
    super.dispose()
    this.removeFromParent()
    this.geometry.dispose()
    // Disposing of a material leaves its textures alone, so the map goes separately.
    this.material.map?.dispose()
    this.material.dispose()
  }
}

function opacityAt(plane: number, progress: number, bloom: number): number {
  const { duration, individualFadeTime, fadeOutStart, fadeOutDuration, fadeOutPower } = config
  const brightest = config.baseMaxOpacity + bloom * config.bloomOpacityBoost
  // This counts in shares of `progress`, unlike the fade-in. Half-way through, a power of 2 leaves
  // 0.75 of the brightness.
  if (progress >= fadeOutStart) {
    return brightest * (1 - Math.min(1, (progress - fadeOutStart) / fadeOutDuration) ** fadeOutPower)
  }
  // Plane 2 starts at once, plane 1 after one multiplier and plane 0 after two, in the unit of
  // `duration`.
  const start = (2 - plane) * config.fadeInDelayMultiplier
  return brightest * easeOutCubic(MathUtils.clamp((progress * duration - start) / individualFadeTime, 0, 1))
}

function drawGlow(plane: number): HTMLCanvasElement {
  const { textureSize: size, planeGradients } = config
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = size
  const pen = canvas.getContext('2d')
  if (!pen) return canvas
  // The corners lie outside the circle and take the colour of the last stop, so only a transparent
  // last stop gives a round glow.
  const glow = pen.createRadialGradient(size / 2, size / 2, 0, size / 2, size / 2, size / 2)
  for (const [stop, ...colour] of planeGradients[plane] ?? planeGradients[0]) glow.addColorStop(stop, `rgba(${colour})`)
  pen.fillStyle = glow
  pen.fillRect(0, 0, size, size)
  return canvas
}
