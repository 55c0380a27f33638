import { Color, type InstancedBufferGeometry, Mesh, type Scene, type ShaderMaterial } from 'three'
import type { AmbientLook } from '@/core/cities/types'
import { clamp } from '@/core/maths'
import { airMaterial, hang, takeDown } from './air'
import fragmentShader from './ambient.frag.glsl?raw'
import vertexShader from './ambient.vert.glsl?raw'
import { AMBIENT_PRESETS, type AmbientPreset } from './ambientPresets'
import { createSheaves } from './createSheaves'

const FEWEST = 16

/** The weather that a city always has: snow, or a tinted haze. */
export class AmbientParticles {
  mesh: Mesh<InstancedBufferGeometry, ShaderMaterial> | null = null

  constructor(readonly scene: Scene) {}

  /** In place of what there was; nothing where a city has no weather of its own, or none that is known. */
  setAmbient(ambient: AmbientLook | undefined): void {
    this.dispose()
    const preset: AmbientPreset | undefined = ambient && AMBIENT_PRESETS[ambient.type]
    if (!ambient || !preset) return
    const count = Math.max(FEWEST, Math.floor(preset.count * clamp(ambient.density ?? 1, 0, 1)))
    this.mesh = hang(this.scene, new Mesh(createSheaves(count, preset.shape.sheaf), createMaterial(preset)))
    this.mesh.renderOrder = 5
  }

  /** `lift`: metres by which a dive has raised the city, and its weather. */
  update(dt: number, lift: number): void {
    if (!this.mesh) return
    const { time, swoopOffset } = this.mesh.material.uniforms
    time.value += dt
    swoopOffset.value = lift
  }

  dispose(): void {
    if (this.mesh) takeDown(this.mesh)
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
    sheaf: shape.sheaf,
    closeness: shape.closeness,
    stretch: shape.stretch,
  }
  const uniforms = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value }]))
  return airMaterial({ uniforms, vertexShader, fragmentShader })
}
