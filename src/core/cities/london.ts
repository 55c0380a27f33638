/*
 * Defines the two maps of London, a small one of 6 by 6 tiles and a large one of 12 by 12, which
 * `mapCity` expands into full records. They have separate landmarks, folders and tile bounds, but
 * share the objects for the look and the custom models. The shared values of `sharedLook` are
 * spread first in their groups, so a key that London sets itself wins over them.
 */
import landmarks from './landmarks/london.json'
import abridgedLandmarks from './landmarks/london-abridged.json'
import { mapCity } from './mapCity'
import { asphalt, litWindows, meadow } from './sharedLook'
import type { CityVisuals } from './types'
import { rgb } from './values'

/** The look of both maps of London. They share this record, so that tuning one also changes the other. */
const look: CityVisuals = {
  atmosphere: { description: 'Overcast, grey, classic British architecture' },
  fog: { color: rgb(0.5, 0.5, 0.5), density: 0.0008 },
  lighting: {
    skyColor: rgb(0.75, 0.77, 0.8),
    groundColor: rgb(0.85, 0.83, 0.8),
    fogColor: rgb(0.9, 0.9, 0.95),
  },
  building: {
    ...litWindows,
    baseColor: rgb(0.48, 0.45, 0.42),
    tipColor: rgb(0.55, 0.52, 0.5),
    windowTint: rgb(1.3, 1.4, 1.6),
    warmth: 1.15,
    variation: 0.5,
    windowBrightness: 1.15,
    windowShininess: 0.72,
    windowReflectivity: 0.46,
    windowWarmth: 0.16,
    stoneTint: rgb(2.3, 2.28, 2.45),
    brickTint: rgb(1.4, 0.8, 0.62),
    concreteTint: rgb(1.5, 1.5, 1.62),
    woodTint: rgb(0.62, 0.62, 0.66),
    plasterTint: rgb(1.42, 1.36, 1.18),
    metalTint: rgb(0.85, 0.92, 1.12),
    brickUvScale: 28,
    heightColorMix: 0.25,
    heightBrightnessMin: 0.85,
    heightGradientBrightMin: 1.15,
    heightGradientBrightMax: 0.85,
    rimColorDark: rgb(0.08, 0.09, 0.1),
    roofTilesColor: rgb(0.58, 0.4, 0.32),
    roofMetalColor: rgb(0.4, 0.52, 0.62),
    roofConcreteColor: rgb(0.18, 0.19, 0.23),
    roofGrassColor: rgb(0.28, 0.36, 0.27),
    roofTarColor: rgb(0.1, 0.105, 0.13),
    roofTileScale: 0.5,
    roofMetalPanelVar: 0.05,
    rimPower: 4,
  },
  tree: {
    baseColor: rgb(0.32, 0.42, 0.28),
    tipColor: rgb(0.48, 0.58, 0.38),
    lightSpacing: 80,
    treeVariation: 0.15,
    rimStrength: 0.35,
    translucency: 0.2,
    barkColor: rgb(0.35, 0.28, 0.2),
    barkHighlight: rgb(0.48, 0.4, 0.3),
  },
  road: {
    ...asphalt,
    lightColor: rgb(1, 0.882, 0.561),
    laneColor: rgb(0.94, 0.88, 0.58),
    lightSpacing: 43,
    headlightIntensity: 0.6,
    headlightSizeMin: 8,
    headlightSizeMax: 40,
    roadNoiseStrength: 0.24,
    roadAoStrength: 0.3,
    roadEdgeDarkenStrength: 0.39,
    roadSheenStrength: 0.16,
    roadPatchStrength: 0.28,
    roadStreakStrength: 0.22,
    roadCrownStrength: 0.14,
    roadLaneMarkStrength: 0.36,
  },
  water: {
    color: rgb(0.32, 0.36, 0.34),
    fresnelStrength: 1.5,
    fresnelPower: 2.5,
  },
  grass: {
    color: rgb(0.3, 0.4, 0.27),
    noiseStrength: 0.02,
    fresnelDarken: 0.25,
    warmth: 0.08,
    rimStrength: 0.12,
  },
  terrain: {
    ...meadow,
    warmSage: rgb(0.38, 0.42, 0.34),
    coolGreen: rgb(0.32, 0.4, 0.38),
    neutralGreen: rgb(0.35, 0.41, 0.36),
  },
}

/**
 * The key is the landmark's reference, in the same form as the keys of `landmarks`. Both maps hold
 * this one object, so a change to the model's placement shows in both.
 */
const customModels = {
  'way/204068874': { name: 'London Eye', model: './models/london/london-eye.glb', scale: 10, rotation: -4, baseY: 0 },
}

/**
 * The id and the folder differ: the folder `london` belongs to this small map, while the city with
 * the id `london` reads from `london-final`. `globe` is written by hand and independent of the
 * centre that `deriveCityConfig` computes, about 51.5088, -0.1319.
 */
export const londonAbridged = mapCity({
  id: 'london-abridged',
  name: 'London Demo',
  folder: 'london',
  tileSize: 1522,
  tileBounds: { minX: 8183, maxX: 8188, minY: 5445, maxY: 5450 },
  globe: { lat: 51.51, lon: -0.13 },
  landmarks: abridgedLandmarks,
  customModels,
  visuals: look,
})

/**
 * These tiles enclose those of the small map, but positions can't be carried over from one to the
 * other, since each world starts at its own north-west tile. Tile column 8183 begins at x = 0
 * there and at 3 * 1523 = 4569 here; row 5445 begins at z = 0 there and at 2 * 1523 = 3046 here.
 */
export const london = mapCity({
  id: 'london',
  name: 'London',
  folder: 'london-final',
  tileSize: 1523,
  tileBounds: { minX: 8180, maxX: 8191, minY: 5443, maxY: 5454 },
  globe: { lat: 51.515, lon: -0.135 },
  landmarks,
  customModels,
  visuals: look,
})
