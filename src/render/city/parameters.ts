import type { CityVisuals } from '@/core/cities/types'
import { type Rgb, rgb, type Vec2, type Vec3 } from '@/core/cities/values'

type Value = number | boolean | Rgb | Vec2 | Vec3

/**
 * The uniforms of each surface except buildings, with the values of a city. `createSurface` declares them in the
 * fragment shader. Buildings have theirs in `BUILDING_DEFAULTS`.
 */
export const SURFACE_PARAMETERS = {
  road: ({ road }) => ({
    baseColor: road.baseColor,
    lightColor: road.lightColor,
    headlightIntensity: road.headlightIntensity,
    headlightSpacing: road.lightSpacing, // m
    headlightSizeMin: road.headlightSizeMin,
    headlightSizeMax: road.headlightSizeMax,
    roadNoiseScale: road.roadNoiseScale,
    roadNoiseStrength: road.roadNoiseStrength,
    roadAoStrength: road.roadAoStrength,
    roadEdgeDarkenWidth: road.roadEdgeDarkenWidth,
    roadEdgeDarkenStrength: road.roadEdgeDarkenStrength,
    roadLaneMarkStrength: road.roadLaneMarkStrength,
  }),
  water: ({ water }) => ({
    waterColor: water.color,
    fresnelStrength: water.fresnelStrength,
    fresnelPower: water.fresnelPower,
  }),
  /** Distances from the camera, in metres, between which the crests on open water fade out. */
  waves: ({ water }) => ({
    waveFadeStart: water.waveFadeStart ?? 500,
    waveFadeEnd: water.waveFadeEnd ?? 2200,
  }),
  grass: ({ grass }) => ({
    grassColor: grass.color,
    noiseStrength: grass.noiseStrength,
    fresnelDarken: grass.fresnelDarken,
    warmth: grass.warmth,
    rimStrength: grass.rimStrength,
  }),
  terrain: ({ terrain }) => ({
    terrainWarmSage: terrain.warmSage,
    terrainCoolGreen: terrain.coolGreen,
    terrainNeutralGreen: terrain.neutralGreen,
    biomeNoiseScale1: terrain.biomeNoiseScale1,
    biomeNoiseScale2: terrain.biomeNoiseScale2,
    biomeNoiseScale3: terrain.biomeNoiseScale3,
    patchNoiseScale: terrain.patchNoiseScale,
    patchStrength: terrain.patchStrength,
    detailNoiseScale: terrain.detailNoiseScale,
    detailStrength: terrain.detailStrength,
  }),
  tree: ({ tree }) => ({
    baseColor: tree.baseColor,
    tipColor: tree.tipColor,
    treeVariation: 0.15,
    rimStrength: 0.35,
    translucency: 0.2,
  }),
  trunk: () => ({
    barkColor: rgb(0.35, 0.28, 0.2),
    barkHighlight: rgb(0.48, 0.4, 0.3),
  }),
} satisfies Record<string, (look: CityVisuals) => Record<string, number | Rgb>>

/**
 * GLSL declarations of those parameters that the shader uses. Declaring all could exceed the limit for uniforms on
 * phones.
 */
export const declareParameters = (parameters: Readonly<Record<string, Value>>, glsl: string): string =>
  Object.entries(parameters)
    .filter(([name]) => new RegExp(`\\b${name}\\b`).test(glsl))
    .map(([name, value]) => `uniform ${glslType(value)} ${name};\n`)
    .join('')

function glslType(value: Value): string {
  if (typeof value !== 'object') return typeof value === 'boolean' ? 'bool' : 'float'
  return `vec${Object.keys(value).length}`
}
