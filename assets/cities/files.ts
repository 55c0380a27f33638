import { getCityConfig } from '@/core/cities'
import { parseTileKey, tileKey } from '@/core/tileMaths'
import { POSTER_CITY_FILES } from '@/tools/capsule/elements/city/cityFiles'
import { type MapCityId, mapCityIds } from './landmarks'

/** Files made for every tile: the folder of the asset tree, and what stands before and after the tile's key. */
const tileFiles = {
  trees: ['tiles', 'optimized/', '_trees.json'],
  walls: ['tiles', 'optimized/', '_forcefields.json'],
  streets: ['streets', '', '.json'],
  places: ['places', '', '.json'],
  map: ['maps', '', '.webp'],
  scene: ['tiles', 'optimized/', '.glb'],
} as const

/** Files made once for a city. */
const cityFiles = {
  overview: (city: MapCityId) => `maps-overview/${city}.webp`,
  areas: (city: MapCityId) => `map-labels/${city}.json`,
  rooftops: (city: MapCityId) => `${rootOf(city, 'tiles')}rooftops.json`,
}

interface TileFile {
  city: MapCityId
  kind: keyof typeof tileFiles | 'houses'
  key: string
  gx: number
  gz: number
}

export type CityFile = TileFile | { city: MapCityId; kind: keyof typeof cityFiles }

/** A city's folder in the asset tree, such as "tiles/london-final/". */
const rootOf = (city: MapCityId, folder: (typeof tileFiles)[keyof typeof tileFiles][0]) =>
  getCityConfig(city).assets[folder].slice(2)

/**
 * Every file of a city, as paths in the asset tree. The scenes of tiles come last: once they are made, the city is
 * complete.
 */
export function filesOf(city: MapCityId): string[] {
  const { zoomLevel, tileBounds } = getCityConfig(city).osm
  const files = Object.values(cityFiles).map((path) => path(city))
  for (const [folder, start, end] of Object.values(tileFiles)) {
    for (let y = tileBounds.minY; y <= tileBounds.maxY; y++) {
      for (let x = tileBounds.minX; x <= tileBounds.maxX; x++) {
        files.push(rootOf(city, folder) + start + tileKey(zoomLevel, x, y) + end)
      }
    }
  }
  return files
}

/** The city and the kind of a file in the asset tree. Null if it belongs to no city. */
export function cityFile(path: string): CityFile | null {
  const file = mapFile(path)
  if (file || !POSTER_CITY_FILES.includes(path)) return file
  // Posters have New York without its streets, and look for the trees of London in the folder of New York.
  const houses = mapFile(path.replace('/nyc/', '/nyc-final/')) as TileFile | null
  return houses ? { ...houses, kind: 'houses' } : mapFile(path.replace('/nyc-final/', '/london/'))
}

function mapFile(path: string): CityFile | null {
  for (const city of mapCityIds) {
    for (const [kind, pathOf] of Object.entries(cityFiles)) {
      if (path === pathOf(city)) return { city, kind: kind as keyof typeof cityFiles }
    }
    for (const [kind, [folder, start, end]] of Object.entries(tileFiles)) {
      const root = rootOf(city, folder) + start
      if (!path.startsWith(root) || !path.endsWith(end)) continue
      const key = path.slice(root.length, -end.length)
      const tile = parseTileKey(key)
      const { zoomLevel, tileBounds } = getCityConfig(city).osm
      if (!tile || tile.zoom !== zoomLevel) continue
      const { minX, maxX, minY, maxY } = tileBounds
      if (tile.x < minX || tile.x > maxX || tile.y < minY || tile.y > maxY) continue
      return { city, kind: kind as keyof typeof tileFiles, key, gx: tile.x - minX, gz: tile.y - minY }
    }
  }
  return null
}
