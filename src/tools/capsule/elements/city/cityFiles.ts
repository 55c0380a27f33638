import type { CityscapeCity } from '../../params/defaults/city'
import { CITYSCAPE_CENTER_TILES, tilesAround } from './centerTiles'

/** The houses of a tile, as a path in the asset tree. */
export const housesFile = (city: CityscapeCity, tileKey: string) => `tiles/${city}/optimized/${tileKey}.glb`

/** All lists lie with those of New York, whatever city it is. */
export const treesFile = (tileKey: string) => `tiles/nyc-final/optimized/${tileKey}_trees.json`

/** What stands behind the looks that come with the studio. Every build for computers carries these files. */
export const POSTER_CITY_FILES: readonly string[] = (['nyc', 'london'] as const).flatMap((city) =>
  tilesAround(CITYSCAPE_CENTER_TILES[city]).flatMap(({ key }) => [housesFile(city, key), treesFile(key)]),
)
