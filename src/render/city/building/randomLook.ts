/*
 * Draws a random look for buildings and writes it into the uniforms of a material. A table pairs
 * uniform names with either a range for a number or a function that makes a colour, and one pass
 * over it yields a plain record of values. Drawing and writing are separate steps, so
 * `ShaderManager` can draw once and write the same record to each material with a `windowTint`
 * uniform, which gives them one common look.
 */
import { Color, type ShaderMaterial } from 'three'

/** Values for uniforms of the building material, by name. */
export type BuildingValues = Record<string, number | Color>

type Range = readonly [low: number, high: number]
/**
 * Scales a random number from 0 to just under 1 onto the range. For [0.3, 3], a random 0.5 gives
 * 0.3 + 0.5 * 2.7 = 1.65.
 */
const draw = ([low, high]: Range) => low + Math.random() * (high - low)

/**
 * Returns a function instead of a colour, because the table below is built only once, when the
 * module loads. Each call then draws anew.
 */
const hue = (saturation: Range, lightness: Range) => () =>
  new Color().setHSL(Math.random(), draw(saturation), draw(lightness))
/**
 * Hue stays within 0.18 to 0.48 of the colour circle, about 65° to 173°, so the result can't turn
 * red or purple.
 */
const green = (saturation: Range, lightness: Range) => () =>
  new Color().setHSL(draw([0.18, 0.48]), draw(saturation), draw(lightness))

/** The range for each random value. The ranges allow wild looks, but never black on black. */
const CHOICES: Record<string, Range | (() => Color)> = {
  baseColor: hue([0, 0.8], [0.15, 0.85]),
  tipColor: hue([0, 0.8], [0.2, 0.9]),
  windowTint: hue([0.3, 1], [0.4, 0.95]),
  stoneTint: hue([0, 0.5], [0.3, 1]),
  brickTint: hue([0, 0.7], [0.3, 1]),
  concreteTint: hue([0, 0.4], [0.4, 1]),
  plasterTint: hue([0, 0.5], [0.5, 1]),
  metalTint: hue([0, 0.6], [0.3, 1]),
  glassColor: hue([0, 0.8], [0.2, 0.9]),
  woodTint: hue([0, 0.8], [0.3, 0.9]),
  roofTilesColor: hue([0, 0.8], [0.1, 0.7]),
  roofMetalColor: hue([0, 0.5], [0.2, 0.8]),
  roofConcreteColor: hue([0, 0.3], [0.2, 0.7]),
  roofGlassColor: hue([0.2, 0.8], [0.3, 0.9]),
  roofThatchColor: hue([0, 0.7], [0.2, 0.6]),
  roofTarColor: hue([0, 0.2], [0.05, 0.4]),
  roofGrassColor: green([0.3, 0.9], [0.2, 0.6]),
  rimColorDark: hue([0, 0.6], [0.05, 0.4]),
  rimColorLight: hue([0, 0.6], [0.2, 0.7]),
  windowScale: [0.3, 3],
  windowSize: [0.4, 2],
  windowBrightness: [0.2, 3],
  windowGlowStrength: [0, 2],
  windowGlowSoftness: [0.05, 0.6],
  windowLightBaseMin: [0, 0.6],
  windowLightBaseMax: [0.4, 1],
  windowLightWave: [0, 0.5],
  windowDimMultiplier: [0, 0.5],
  windowTypeWarmMax: [0, 1],
  windowTypeCoolMax: [0, 1],
  windowFrameWidth: [0, 0.12],
  windowFrameBrightness: [0.1, 1.2],
  windowMaskX: [0.15, 0.6],
  windowMaskY: [0.15, 0.65],
  windowVarianceMin: [0.5, 1],
  windowVarianceMax: [1, 2],
  glassMix: [0, 1],
  roofMix: [0, 1],
  rimStrength: [0, 1],
  heightColorMix: [0, 1],
  buildingVariation: [0, 1],
  roofDetailScale: [5, 18],
  roofTileScale: [0.15, 0.6],
  roofMetalScale: [0.2, 0.7],
  roofConcreteScale: [0.06, 0.22],
  roofGrooveStrength: [0.03, 0.18],
  roofFurnitureScale: [0.08, 0.22],
  rimPower: [1, 8],
  heightBrightnessMin: [0.2, 1],
  heightBrightnessMax: [0.7, 1.8],
  baseUvScale: [0.005, 0.08],
  aoUvScale: [0.5, 8],
  noiseUvScale: [2, 20],
  brickUvScale: [4, 40],
  mortarX: [0.7, 0.98],
  mortarY: [0.7, 0.98],
  plasterNoiseScale: [0.5, 8],
  plasterNoiseMin: [0.8, 0.98],
  plasterNoiseMax: [1.02, 1.2],
  baseNoiseMin: [0.9, 1],
  baseNoiseMax: [1, 1.1],
  brickNoiseScale: [5, 40],
  brickNoiseMin: [0.85, 1],
  brickNoiseMax: [1, 1.15],
  facadeHeightMin: [0.7, 1],
  facadeHeightMax: [1, 1.4],
  heightGradientBrightMin: [0.4, 1.4],
  heightGradientBrightMax: [0.5, 1.5],
  noiseMixMin: [0.7, 1],
  noiseMixMax: [1, 1.3],
  aoMixMin: [0.3, 1],
  aoMixMax: [0.8, 1.2],
  warmth: [0.6, 1.6],
}

export const randomBuildingValues = (): BuildingValues =>
  Object.fromEntries(
    Object.entries(CHOICES).map(([name, choice]) => [name, typeof choice === 'function' ? choice() : draw(choice)]),
  )

/** Writes the values into the material's uniforms. Values without a uniform are ignored. */
export function writeBuildingValues({ uniforms }: ShaderMaterial, values: BuildingValues): void {
  for (const [name, value] of Object.entries(values)) {
    if (!uniforms[name]) continue
    // Numbers are replaced, but colours are copied into the object that the uniform already holds.
    // Assigning them would make all materials written from one record share a single `Color`.
    if (typeof value === 'number') uniforms[name].value = value
    else uniforms[name].value.copy(value)
  }
}
