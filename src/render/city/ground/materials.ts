/*
 * Builds the materials of roads, water, grass and terrain from a city's values and the shared
 * textures. Each function pairs the common vertex shader with its own fragment shader and hands
 * both to `createSurface`. Their polygon offsets work together: a more negative offset wins where
 * surfaces lie in one plane, so roads cover grass and grass covers terrain.
 */
import { type ShaderMaterial, Vector2 } from 'three'
import { FOLIAGE_CLUMP_WORLD_SIZE, getFoliageClumpTexture } from '../../textures/foliageClump'
import { SURFACE_PARAMETERS } from '../parameters'
import { createSurface, type SurfaceSource, uniformsFrom } from '../surface'
import grassShader from './grass.frag.glsl?raw'
import roadShader from './road.frag.glsl?raw'
import vertexShader from './surface.vert.glsl?raw'
import terrainShader from './terrain.frag.glsl?raw'
import waterShader from './water.frag.glsl?raw'

export function createRoadMaterial(source: SurfaceSource): ShaderMaterial {
  const { aoTexture, noiseTexture } = source.textures
  // The `time` uniform is what lets `ShaderManager` find this material when it advances the clock.
  return createSurface(source, {
    vertexShader,
    fragmentShader: roadShader,
    parameters: SURFACE_PARAMETERS.road(source.city.visuals),
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -3,
    uniforms: uniformsFrom({ aoTexture, noiseTexture, surfaceLift: 0, time: 0 }),
  })
}

/** Creates the material of water. `openWater` adds moving wave crests. */
export function createWaterMaterial(source: SurfaceSource, openWater: boolean): ShaderMaterial {
  const { visuals } = source.city
  const { water, waves } = SURFACE_PARAMETERS
  // Spreading `false` adds nothing, so calm water gets no wave parameters, define or offset from
  // here. The wave direction has length 1: (2, 1) becomes about (0.89, 0.45).
  return createSurface(source, {
    vertexShader,
    fragmentShader: waterShader,
    parameters: { ...water(visuals), ...(openWater && waves(visuals)) },
    ...(openWater && {
      uniforms: { time: { value: 0 }, waveDir: { value: new Vector2(2, 1).normalize() } },
      defines: { OPEN_WATER: '' },
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -1,
    }),
  })
}

export function createGrassMaterial(source: SurfaceSource): ShaderMaterial {
  const { noiseTexture } = source.textures
  return createSurface(source, {
    vertexShader,
    fragmentShader: grassShader,
    parameters: SURFACE_PARAMETERS.grass(source.city.visuals),
    defines: foliage,
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -2,
    uniforms: uniformsFrom({ noiseTexture, clumpTexture: getFoliageClumpTexture(), surfaceLift: 0 }),
  })
}

/** Creates the material of the terrain, which lies under everything else. */
export function createTerrainMaterial(source: SurfaceSource): ShaderMaterial {
  const { aoTexture, noiseTexture } = source.textures
  return createSurface(source, {
    vertexShader,
    fragmentShader: terrainShader,
    parameters: SURFACE_PARAMETERS.terrain(source.city.visuals),
    defines: foliage,
    uniforms: uniformsFrom({ aoTexture, noiseTexture, clumpTexture: getFoliageClumpTexture() }),
  })
}

/**
 * `toFixed(1)` keeps a decimal point, since GLSL would read a bare 12 as an integer, but 12.0 as a
 * float.
 */
const foliage = { FOLIAGE_CLUMP_WORLD_SIZE: FOLIAGE_CLUMP_WORLD_SIZE.toFixed(1) }
