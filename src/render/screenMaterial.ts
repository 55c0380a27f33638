import { ShaderMaterial } from 'three'
import vertexShader from './fullScreen.vert.glsl?raw'

/** For a quad that fills the picture: the fragment shader gets `vUv`. */
export const createScreenMaterial = (fragmentShader: string, uniforms: ShaderMaterial['uniforms']): ShaderMaterial =>
  new ShaderMaterial({
    uniforms,
    vertexShader,
    fragmentShader,
    depthTest: false,
    depthWrite: false,
  })
