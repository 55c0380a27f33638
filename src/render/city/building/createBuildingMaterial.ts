import type { ShaderMaterial } from 'three'
import { BUILDING_DEFAULTS } from '@/core/cities/buildingDefaults'
import { declareParameters } from '../parameters'
import { createSurface, FLAT, heightmapUniforms, type SurfaceSource, uniformsFrom } from '../surface'
import main from './building.frag.glsl?raw'
import vertexShader from './building.vert.glsl?raw'
import facades from './facades.glsl?raw'
import { parameterUniforms } from './parameters'
import roofs from './roofs.glsl?raw'
import surface from './surface.glsl?raw'
import windows from './windows.glsl?raw'

const pieces = [surface, facades, windows, roofs, main].join('\n')
const fragmentShader = declareParameters(BUILDING_DEFAULTS, pieces) + pieces

/** Creates the material for all buildings of a city. What differs between buildings is stored in vertex attributes. */
export function createBuildingMaterial(source: SurfaceSource): ShaderMaterial {
  const { building } = source.city.visuals
  const { baseColor, tipColor, windowTint, warmth, variation } = building
  return createSurface(source, {
    vertexShader,
    fragmentShader,
    defines: { USE_UV2_SEED: '' },
    // Moves buildings back in depth, so that the ground covers them where both lie in one plane.
    polygonOffset: true,
    polygonOffsetFactor: 1,
    polygonOffsetUnits: 1,
    uniforms: {
      ...heightmapUniforms(source.heightmap ?? FLAT),
      ...uniformsFrom({ baseColor, tipColor, windowTint, warmth, buildingVariation: variation, ...source.textures }),
      ...parameterUniforms(building),
      buildingSeed: { value: 0 },
      time: { value: 0 },
      bloomMode: { value: false },
      landmarkBoost: { value: 0 },
      perchFadeActive: { value: 0 },
      perchFadeNear: { value: 16 },
      perchFadeFar: { value: 80 },
      perchFadeMin: { value: 0 },
    },
  })
}
