/*
 * Maps the names of building settings to the uniforms behind them, as plain data without access to
 * any material. Small groups are written out first; their uniforms are then collected so that the
 * main record can take over the remaining building defaults under their own names. The result
 * nests landmark, facade and roof groups, while the window groups stay separate.
 */
import { BUILDING_DEFAULTS } from '@/core/cities/buildingDefaults'

/**
 * Names of the uniforms that hold the console's settings of buildings. ".x", ".y" or ".z" after a name means a part of
 * a vector, ".rgb" a colour as factors, which may exceed 1, and ".tint" the same colour as text.
 */
export interface Uniforms {
  readonly [field: string]: string | Uniforms
}

/**
 * Joins prefix and field in camel case: 'windowGlow' with 'strength' gives { strength:
 * 'windowGlowStrength' }.
 */
const prefixed = (prefix: string, ...fields: string[]): Uniforms =>
  Object.fromEntries(fields.map((field) => [field, prefix + field[0].toUpperCase() + field.slice(1)]))

export const windowGlow = prefixed('windowGlow', 'strength', 'softness')

/**
 * Both warm colour entries point to one uniform, as do both tint entries, so a write through one
 * also changes what the other reads.
 */
export const windows: Uniforms = {
  enabled: 'windowsEnabled',
  ...prefixed('window', 'scale', 'size', 'brightness', 'aspect', 'opacity', 'shininess', 'reflectivity', 'coverage'),
  ...prefixed('window', 'warmth', 'warmIntensity'),
  warmColor: 'windowWarmColor.tint',
  warmColorHdr: 'windowWarmColor.rgb',
  tint: 'windowTint.tint',
  tintHdr: 'windowTint.rgb',
  ...prefixed('window', 'lightBaseMin', 'lightBaseMax', 'lightWave', 'dimMultiplier', 'typeWarmMax', 'typeCoolMax'),
  ...prefixed('window', 'fadeStart', 'fadeEnd'),
}

const landmark: Uniforms = {
  ...prefixed('landmark', 'warmGold', 'coolBronze', 'patina', 'surfaceScale', 'patinaScale'),
  patinaOffsetX: 'landmarkPatinaOffset.x',
  patinaOffsetY: 'landmarkPatinaOffset.y',
  ...prefixed('landmark', 'patinaMin', 'patinaMax', 'patinaHeight', 'patinaMix', 'patinaTint'),
  ...prefixed('landmark', 'surfaceMin', 'surfaceMax', 'specPower', 'specStrength', 'specMix', 'specColor'),
  ...prefixed('landmark', 'hemiGround', 'hemiSky', 'heightMin', 'heightMax'),
  lightDirX: 'landmarkLightDir.x',
  lightDirY: 'landmarkLightDir.y',
  lightDirZ: 'landmarkLightDir.z',
}

const facadeTints: Uniforms = {
  stone: 'stoneTint.rgb',
  brick: 'brickTint.rgb',
  glass: 'glassColor.rgb',
  glassMix: 'glassMix',
  concrete: 'concreteTint.rgb',
  wood: 'woodTint.rgb',
  plaster: 'plasterTint.rgb',
  metal: 'metalTint.rgb',
}

/**
 * These names carry no suffix, so each stands for the whole value of its uniform.
 */
const roofColors: Uniforms = {
  tiles: 'roofTilesColor',
  metal: 'roofMetalColor',
  concrete: 'roofConcreteColor',
  glass: 'roofGlassColor',
  thatch: 'roofThatchColor',
  grass: 'roofGrassColor',
  tar: 'roofTarColor',
}

/**
 * The suffix is cut off so that entries compare with plain uniform names: 'landmarkLightDir.x' and
 * 'landmarkLightDir.y' both become 'landmarkLightDir', which the set holds once.
 */
const grouped = new Set(
  [windowGlow, windows, landmark, facadeTints, roofColors].flatMap((group) =>
    Object.values(group).map((place) => String(place).split('.')[0]),
  ),
)

/**
 * A default that no group names appears here by itself, under its own name. One that is added to a
 * group disappears from this level, which keeps a uniform from being listed twice.
 */
export const building: Uniforms = {
  ...{ baseColor: 'baseColor', tipColor: 'tipColor', warmth: 'warmth', variation: 'buildingVariation' },
  ...Object.fromEntries(
    Object.keys(BUILDING_DEFAULTS)
      .filter((name) => !grouped.has(name))
      .map((name) => [name, name]),
  ),
  landmark,
  facadeTints,
  roofColors,
}
