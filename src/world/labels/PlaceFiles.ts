import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { readJson } from '@/core/readText'
import { type FileAnswer, fetchFile } from '../tiles/tileThread'

export type LonLat = [lon: number, lat: number]

/** A street, an area or a landmark in the map data. */
export interface PlaceItem {
  name: string
  center: LonLat
  coordinates?: LonLat[] | null
  osm_id?: number
  osm_type?: string
  type?: string
  category?: string
  priority?: 'high' | 'medium' | 'low'
  /** The tile relative to whose centre the item is placed, even where the item reaches beyond that tile. */
  tile_metadata?: { tile_x: number; tile_y: number }
}

export interface PlaceRecord {
  areas: PlaceItem[]
  landmarks: PlaceItem[]
  streets: PlaceItem[]
}

/** Reference in the map data, such as "way/5022282". Null if the place has none. */
export const referenceOf = ({ osm_type, osm_id }: PlaceItem): string | null =>
  osm_type && osm_id ? `${osm_type}/${osm_id}` : null

const isAbsent = ({ status }: FileAnswer) => status === 404 || status === 410

/** Loads the named places of tiles. The files that were used last are cached. */
export class PlaceFiles {
  readonly #files = new Map<string, Promise<PlaceRecord>>()
  readonly #limit = isMobile() ? 4 : 24

  /** The named places of a tile. Never throws: after an error the result is empty, and the next call tries again. */
  loadPlaceData(tileKey: string): Promise<PlaceRecord> {
    const record = this.#files.get(tileKey) ?? this.#read(tileKey)
    this.#files.delete(tileKey)
    this.#files.set(tileKey, record)
    if (this.#files.size > this.#limit) this.#files.delete([...this.#files.keys()][0])
    return record
  }

  async #read(tileKey: string): Promise<PlaceRecord> {
    const nothing = { areas: [], landmarks: [], streets: [] }
    try {
      const places = await fetchFile(cityManager.getAssetPath('places', `${tileKey}.json`))
      if (places.ok) return { ...nothing, ...(await readJson(places)) }
      if (!isAbsent(places)) throw new Error(`Place data request failed (${places.status}): ${places.url}`)
      const streets = await fetchFile(cityManager.getAssetPath('streets', `${tileKey}.json`))
      if (streets.ok) return { ...nothing, streets: await readJson(streets) }
      if (!isAbsent(streets)) throw new Error(`Street data request failed (${streets.status}): ${streets.url}`)
    } catch (error) {
      this.#files.delete(tileKey)
      console.warn(`Failed to load place data for ${tileKey}:`, error)
    }
    return nothing
  }
}
