import { AdditiveBlending, type Color, DoubleSide, type IUniform, ShaderMaterial } from 'three'
import fragmentShader from './glow.frag.glsl?raw'
import vertexShader from './glow.vert.glsl?raw'

interface GlowUniforms {
  readonly glowColor: IUniform<Color>
  readonly opacity: IUniform<number>
  /** The larger, the closer to its middle it keeps. */
  readonly falloff: IUniform<number>
}

/** Makes a soft, round light of a square. */
export const createGlowMaterial = (uniforms: GlowUniforms): ShaderMaterial =>
  new ShaderMaterial({
    uniforms: { ...uniforms },
    vertexShader,
    fragmentShader,
    side: DoubleSide,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
  })
