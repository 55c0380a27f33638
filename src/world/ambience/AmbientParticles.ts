import { Color, type InstancedBufferGeometry, Mesh, type Scene, type ShaderMaterial } from 'three'
import type { AmbientLook } from '@/core/cities/types'
import { clamp } from '@/core/maths'
import { addToScene, airMaterial, removeFromScene } from './air'
import fragmentShader from './ambient.frag.glsl?raw'
import vertexShader from './ambient.vert.glsl?raw'
import { AMBIENT_PRESETS, type AmbientPreset } from './ambientPresets'
import { createParticleGeometry } from './createParticleGeometry'

const FEWEST = 16

/** The permanent weather of a city, such as snow or a tinted haze. */
export class AmbientParticles {
  mesh: Mesh<InstancedBufferGeometry, ShaderMaterial> | null = null

  constructor(readonly scene: Scene) {}

  /** Replaces the weather. Cities without a weather of their own, or with an unknown one, get none. */
  setAmbient(ambient: AmbientLook | undefined): void {
    this.dispose()
    const preset: AmbientPreset | undefined = ambient && AMBIENT_PRESETS[ambient.type]
    if (!ambient || !preset) return
    const count = Math.max(FEWEST, Math.floor(preset.count * clamp(ambient.density ?? 1, 0, 1)))
    this.mesh = addToScene(
      this.scene,
      new Mesh(createParticleGeometry(count, preset.shape.quadsPerInstance), createMaterial(preset)),
    )
    this.mesh.renderOrder = 5
  }

  /** Moves the particles. `lift`: how far a dive has raised the city, in metres. */
  update(dt: number, lift: number): void {
    if (!this.mesh) return
    const { time, swoopOffset } = this.mesh.material.uniforms
    time.value += dt
    swoopOffset.value = lift
  }

  dispose(): void {
    if (this.mesh) removeFromScene(this.mesh)
    this.mesh = null
  }
}

function createMaterial({ count: _, shape, colorA, colorB, ...preset }: AmbientPreset): ShaderMaterial {
  const values = {
    ...preset,
    time: 0,
    swoopOffset: 0,
    colorA: new Color(colorA.r, colorA.g, colorA.b),
    colorB: new Color(colorB.r, colorB.g, colorB.b),
    sizeBase: shape.size * preset.sizeBase,
    baseOpacity: shape.opacity * preset.baseOpacity,
    shape: shape.id,
    quadsPerInstance: shape.quadsPerInstance,
    closeness: shape.closeness,
    stretch: shape.stretch,
  }
  const uniforms = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value }]))
  return airMaterial({ uniforms, vertexShader, fragmentShader })
}
