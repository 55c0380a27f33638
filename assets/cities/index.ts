/*
 * Turns a requested path into the bytes of one file of a real city. The path is parsed into a city
 * and a kind of file, and for a single tile also its key and grid position; the answer is then
 * built from that city's ground and plan. Both are made once per city and kept in memory, so later
 * requests share them. Scenes go through a tile writer, maps are drawn on a canvas and encoded as
 * WebP, and the other kinds become gzipped JSON.
 */
import { gzipSync } from 'node:zlib'
import { createCanvas } from '@napi-rs/canvas'
import { TITLE_TILE } from '@/menu/titleTile'
import { CityPlan } from '@/procgen/CityPlan'
import { drawOverview, drawPreviewRegion, type MapContext } from '@/procgen/previews/drawMaps'
import type { AssetBuilder } from '../builder'
import { byCity } from './byCity'
import { type CityFile, cityFile } from './files'
import { SketchGround } from './ground/SketchGround'
import { type MapCityId, sketchOf } from './landmarks'
import { areaLabels, TilePlaces } from './tiles/places'
import { rooftopsOf } from './tiles/rooftops'
import { buildTileScene, housesOf } from './tiles/tileScene'
import { treesOn } from './tiles/trees'
import { bakeWalls } from './tiles/walls'
import { writeTile } from './tiles/writeTile'

const MAP_PIXELS = 512
const OVERVIEW_PIXELS = 160

/**
 * Makes the tiles and maps of the real cities. A city has hundreds of them, so each is made on its first request,
 * except the tile behind the start menu.
 */
export const builder: AssetBuilder = {
  cities: { ...byCity, of: (path) => sketchOf((cityFile(path) as CityFile).city) },
  files: [TITLE_TILE],
  offers: (path) => cityFile(path) !== null,
  async make(path) {
    const file = cityFile(path)
    if (!file) return null
    const { ground, plan } = openCity(file.city)
    // Files without a key cover the whole city, so they have no grid position to read below.
    if (!('key' in file)) {
      switch (file.kind) {
        case 'overview':
          return drawCity(plan)
        case 'areas':
          return toJson(areaLabels(file.city))
        case 'rooftops':
          return toJson(rooftopsOf(plan, ground))
      }
    }
    const { kind, key, gx, gz } = file
    switch (kind) {
      case 'scene':
        return makeScene(file.city, gx, gz)
      case 'houses':
        return makeHouses(file.city, gx, gz)
      case 'walls':
        // Walls are baked from the written scene, which is made anew here, and need the same
        // middle that the scene was written with.
        return toJson(await bakeWalls(await makeScene(file.city, gx, gz), file.city, middleOf(plan, gx, gz)))
      case 'trees':
        return toJson(treesOn(plan, ground, key, gx, gz))
      case 'streets':
        return toJson(new TilePlaces(ground, gx, gz).streets())
      case 'places':
        return toJson(new TilePlaces(ground, gx, gz).record())
      case 'map':
        return drawTile(plan, gx, gz)
    }
  },
}

/**
 * Tile `gx` spans `gx * tileSize` to `(gx + 1) * tileSize`: with tiles of 500 m, `gx` 3 has its
 * middle at x = 1750.
 */
const middleOf = ({ tileSize }: CityPlan, gx: number, gz: number) => ({
  x: (gx + 0.5) * tileSize,
  z: (gz + 0.5) * tileSize,
})

function makeScene(city: MapCityId, gx: number, gz: number): Promise<Uint8Array> {
  const { ground, plan } = openCity(city)
  return writeTile(buildTileScene(plan, ground, gx, gz), middleOf(plan, gx, gz))
}

function makeHouses(city: MapCityId, gx: number, gz: number): Promise<Uint8Array> {
  const { ground, plan } = openCity(city, true)
  return writeTile(housesOf(buildTileScene(plan, ground, gx, gz)), middleOf(plan, gx, gz))
}

/** JSON packed with gzip to a tenth of its size, since not every server compresses its responses. */
const toJson = (value: unknown) => gzipSync(JSON.stringify(value), { level: 9 })

/**
 * Entries stay as long as the module is loaded, up to two for each city.
 */
const open = new Map<string, { ground: SketchGround; plan: CityPlan }>()

function openCity(city: MapCityId, forPosters = false) {
  // The suffix keeps the two variants of a city apart; under one name, whichever was requested
  // first would serve both.
  const name = forPosters ? `${city} for posters` : city
  let known = open.get(name)
  if (!known) {
    // Nothing is awaited between the lookup and `set`, so requests that overlap can't build the
    // same city twice.
    const ground = new SketchGround(city, forPosters)
    known = { ground, plan: new CityPlan(1, ground) }
    open.set(name, known)
  }
  return known
}

function drawTile(plan: CityPlan, gx: number, gz: number): Promise<Uint8Array> {
  const canvas = createCanvas(MAP_PIXELS, MAP_PIXELS)
  const context = canvas.getContext('2d')
  const { tileSize } = plan
  const [minX, minZ, metres] = [gx * tileSize, gz * tileSize, tileSize / MAP_PIXELS]
  // Scaling comes first, so that the shift below is in metres. With tiles of 1024 m a pixel is 2
  // m, and in tile 2 the place x = 2560 lands at (2560 - 2048) / 2 = 256, the middle of the
  // canvas.
  context.scale(1 / metres, 1 / metres)
  context.translate(-minX, -minZ)
  const maxX = minX + tileSize
  const maxZ = minZ + tileSize
  // Draws a little more than the tile: a gap of half a pixel would show as a line between two maps.
  drawPreviewRegion(context as unknown as MapContext, plan, minX - 5, minZ - 5, maxX + 5, maxZ + 5, metres)
  return canvas.encode('webp', 82)
}

function drawCity(plan: CityPlan): Promise<Uint8Array> {
  const canvas = createCanvas(OVERVIEW_PIXELS * plan.tilesX, OVERVIEW_PIXELS * plan.tilesY)
  const context = canvas.getContext('2d')
  const metres = plan.tileSize / OVERVIEW_PIXELS
  // No shift is needed, since the plan's metres count from the corner of the city's base tile.
  context.scale(1 / metres, 1 / metres)
  drawOverview(context as unknown as MapContext, plan, metres)
  return canvas.encode('webp', 85)
}
