/*
 * Turns a hand-written record into a complete one, with everything computed from the tile bounds,
 * zoom and tile size. The input object itself is changed and returned, so whoever holds it sees
 * the additions too.
 */
import { tileNorth, tileWest } from '../tileMaths'
import type { CityConfig, CityData, PostProcessingLook } from './types'
import { rgb, xyz } from './values'

export const POST_PROCESSING_DEFAULTS: PostProcessingLook = {
  edgeStrength: 0.5,
  pseudoNormalStrength: 0.45,
  filmGrainIntensity: 0.04,
  brightness: 1.1,
  gamma: 0.95,
  windowBloomStrength: 2.9,
  sunRaysWarmth: rgb(1, 0.92, 0.75),
  sunDirection: xyz(0.4, 0.7, 0.3),
}

/** Completes a city's record in place with its extent, geographic corners, counts and post-processing. */
export function deriveCityConfig(data: CityData): CityConfig {
  const city = data as CityConfig // complete only after the last line
  const { osm, world, visuals } = city
  const { minX, maxX, minY, maxY } = osm.tileBounds
  // Both bounds are inclusive, hence the 1: columns 8183 to 8188 are 6 tiles.
  const tilesX = maxX - minX + 1
  const tilesY = maxY - minY + 1
  const max_x = tilesX * world.tileSize
  const max_z = tilesY * world.tileSize

  osm.baseTile = { x: minX, y: minY }
  world.bounds = { min_x: 0, max_x, min_z: 0, max_z }
  world.center = { x: max_x / 2, z: max_z / 2 }

  // Rows count southwards and `tileNorth` gives a northern edge, so the southern edge of the last
  // row is the northern edge of the row after it. The eastern edge works likewise.
  const min_lat = tileNorth(osm.zoomLevel, maxY + 1)
  const max_lat = tileNorth(osm.zoomLevel, minY)
  const min_lon = tileWest(osm.zoomLevel, minX)
  const max_lon = tileWest(osm.zoomLevel, maxX + 1)
  city.geographic = {
    bounds: { min_lat, min_lon, max_lat, max_lon },
    center: { lat: (min_lat + max_lat) / 2, lon: (min_lon + max_lon) / 2 },
  }

  Object.assign(city.validation, { tilesX, tilesY, tileCount: tilesX * tilesY, worldAreaSqm: max_x * max_z })
  // The merge is shallow: a city without its own `sunDirection` holds the very object from the
  // defaults, and writing to that would change the defaults. Merging again gives the same values,
  // as happens with the look that both Londons share.
  visuals.postProcessing = { ...POST_PROCESSING_DEFAULTS, ...visuals.postProcessing }
  return city
}
