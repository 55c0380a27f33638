/*
 * Assembles the record of the generated city from a seed and a size, in the same shape as a real
 * city's, so that `deriveCityConfig` can complete it in the same way. The seed is only stored; the
 * look is the same for every seed. That look starts as a deep copy of Amsterdam's, over which
 * `pigeonGrey` lays its own colours and a few other values.
 */
import { PROCEDURAL_ORIGIN_TILE, PROCEDURAL_TILE_SIZE, PROCEDURAL_ZOOM, VIRTUAL_FOLDER } from '../proceduralTiles'
import { tileCenterLonLat } from '../tileMaths'
import { amsterdam } from './amsterdam'
import type { CityData, CityVisuals } from './types'
import { rgb } from './values'

/** Builds the record of a city that is generated from a seed. The generator adds its landmarks later. */
export function buildProceduralCityConfig(seed: number, tilesX: number, tilesY: number): CityData {
  // Each generated city starts at this same north-west tile and grows east and south with its
  // size. The last tile is inclusive: from column 2000, a width of 6 ends at 2005 and a width of 1
  // at 2000 itself.
  const { x, y } = PROCEDURAL_ORIGIN_TILE
  const { latRad, lonRad } = tileCenterLonLat(PROCEDURAL_ZOOM, x + tilesX / 2, y + tilesY / 2)
  // Each call returns new objects, so an earlier generated city isn't affected by the next.
  // `totalLandmarks` is a plain number that doesn't follow `landmarks`, so code that adds
  // landmarks has to update the count itself. `globe` is in degrees, hence the conversion from
  // radians.
  return {
    id: 'procedural',
    name: '?',
    world: { tileSize: PROCEDURAL_TILE_SIZE, unitsPerMeter: 1 },
    osm: {
      zoomLevel: PROCEDURAL_ZOOM,
      tileBounds: { minX: x, maxX: x + tilesX - 1, minY: y, maxY: y + tilesY - 1 },
    },
    terrain: { useRuntimeDisplacement: false },
    visuals: pigeonGrey(),
    // These folders don't exist. The generator answers requests for their files.
    assets: {
      tiles: `${VIRTUAL_FOLDER}tiles/`,
      streets: `${VIRTUAL_FOLDER}streets/`,
      places: `${VIRTUAL_FOLDER}places/`,
      maps: `${VIRTUAL_FOLDER}maps/`,
    },
    globe: { lat: (latRad * 180) / Math.PI, lon: (lonRad * 180) / Math.PI },
    validation: { totalLandmarks: 0 },
    landmarks: {},
    procedural: { seed, tilesX, tilesY },
  }
}

/** Returns Amsterdam's look in other colours. It is a copy, so that tuning one city doesn't change the other. */
function pigeonGrey(): CityVisuals {
  // The clone has to be deep because the spreads below copy only one level and would leave nested
  // colours and vectors shared. In `cityConfigs`, Amsterdam is derived before this runs, so the
  // clone already contains the post-processing defaults, including its own `sunDirection`. Without
  // that order, the later shallow merge would put the defaults' own vector into this record.
  const look = structuredClone(amsterdam.visuals)
  // Groups that spread `look` keep Amsterdam's values for the keys they don't name, such as the
  // water's `fresnelPower`. `atmosphere`, `fog` and `lighting` are replaced whole, so an optional
  // fog value of Amsterdam's would not carry over. `ambient` isn't named at all and comes across
  // unchanged.
  return {
    ...look,
    atmosphere: {
      description: 'A city from nowhere - feathered in pigeon grays and neck-sheen iridescence, different every time',
    },
    building: {
      ...look.building,
      baseColor: rgb(0.46, 0.49, 0.56),
      tipColor: rgb(0.75, 0.76, 0.8),
      windowTint: rgb(1, 1, 1),
      warmth: 1,
      variation: 0.45,
      heightColorMix: 0.25,
      gradientPower: 1.3,
      heightBrightnessMin: 0.72,
      heightFadeMax: 35,
      heightGradientBrightMin: 1.04,
      heightGradientBrightMax: 0.88,
      wallShadeStrength: 0.25,
      aoMixMin: 0.8,
      stoneTint: rgb(1.22, 1.22, 1.24),
      brickTint: rgb(1.05, 0.82, 0.85),
      glassColor: rgb(0.36, 0.32, 0.5),
      glassMix: 0.6,
      concreteTint: rgb(0.92, 0.95, 1.04),
      woodTint: rgb(0.35, 0.36, 0.42),
      plasterTint: rgb(1.3, 1.29, 1.26),
      metalTint: rgb(0.86, 0.88, 0.94),
      roofMix: 1,
      roofTilesColor: rgb(0.32, 0.3, 0.36),
      roofMetalColor: rgb(0.44, 0.45, 0.5),
      roofConcreteColor: rgb(0.38, 0.39, 0.44),
      roofGlassColor: rgb(0.38, 0.34, 0.5),
      roofThatchColor: rgb(0.42, 0.38, 0.36),
      roofGrassColor: rgb(0.25, 0.38, 0.3),
      roofTarColor: rgb(0.13, 0.13, 0.16),
      rimColorDark: rgb(0.1, 0.22, 0.17),
      rimColorLight: rgb(0.68, 0.52, 0.78),
      rimStrength: 0.6,
      rimPower: 2.4,
      windowWarmth: 0.2,
      windowWarmColor: rgb(1, 0.52, 0.2),
      windowWarmIntensity: 1.8,
      // Some buildings have windows in the green of a pigeon's neck.
      windowNeonColor: rgb(0.4, 0.9, 0.72),
      windowNeonShare: 0.3,
      facadeHeightMin: 1.05,
      facadeHeightMax: 1.05,
    },
    fog: { color: rgb(0.72, 0.71, 0.76), density: 0.00035 },
    lighting: {
      skyColor: rgb(0.9, 0.9, 0.94),
      groundColor: rgb(0.52, 0.5, 0.52),
      fogColor: rgb(0.8, 0.8, 0.85),
    },
    tree: {
      ...look.tree,
      baseColor: rgb(0.2, 0.36, 0.28),
      tipColor: rgb(0.45, 0.36, 0.55),
      barkColor: rgb(0.24, 0.23, 0.26),
      barkHighlight: rgb(0.38, 0.36, 0.42),
    },
    road: {
      ...look.road,
      baseColor: rgb(0.28, 0.29, 0.32),
      lightColor: rgb(1, 0.72, 0.42),
      laneColor: rgb(0.93, 0.93, 0.95),
    },
    water: {
      ...look.water,
      color: rgb(0.36, 0.4, 0.47),
      waves: true,
      waveMinArea: 1_200_000,
    },
    grass: {
      ...look.grass,
      color: rgb(0.26, 0.42, 0.33),
      warmth: 0,
    },
    terrain: {
      ...look.terrain,
      warmSage: rgb(0.32, 0.38, 0.33),
      coolGreen: rgb(0.27, 0.36, 0.33),
      neutralGreen: rgb(0.3, 0.37, 0.34),
    },
    postProcessing: {
      ...look.postProcessing,
      sunRaysWarmth: rgb(1, 0.95, 0.9),
      filmGrainIntensity: 0.05,
    },
  }
}
