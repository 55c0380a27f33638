import { tileAt, tileLocalToLonLat, tileNorth, tileWest } from '@/core/tileMaths'
import { clipPolylineToRect, type Point, polylineLength, regularPolygon } from '@/procgen/geometry2d'
import { tileFrame } from '@/procgen/tiles/tileFrame'
import type { NamedRoad } from '../ground/mainRoads'
import type { SketchGround } from '../ground/SketchGround'
import { toPlan } from '../ground/sketch'
import { type MapCityId, type SketchArea, sketchAreas } from '../landmarks'

/** Length of all roads in a places file after which it leaves out those without a name. Metres. */
const ROADS_AMONG_PLACES = 7000
/**
 * How many street names of a tile have high priority. Each label costs a texture, so the longest streets come first.
 */
const IMPORTANT_STREETS = 8
/**
 * Landmarks up to this far outside a tile are listed there too, so that their labels stay while the bird changes tiles.
 * Metres.
 */
const BORDER = 150

type LonLat = [lon: number, lat: number]

interface Place {
  name: string
  center: LonLat
  coordinates: LonLat[] | null
  osm_id: number
  osm_type: string
  type: string
  category: string
  priority?: 'high' | 'medium' | 'low'
  tile_metadata: { tile_x: number; tile_y: number }
}

/** The named places of a tile, and its streets, along which cars drive and lamps stand. */
export class TilePlaces {
  readonly #ground: SketchGround
  readonly #tile: Place['tile_metadata']
  readonly #frame: ReturnType<typeof tileFrame>

  constructor(ground: SketchGround, gx: number, gz: number) {
    const { baseTileX, baseTileY, tileSize } = ground.frame
    this.#ground = ground
    this.#frame = tileFrame(gx, gz, tileSize)
    this.#tile = { tile_x: baseTileX + gx, tile_y: baseTileY + gz }
  }

  /** Every street of the tile, down to the lanes between the houses. */
  streets(): Place[] {
    const lanes = this.#ground
      .cellsIn(this.#frame)
      .flatMap(({ plan }) => plan?.streets ?? [])
      .map(({ points }): NamedRoad => ({ name: '', type: 'residential', points }))
    return this.#list([...this.#ground.roadsIn(this.#frame), ...lanes])
  }

  /**
   * Lists named roads first, then the others, both from the longest to the shortest. Roads without a name are left out
   * once the list is longer than `most` metres.
   */
  #list(roads: NamedRoad[], most = Infinity): Place[] {
    const pieces = roads
      .flatMap((road) => {
        const id = streetId(road)
        return clipPolylineToRect(road.points, this.#frame).map((points) => ({ ...road, id, points }))
      })
      .filter(({ points }) => polylineLength(points) > 30)
      .sort(
        (a, b) => Number(b.name !== '') - Number(a.name !== '') || polylineLength(b.points) - polylineLength(a.points),
      )
    const important = new Set([...new Set(pieces.map(({ name }) => name))].slice(0, IMPORTANT_STREETS))
    let length = 0
    return pieces.flatMap(({ id, name, type, points }) => {
      length += polylineLength(points)
      if (!name && length > most) return []
      const coordinates = points.map((p) => this.#lonLat(p))
      const mean = (axis: 0 | 1) => coordinates.reduce((sum, p) => sum + p[axis], 0) / coordinates.length
      const isImportant = name !== '' && important.has(name)
      return {
        name,
        center: [round(mean(0)), round(mean(1))] as LonLat,
        coordinates,
        osm_id: id,
        osm_type: 'way',
        type: name && !isImportant && type !== 'service' ? 'tertiary' : type, // lanes have no lamps
        category: 'street',
        priority: isImportant ? 'high' : 'medium',
        tile_metadata: this.#tile,
      } satisfies Place
    })
  }

  areas(): Place[] {
    const { city, frame } = this.#ground
    return sketchAreas(city)
      .filter((area) => {
        const { x, y } = tileAt(frame.zoom, area)
        return x === this.#tile.tile_x && y === this.#tile.tile_y
      })
      .map((area) => {
        const outline = regularPolygon(toPlan(frame, [area.lon, area.lat]), area.radius, 12)
        return {
          ...this.#item(area, area.local),
          coordinates: outline.map((p) => this.#lonLat(p)),
          ...areaClass(area),
        }
      })
  }

  landmarks(): Place[] {
    const { minX, maxX, minZ, maxZ } = this.#frame
    return this.#ground.sketch.landmarks
      .filter(({ x, z, key }) => {
        const isNear = x > minX - BORDER && x < maxX + BORDER && z > minZ - BORDER && z < maxZ + BORDER
        return isNear && !key.startsWith('custom/')
      })
      .map((landmark) => ({
        ...this.#item(landmark, landmark.local),
        type: landmark.type,
        category: landmark.category,
      }))
  }

  /** The content of the tile's places file. */
  record() {
    const { tile_x: x, tile_y: y } = this.#tile
    const { zoom } = this.#ground.frame
    const roads = this.#ground.roadsIn(this.#frame)
    const [areas, landmarks, streets] = [this.areas(), this.landmarks(), this.#list(roads, ROADS_AMONG_PLACES)]
    const count = (priority: Place['priority']) => streets.filter((street) => street.priority === priority).length
    return {
      tile: `${zoom}_${x}_${y}`,
      bounds: {
        west: tileWest(zoom, x),
        south: tileNorth(zoom, y + 1),
        east: tileWest(zoom, x + 1),
        north: tileNorth(zoom, y),
      },
      areas,
      landmarks,
      streets,
      stats: {
        total_areas: areas.length,
        total_landmarks: landmarks.length,
        total_streets: streets.length,
        streets_by_priority: { high: count('high'), medium: count('medium'), low: count('low') },
      },
    }
  }

  #item({ key, lat, lon }: { key: string; lat: number; lon: number }, name: string) {
    const [osm_type, id] = key.split('/')
    return {
      name,
      center: [lon, lat] as LonLat,
      coordinates: null,
      osm_id: Number(id),
      osm_type,
      tile_metadata: this.#tile,
    }
  }

  #lonLat({ x, z }: Point): LonLat {
    const { cx, cz } = this.#frame
    const { tile_x, tile_y } = this.#tile
    const [lon, lat] = tileLocalToLonLat(x - cx, z - cz, this.#ground.frame.zoom, tile_x, tile_y)
    return [round(lon), round(lat)]
  }
}

/** Rounds degrees to about a tenth of a metre. */
const round = (degrees: number) => Math.round(degrees * 1e6) / 1e6

const areaClass = ({ kind }: SketchArea) => ({ type: kind, category: kind === 'park' ? 'park' : 'neighborhood' })

/** An id that all pieces of a street share, on every tile. A street without a name is known by its two ends. */
function streetId({ name, points }: NamedRoad): number {
  const ends = [points[0], points[points.length - 1]].map(({ x, z }) => `${Math.round(x)} ${Math.round(z)}`)
  return 99_000_000_000 + [...(name || ends.join())].reduce((id, letter) => (id * 31 + letter.charCodeAt(0)) % 1e9, 7)
}

/** District names for phones, which don't read places files. */
export function areaLabels(city: MapCityId) {
  return {
    schema: 1,
    source: 'places',
    areas: sketchAreas(city)
      .filter(({ kind }) => kind !== 'park')
      .map((area) => ({
        name: area.local,
        center: [area.lon, area.lat],
        osmRef: area.key,
        ...areaClass(area),
        score: 12,
      })),
  }
}
