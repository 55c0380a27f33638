import { Color, type ShaderMaterial } from 'three'

/** Values that were set in the tuning console, by surface and then by setting. */
export type ShaderOverrides = Record<string, Record<string, unknown>>

/** The settings of each surface that can be tuned, each with the uniform that holds it. */
export const TUNABLE = {
  water: { color: 'waterColor', fresnelStrength: 'fresnelStrength', fresnelPower: 'fresnelPower' },
  grass: {
    color: 'grassColor',
    noiseStrength: 'noiseStrength',
    fresnelDarken: 'fresnelDarken',
    warmth: 'warmth',
    rimStrength: 'rimStrength',
  },
  tree: {
    baseColor: 'baseColor',
    tipColor: 'tipColor',
    variation: 'treeVariation',
    rimStrength: 'rimStrength',
    translucency: 'translucency',
  },
  trunk: { barkColor: 'barkColor', barkHighlight: 'barkHighlight' },
  road: {
    baseColor: 'baseColor',
    lightColor: 'lightColor',
    headlightIntensity: 'headlightIntensity',
    headlightSpacing: 'headlightSpacing',
    headlightSizeMin: 'headlightSizeMin',
    headlightSizeMax: 'headlightSizeMax',
    noiseScale: 'roadNoiseScale',
    noiseStrength: 'roadNoiseStrength',
    aoStrength: 'roadAoStrength',
    edgeDarkenWidth: 'roadEdgeDarkenWidth',
    edgeDarkenStrength: 'roadEdgeDarkenStrength',
  },
  terrain: {
    warmSage: 'terrainWarmSage',
    coolGreen: 'terrainCoolGreen',
    neutralGreen: 'terrainNeutralGreen',
    biomeNoiseScale1: 'biomeNoiseScale1',
    biomeNoiseScale2: 'biomeNoiseScale2',
    biomeNoiseScale3: 'biomeNoiseScale3',
    patchNoiseScale: 'patchNoiseScale',
    detailNoiseScale: 'detailNoiseScale',
    patchStrength: 'patchStrength',
    detailStrength: 'detailStrength',
  },
} satisfies Record<string, Record<string, string>>

/** Uniforms that identify the surface of a material: only that surface has them. Buildings are tuned elsewhere. */
const MARKS = {
  waterColor: 'water',
  grassColor: 'grass',
  treeVariation: 'tree',
  barkColor: 'trunk',
  headlightSpacing: 'road',
  terrainWarmSage: 'terrain',
} as const

/** Writes the tuned values into a material's uniforms. Values of the wrong type and unknown settings are ignored. */
export function overrideMaterial({ uniforms }: ShaderMaterial, overrides: ShaderOverrides): void {
  const mark = (Object.keys(MARKS) as (keyof typeof MARKS)[]).find((name) => uniforms[name])
  if (!mark) return
  const surface = MARKS[mark]
  const values = overrides[surface === 'trunk' ? 'tree' : surface] ?? {}
  for (const [name, uniform] of Object.entries(TUNABLE[surface])) {
    const value = values[name]
    const held = uniforms[uniform]
    if (held.value instanceof Color) writeColor(held.value, value)
    else if (typeof value === 'number') held.value = value
  }
}

/**
 * Sets a colour from a string or number. "#rrggbb" isn't converted to another colour space, like all colours of the
 * city.
 */
export function writeColor(color: Color, value: unknown): void {
  if (!value || (typeof value !== 'string' && typeof value !== 'number')) return
  if (typeof value !== 'string' || !value.startsWith('#')) {
    color.set(value)
    return
  }
  const hex = Number.parseInt(value.slice(1), 16) || 0
  color.setRGB(((hex >> 16) & 255) / 255, ((hex >> 8) & 255) / 255, (hex & 255) / 255)
}
