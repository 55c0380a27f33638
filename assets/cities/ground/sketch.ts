import { getCityConfig } from '@/core/cities'
import { lerpPoint, type Point, type Polygon, pointInPolygon, pointSegmentDistance } from '@/procgen/geometry2d'
import type { CityFrame } from '@/procgen/ground/CityGround'
import type { RoadClass } from '@/procgen/records'
import { LAWN_EDGE } from '../landmarkShapes/garden'
import { type MapCityId, type SketchLandmark, sketchLandmarks, sketchOf } from '../landmarks'
import { siteOf, waterOf } from './landmarkSite'
import type { WaterBody } from './Water'

type LonLat = [lon: number, lat: number]

interface ZoneEntry {
  name: string
  center: LonLat
  radius: number
  typical: number
  peak: number
}

/** The content of a `sketch.json`. `sketches/README.md` explains its members. */
interface SketchFile {
  water: { name: string; kind: string; line?: LonLat[]; width?: number | number[]; polygon?: LonLat[] }[]
  parks: { name: string; woods?: number; polygon: LonLat[] }[]
  walks?: { name: string; line: LonLat[] }[]
  roads: { name: string; class: RoadClass; line: LonLat[]; bridge?: true }[]
  rails?: { name: string; line: LonLat[] }[]
  heights: ZoneEntry[]
  posterHeights?: ZoneEntry[]
  base: { typical: number; peak: number }
}

/** Up to this distance from a park's edge a shore keeps its corners, since streets follow it. Metres. */
const WIDEST_QUAY = 25

const files = import.meta.glob<SketchFile>('../sketches/*/sketch.json', { import: 'default', eager: true })

export interface SketchRoad {
  name: string
  type: RoadClass
  points: Point[]
  bridge: boolean
}

/** Typical and greatest height of buildings around a place, metres. */
export interface HeightZone extends Point {
  name: string
  radius: number
  typical: number
  peak: number
}

export interface PlacedLandmark extends SketchLandmark, Point {
  /**
   * How a separate model of the landmark is used: it replaces the mesh in the tile, or stands alone, without such a
   * mesh.
   */
  model?: 'replaces' | 'alone'
}

/** A city's sketch, converted from degrees to the plan's metres. */
export interface Sketch {
  frame: CityFrame
  water: WaterBody[]
  /** The water in the ground of landmarks. */
  basins: WaterBody[]
  /** `woods` is the share of a park that trees cover densely. */
  parks: { name: string; woods: number; polygon: Polygon }[]
  walks: Point[][]
  roads: SketchRoad[]
  rails: Point[][]
  zones: HeightZone[]
  base: { typical: number; peak: number }
  landmarks: PlacedLandmark[]
}

export function readSketch(city: MapCityId, forPosters = false): Sketch {
  const file = files[`../sketches/${sketchOf(city)}/sketch.json`]
  const { osm, world, validation, customModels = {}, staticModels = [] } = getCityConfig(city)
  const modelOf = (key: string) => {
    if (key in customModels) return 'replaces'
    return staticModels.some(({ osmRef, name }) => key === (osmRef ?? `custom/${name}`)) ? 'alone' : undefined
  }
  const frame: CityFrame = {
    zoom: osm.zoomLevel,
    baseTileX: osm.baseTile.x,
    baseTileY: osm.baseTile.y,
    tileSize: world.tileSize,
    tilesX: validation.tilesX,
    tilesY: validation.tilesY,
  }
  const place = (at: LonLat) => toPlan(frame, at)
  const parks = file.parks.map(({ name, woods = 0, polygon }) => ({ name, woods, polygon: polygon.map(place) }))
  const landmarks = sketchLandmarks(city).map(
    (landmark): PlacedLandmark => ({
      ...landmark,
      ...place([landmark.lon, landmark.lat]),
      model: modelOf(landmark.key),
    }),
  )
  /** The lawns of gardens that lie in no park. */
  const lawns = landmarks
    .filter((at) => at.form === 'garden' && !parks.some(({ polygon }) => pointInPolygon(at, polygon)))
    .map((at) => ({ name: at.local, woods: 0, polygon: siteOf(at, -LAWN_EDGE) }))
  const toZone = ({ center, ...zone }: ZoneEntry) => ({ ...zone, ...place(center) })
  return {
    frame,
    water: file.water.map(({ line, polygon, width = 20 }) => ({
      polygon: polygon && roundPond(roundPond(polygon.map(place), parks), parks),
      line: line?.map(place),
      widths: Array.isArray(width) ? width : (line ?? []).map(() => width),
    })),
    basins: landmarks.flatMap(waterOf),
    parks: [...parks, ...lawns],
    walks: (file.walks ?? []).map(({ line }) => line.map(place)),
    roads: file.roads.map(({ name, class: type, line, bridge = false }) => ({
      name,
      type,
      points: line.map(place),
      bridge,
    })),
    rails: (file.rails ?? []).map(({ line }) => line.map(place)),
    zones: [
      ...file.heights.map(toZone).sort((a, b) => b.radius - a.radius), // small quarters override those around them
      ...((forPosters && file.posterHeights) || []).map(toZone),
    ],
    base: file.base,
    landmarks,
  }
}

/**
 * Rounds the corners of ponds in parks. Harbours keep theirs, and so do shores at a park's edge, which streets follow.
 */
function roundPond(shore: Polygon, parks: Sketch['parks']): Polygon {
  const isInPark = (p: Point) =>
    parks.some(
      ({ polygon }) =>
        pointInPolygon(p, polygon) &&
        polygon.every((a, i) => pointSegmentDistance(p, a, polygon[(i + 1) % polygon.length]) > WIDEST_QUAY),
    )
  return shore.flatMap((p, i) => {
    const [before, after] = [shore.at(i - 1) ?? p, shore[(i + 1) % shore.length]]
    return isInPark(p) ? [lerpPoint(p, before, 0.25), lerpPoint(p, after, 0.25)] : [p]
  })
}

/**
 * Converts degrees to the plan's metres. Unlike the game's own conversion it doesn't round from tile to tile, so that
 * lines continue across tile borders. The two differ by up to 2 m.
 */
export function toPlan({ zoom, baseTileX, baseTileY, tileSize }: CityFrame, [lon, lat]: LonLat): Point {
  const tiles = 2 ** zoom
  const column = ((lon + 180) / 360) * tiles
  const row = ((1 - Math.asinh(Math.tan((lat * Math.PI) / 180)) / Math.PI) / 2) * tiles
  return { x: (column - baseTileX) * tileSize, z: (row - baseTileY) * tileSize }
}
