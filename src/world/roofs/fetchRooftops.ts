import { cityManager } from '@/core/CityManager'
import { readJson } from '@/core/readText'
import { tileKey } from '@/core/tileMaths'
import type { Rooftop } from '@/procgen/tiles/rooftops'
import { fetchFile } from '../tiles/tileThread'

/** Loads all roofs of the current city. Null for a generated city, whose roofs are loaded tile by tile. */
export const fetchRooftops = (): Promise<Rooftop[]> | null =>
  cityManager.currentCity === 'procedural' ? null : fetchList('rooftops.json')

/** Loads the roofs of one tile of a generated city. */
export const fetchRooftopsOnTile = (tile: string): Promise<Rooftop[]> => fetchList(`optimized/${tile}_rooftops.json`)

/** Finds roofs by their ids, in any city. Maps use it to mark the roofs that the player has visited. */
export async function findRooftops(ids: ReadonlySet<string>): Promise<Rooftop[]> {
  const tiles = new Set([...ids].map(tileOf))
  const list = (await fetchRooftops()) ?? (await Promise.all([...tiles].map(fetchRooftopsOnTile))).flat()
  return list.filter(({ id }) => ids.has(id))
}

function tileOf(id: string): string {
  const [gx, gz] = id.split('_').map(Number)
  const { zoom, baseTileX, baseTileY } = cityManager.getWorldFrame()
  return tileKey(zoom, baseTileX + gx, baseTileY + gz)
}

/** Loads a list of roofs. Returns an empty list after any error. */
async function fetchList(file: string): Promise<Rooftop[]> {
  try {
    const response = await fetchFile(cityManager.getAssetPath('tiles', file))
    const list: unknown = response.ok && (await readJson(response))
    return Array.isArray(list) ? list : []
  } catch {
    return []
  }
}
