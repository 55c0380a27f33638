import { type ShaderMaterial, Vector2 } from 'three'
import { FOLIAGE_CLUMP_WORLD_SIZE, getFoliageClumpTexture } from '../../textures/foliageClump'
import { createSurface, type SurfaceSource, uniformsFrom } from '../surface'
import grassShader from './grass.frag.glsl?raw'
import roadShader from './road.frag.glsl?raw'
import vertexShader from './surface.vert.glsl?raw'
import terrainShader from './terrain.frag.glsl?raw'
import waterShader from './water.frag.glsl?raw'

export function createRoadMaterial(source: SurfaceSource): ShaderMaterial {
  const { road } = source.city.visuals
  const { aoTexture, noiseTexture } = source.textures
  return createSurface(source, {
    vertexShader,
    fragmentShader: roadShader,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -3,
    uniforms: {
      ...uniformsFrom({
        aoTexture,
        noiseTexture,
        baseColor: road.baseColor,
        lightColor: road.lightColor,
        headlightSpacing: road.lightSpacing,
        headlightIntensity: road.headlightIntensity,
        headlightSizeMin: road.headlightSizeMin,
        headlightSizeMax: road.headlightSizeMax,
        roadNoiseScale: road.roadNoiseScale,
        roadNoiseStrength: road.roadNoiseStrength,
        roadAoStrength: road.roadAoStrength,
        roadEdgeDarkenWidth: road.roadEdgeDarkenWidth,
        roadEdgeDarkenStrength: road.roadEdgeDarkenStrength,
        roadLaneMarkStrength: road.roadLaneMarkStrength,
      }),
      surfaceLift: { value: 0 },
      time: { value: 0 },
    },
  })
}

/** Open water has moving crests. */
export function createWaterMaterial(source: SurfaceSource, openWater: boolean): ShaderMaterial {
  const { color, fresnelStrength, fresnelPower, waveFadeStart, waveFadeEnd } = source.city.visuals.water
  const waves = {
    time: { value: 0 },
    waveDir: { value: new Vector2(2, 1).normalize() },
    waveFadeStart: { value: waveFadeStart ?? 500 },
    waveFadeEnd: { value: waveFadeEnd ?? 2200 },
  }
  return createSurface(source, {
    vertexShader,
    fragmentShader: waterShader,
    uniforms: { ...uniformsFrom({ waterColor: color, fresnelStrength, fresnelPower }), ...(openWater && waves) },
    ...(openWater && {
      defines: { OPEN_WATER: '' },
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -1,
    }),
  })
}

export function createGrassMaterial(source: SurfaceSource): ShaderMaterial {
  const { color, noiseStrength, fresnelDarken, warmth, rimStrength } = source.city.visuals.grass
  const { noiseTexture } = source.textures
  return createSurface(
    source,
    {
      vertexShader,
      fragmentShader: grassShader,
      defines: foliage,
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -2,
      uniforms: {
        ...uniformsFrom({ grassColor: color, noiseStrength, fresnelDarken, warmth, rimStrength, noiseTexture }),
        clumpTexture: { value: getFoliageClumpTexture() },
        surfaceLift: { value: 0 },
      },
    },
    20,
  )
}

/** The ground under everything. */
export function createTerrainMaterial(source: SurfaceSource): ShaderMaterial {
  const { warmSage, coolGreen, neutralGreen, ...strengths } = source.city.visuals.terrain
  const { aoTexture, noiseTexture } = source.textures
  return createSurface(source, {
    vertexShader,
    fragmentShader: terrainShader,
    defines: foliage,
    uniforms: {
      ...uniformsFrom({
        terrainWarmSage: warmSage,
        terrainCoolGreen: coolGreen,
        terrainNeutralGreen: neutralGreen,
        ...strengths,
        aoTexture,
        noiseTexture,
      }),
      clumpTexture: { value: getFoliageClumpTexture() },
    },
  })
}

const foliage = { FOLIAGE_CLUMP_WORLD_SIZE: FOLIAGE_CLUMP_WORLD_SIZE.toFixed(1) }
