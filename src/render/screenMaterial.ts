import { ShaderMaterial } from 'three'
import vertexShader from './fullScreen.vert.glsl?raw'

/** Creates a material for a full-screen quad. The fragment shader gets `vUv`. */
export const createScreenMaterial = (fragmentShader: string, uniforms: ShaderMaterial['uniforms']): ShaderMaterial =>
  new ShaderMaterial({
    uniforms,
    vertexShader,
    fragmentShader,
    depthTest: false,
    depthWrite: false,
  })
