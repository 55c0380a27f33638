import type { MeshStandardMaterial, Object3D } from 'three'
import { materialsOf } from '@/flight/bird/skins'
import tail from '@/flight/bird/tail.glsl?raw'
import doveFragment from './dove.frag.glsl?raw'
import doveVertex from './dove.vert.glsl?raw'

/** Uniforms that all materials of a dove share. */
export interface DoveUniforms {
  /** Shape of the tail: 0 fanned out, 1 narrow. */
  readonly tailSpeedFactor: { value: number }
  /** Seconds of flight, with which the sheen moves. */
  readonly iriTime: { value: number }
}

/** Gives a pigeon's model white feathers with a faint sheen. */
export function dressDove(model: Object3D, uniforms: DoveUniforms): void {
  for (const material of materialsOf(model) as MeshStandardMaterial[]) {
    material.color.set('white')
    material.emissive?.set('white')
    Object.assign(material, { emissiveIntensity: 0.1, roughness: 0.28, metalness: 0, fog: false })
    material.customProgramCacheKey = () => 'soulmate-dove-iridescent'
    material.onBeforeCompile = (shader) => {
      Object.assign(shader.uniforms, uniforms)
      shader.vertexShader = `${tail}\n${doveVertex}\n${shader.vertexShader}`.replace(
        '#include <begin_vertex>',
        `#include <begin_vertex>
        transformed = shapeTail(transformed, 1.3, 0.45);
        doveNormal = normalize(normal);
        doveWorldNormal = mat3(modelMatrix) * normal;
        featherPosition = (modelMatrix * vec4(transformed, 1.0)).xyz;`,
      )
      shader.fragmentShader = `${doveFragment}\n${shader.fragmentShader}`.replace(
        '#include <color_fragment>',
        `#include <color_fragment>
        diffuseColor.rgb = doveColor();`,
      )
    }
    material.needsUpdate = true
  }
}
