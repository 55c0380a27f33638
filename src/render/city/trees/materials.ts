/*
 * Builds the materials of a tree's canopy and trunk by handing their shaders to `createSurface`,
 * which adds the city's light, fog and any heightmap. `time` starts at 0 and stays there until a
 * caller writes to the uniform.
 */
import type { ShaderMaterial } from 'three'
import { SURFACE_PARAMETERS } from '../parameters'
import { createSurface, type SurfaceSource } from '../surface'
import canopyFragment from './canopy.frag.glsl?raw'
import canopyVertex from './canopy.vert.glsl?raw'
import trunkFragment from './trunk.frag.glsl?raw'
import trunkVertex from './trunk.vert.glsl?raw'

export function createTreeMaterial(source: SurfaceSource): ShaderMaterial {
  return createSurface(source, {
    vertexShader: canopyVertex,
    fragmentShader: canopyFragment,
    parameters: SURFACE_PARAMETERS.tree(source.city.visuals),
    uniforms: { time: { value: 0 } },
  })
}

export function createTrunkMaterial(source: SurfaceSource): ShaderMaterial {
  // The noise texture goes into `uniforms` because `parameters` takes only numbers and colours. It
  // is shared, not copied.
  return createSurface(source, {
    vertexShader: trunkVertex,
    fragmentShader: trunkFragment,
    parameters: SURFACE_PARAMETERS.trunk(),
    uniforms: { noiseTexture: { value: source.textures.noiseTexture }, time: { value: 0 } },
  })
}
