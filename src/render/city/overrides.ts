import { Color, type ShaderMaterial } from 'three'

/** Values of the tuning console, by the surface's name and their own. */
export type ShaderOverrides = Record<string, Record<string, unknown>>

/** What tuning may change on each kind of surface: its own names, and the uniforms that hold them. */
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

/** Each kind is known by a uniform that only it has. Buildings are tuned elsewhere. */
const MARKS = {
  waterColor: 'water',
  grassColor: 'grass',
  treeVariation: 'tree',
  barkColor: 'trunk',
  headlightSpacing: 'road',
  terrainWarmSage: 'terrain',
} as const

/** What is of the wrong kind, or has no uniform, is passed over. */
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

/** "#rrggbb" is taken as it is written, like all colours of the city. */
export function writeColor(color: Color, value: unknown): void {
  if (!value || (typeof value !== 'string' && typeof value !== 'number')) return
  if (typeof value !== 'string' || !value.startsWith('#')) {
    color.set(value)
    return
  }
  const hex = Number.parseInt(value.slice(1), 16) || 0
  color.setRGB(((hex >> 16) & 255) / 255, ((hex >> 8) & 255) / 255, (hex & 255) / 255)
}
