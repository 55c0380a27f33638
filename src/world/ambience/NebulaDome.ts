import {
  AdditiveBlending,
  BackSide,
  Color,
  MathUtils,
  Mesh,
  type Scene,
  ShaderMaterial,
  SphereGeometry,
  type Vector3,
} from 'three'
import { Belongings } from '@/core/Belongings'
import fragmentShader from './nebula.frag.glsl?raw'
import vertexShader from './nebula.vert.glsl?raw'
import simplexNoise from './simplexNoise.glsl?raw'

const RADIUS = 1710 // m
const TOP = 0.85 // sine of the highest elevation with veils
const BOTTOM = -0.12 // sine of the lowest elevation with veils
const GRAIN = 1.25 // degrees between two vertices
const hsl = { h: 0, s: 0, l: 0 }

/** Coloured veils that drift over the sky around the camera. Their hues are close to that of the fog. */
export class NebulaDome {
  readonly mesh: Mesh
  readonly #disposables = new Belongings()
  readonly #uniforms = {
    uTime: { value: 0 },
    uOpacity: { value: 0.28 },
    uFogColor: { value: new Color(0.5, 0.5, 0.5) }, // the fog's colour from which the other three were derived
    uColor1: { value: new Color(0.4, 0.1, 0.6) },
    uColor2: { value: new Color(0.1, 0.2, 0.7) },
    uColor3: { value: new Color(0.7, 0.15, 0.35) },
  }

  constructor(
    scene: Scene,
    readonly monochrome: boolean,
  ) {
    const dome = this.#disposables.keep(createDome())
    const veils = this.#disposables.keep(
      new ShaderMaterial({
        uniforms: this.#uniforms,
        vertexShader: simplexNoise + vertexShader,
        fragmentShader,
        transparent: true,
        depthTest: false,
        depthWrite: false,
        side: BackSide,
        blending: AdditiveBlending,
      }),
    )
    this.mesh = new Mesh(dome, veils)
    this.mesh.renderOrder = -1000 // behind all other transparent objects
    scene.add(this.mesh)
    this.#disposables.onDispose(() => scene.remove(this.mesh))
  }

  moveTo({ x, y, z }: Vector3, lift: number): void {
    this.mesh.position.set(x, y + lift, z)
  }

  /** Moves the veils and adapts their colours to the fog. Does nothing while the dome is hidden. */
  update(dt: number, fog: Color): void {
    if (!this.mesh.visible) return
    const { uTime, uFogColor } = this.#uniforms
    uTime.value += 0.5 * dt
    const { r, g, b } = uFogColor.value
    if (Math.abs(r - fog.r) + Math.abs(g - fog.g) + Math.abs(b - fog.b) >= 0.01) this.#mixColors(fog)
  }

  dispose(): void {
    this.#disposables.dispose()
  }

  #mixColors(fog: Color): void {
    const { uFogColor, uColor1, uColor2, uColor3 } = this.#uniforms
    const { h, s, l } = uFogColor.value.copy(fog).getHSL(hsl)
    const saturation = this.monochrome ? 0 : Math.min(0.6, 0.6 * s + 0.25)
    const lightness = MathUtils.clamp(0.55 * l + 0.14, 0.18, 0.36)
    uColor1.value.setHSL((h + 0.9) % 1, saturation, lightness)
    uColor2.value.setHSL((h + 0.1) % 1, 0.8 * saturation, lightness)
    uColor3.value.setHSL((h + 0.75) % 1, 0.6 * saturation, 0.9 * lightness)
  }
}

function createDome(): SphereGeometry {
  const top = Math.acos(TOP)
  const height = Math.acos(BOTTOM) - top
  const rows = Math.round((height * MathUtils.RAD2DEG) / GRAIN)
  return new SphereGeometry(RADIUS, 360 / GRAIN, rows, 0, 2 * Math.PI, top, height)
}
