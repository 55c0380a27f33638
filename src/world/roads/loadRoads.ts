import { cityManager } from '@/core/CityManager'
import { readJson } from '@/core/readText'
import { latLonToWorld, type WorldFrame } from '@/core/tileMaths'
import type { Rect } from '@/procgen/geometry2d'
import { tileFrame } from '@/procgen/tiles/tileFrame'
import type { TileTurn } from '../tileSection'
import { fetchFile } from '../tiles/tileThread'
import { createRoad, type Road } from './Road'

/** The properties of a street in a tile's street file, as far as they are used here. */
interface StreetItem {
  type: string
  coordinates?: readonly (readonly [lon: number, lat: number])[]
  tile_metadata?: { tile_x?: number | null; tile_y?: number | null }
}

/**
 * Loads the roads of a tile. Returns none if the tile has no street file. For generated cities a worker creates the
 * file.
 */
export async function loadRoads(tileKey: string, turn: TileTurn): Promise<Road[]> {
  const file = await fetchStreets(cityManager.getAssetPath('streets', `${tileKey}.json`))
  return (await turn()) ? readRoads(file, cityManager.getWorldFrame()) : []
}

async function fetchStreets(url: string): Promise<unknown> {
  try {
    const response = await fetchFile(url)
    return response.ok ? await readJson(response) : null
  } catch {
    return null
  }
}

/**
 * Reads the roads from a street file, which is a list or has one in `streets`. Streets without a line or a tile are
 * skipped.
 */
export function readRoads(file: unknown, frame: WorldFrame): Road[] {
  const items = Array.isArray(file) ? file : (file as { streets?: StreetItem[] } | null)?.streets
  const rects = new Map<string, Rect>() // roads of a tile share theirs, since a tile has hundreds
  const rectOf = ({ x, y }: { x: number; y: number }): Rect => {
    const key = `${x},${y}`
    const rect = rects.get(key) ?? tileFrame(x - frame.baseTileX, y - frame.baseTileY, frame.tileSize)
    rects.set(key, rect)
    return rect
  }
  return (items ?? []).flatMap(({ type, coordinates = [], tile_metadata = {} }: StreetItem) => {
    const { tile_x, tile_y } = tile_metadata
    if (tile_x == null || tile_y == null) return []
    const tile = { x: tile_x, y: tile_y }
    const line = coordinates.map(([lon, lat]) => latLonToWorld(frame, { lat, lon }, tile))
    return createRoad(type, line, rectOf(tile)) ?? []
  })
}
