import { AdditiveBlending, type Color, DoubleSide, type IUniform, ShaderMaterial } from 'three'
import fragmentShader from './glow.frag.glsl?raw'
import vertexShader from './glow.vert.glsl?raw'

interface GlowUniforms {
  readonly glowColor: IUniform<Color>
  readonly opacity: IUniform<number>
  /** How fast the light fades from its middle. Larger values make it smaller. */
  readonly falloff: IUniform<number>
}

/** Makes a material that shows a square as a soft, round light. */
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
