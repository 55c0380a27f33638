import { tileLocalToLonLat } from '@/core/tileMaths'
import type { CityFrame } from '../ground/CityGround'
import type { RealizedTile, StreetEntry } from '../records'
import { hashInts } from '../seededRandom'

const PRIORITY = { trunk: 'high', primary: 'high', secondary: 'medium', residential: 'low', service: 'low' } as const

/** The roads of a tile, in the format of the map data of real cities. */
export function writeStreets({ gx, gz, tileX, tileY, roads }: RealizedTile, frame: CityFrame, seed: number) {
  return roads.map((road, i): StreetEntry => {
    const coordinates = road.points.map(({ x, z }) => tileLocalToLonLat(x, z, frame.zoom, tileX, tileY))
    return {
      name: '',
      center: coordinates[Math.floor(coordinates.length / 2)],
      coordinates,
      osm_id: hashInts(seed, gx, gz, i),
      osm_type: 'way',
      type: road.type,
      category: 'street',
      priority: PRIORITY[road.type],
      tile_metadata: {
        tile_x: tileX,
        tile_y: tileY,
        world_bounds: {
          min_x: 0,
          max_x: frame.tilesX * frame.tileSize,
          min_z: 0,
          max_z: frame.tilesY * frame.tileSize,
        },
      },
    }
  })
}
