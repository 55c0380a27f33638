import type { ShaderMaterial } from 'three'
import { rgb } from '@/core/cities/values'
import { createSurface, type SurfaceSource, uniformsFrom } from '../surface'
import canopyFragment from './canopy.frag.glsl?raw'
import canopyVertex from './canopy.vert.glsl?raw'
import trunkFragment from './trunk.frag.glsl?raw'
import trunkVertex from './trunk.vert.glsl?raw'

export function createTreeMaterial(source: SurfaceSource): ShaderMaterial {
  const { baseColor, tipColor } = source.city.visuals.tree
  return createSurface(source, {
    vertexShader: canopyVertex,
    fragmentShader: canopyFragment,
    uniforms: uniformsFrom({
      baseColor,
      tipColor,
      treeVariation: 0.15,
      rimStrength: 0.35,
      translucency: 0.2,
      time: 0,
    }),
  })
}

export function createTrunkMaterial(source: SurfaceSource): ShaderMaterial {
  return createSurface(source, {
    vertexShader: trunkVertex,
    fragmentShader: trunkFragment,
    uniforms: uniformsFrom({
      barkColor: rgb(0.35, 0.28, 0.2),
      barkHighlight: rgb(0.48, 0.4, 0.3),
      noiseTexture: source.textures.noiseTexture,
      time: 0,
    }),
  })
}
