import type { CityscapeCity } from '../../params/defaults/city'
import { CITYSCAPE_CENTER_TILES, tilesAround } from './centerTiles'

/** Path of the houses of a tile in the asset tree. */
export const housesFile = (city: CityscapeCity, tileKey: string) => `tiles/${city}/optimized/${tileKey}.glb`

/** Path of the trees of a tile in the asset tree. The folder of New York holds those of all cities. */
export const treesFile = (tileKey: string) => `tiles/nyc-final/optimized/${tileKey}_trees.json`

/** The files of cities that the studio's own looks show. Every build for computers includes them. */
export const POSTER_CITY_FILES: readonly string[] = (['nyc', 'london'] as const).flatMap((city) =>
  tilesAround(CITYSCAPE_CENTER_TILES[city]).flatMap(({ key }) => [housesFile(city, key), treesFile(key)]),
)
