/*
 * Checks the conversions between map tiles, latitude and longitude, and a city's flat world, whose
 * origin is the north-west corner of its base tile. Most cases use one London grid and compare two
 * routes to the same place, so that an error in either shows up.
 */
import { describe, expect, it } from 'vitest'
import { PROCEDURAL_TILE_SIZE } from './proceduralTiles'
import {
  CoordUtils,
  isTileInWorld,
  latLonToWorld,
  parseSectionKey,
  parseTileKey,
  sectionKey,
  tileAt,
  tileCenterLonLat,
  tileKey,
  tileLocalToLonLat,
  tileNorth,
  tileWest,
} from './tileMaths'

const london = { zoom: 14, baseTileX: 8183, baseTileY: 5445, tileSize: 1523 }

it('reads the keys of sections and tiles that it has made', () => {
  expect(parseSectionKey(sectionKey(-3, 12))).toEqual({ gx: -3, gz: 12 })
  expect(parseTileKey(tileKey(14, 8186, 5447))).toEqual({ zoom: 14, x: 8186, y: 5447 })
  // A key must match as a whole: missing parts, a file extension or a negative number give null.
  for (const text of ['', '14_8186', '14_8186_5447.glb', '14_-1_5']) expect(parseTileKey(text)).toBeNull()
})

it('knows where the tiles of the map lie', () => {
  expect(tileAt(14, { lat: 51.5007, lon: -0.1246 })).toEqual({ x: 8186, y: 5448 }) // Big Ben
  expect(tileWest(14, 8183)).toBeCloseTo(-0.1978, 4)
  expect(tileNorth(14, 5445)).toBeCloseTo(51.5498, 4)
  expect(PROCEDURAL_TILE_SIZE).toBe(1629.776051148777) // generated cities depend on every digit
})

it('counts the tiles of a city, the last one included', () => {
  const city = { baseTileX: 2000, baseTileY: 5680, tilesX: 11, tilesY: 1 }
  // 11 tiles from 2000 on end with 2010, so 2011 is outside.
  expect([1999, 2000, 2010, 2011].map((x) => isTileInWorld(city, x, 5680))).toEqual([false, true, true, false])
  expect([5679, 5681].map((y) => isTileInWorld(city, 2000, y))).toEqual([false, false])
})

describe('the flat world of a city', () => {
  const utils = new CoordUtils(london)

  it('puts a point into the cell and the tile that hold it', () => {
    // Cells are rounded down, not towards zero; otherwise -1 would share cell 0 with the points
    // east of the edge.
    expect(utils.worldToGrid(-1, 0)).toEqual({ x: -1, z: 0 })
    // An edge belongs to the cell that begins there.
    expect(utils.worldToGrid(1523, 1522.9)).toEqual({ x: 1, z: 0 })
    expect(utils.gridToTile(3, 2)).toEqual({ x: 8186, y: 5447 })
    expect(utils.tileKeyAt(3 * 1523 + 1, 2 * 1523 + 1)).toBe('14_8186_5447')
  })

  it('agrees with the globe in the centre of each tile', () => {
    // Local coordinates count from the tile's centre, which is at 1523 / 2 = 761.5 in the world.
    const [lon, lat] = tileLocalToLonLat(0, 0, 14, 8183, 5445)
    const middle = utils.worldToLatLon(761.5, 761.5)
    expect(middle.lat).toBeCloseTo(lat, 12)
    expect(middle.lon).toBeCloseTo(lon, 12)
    expect(tileCenterLonLat(14, 8183, 5445).latRad).toBeCloseTo((lat * Math.PI) / 180, 12)
    // A larger z lies further south.
    expect(utils.worldToLatLon(761.5, 861.5).lat).toBeLessThan(lat)
  })

  it('converts to latitude and longitude and back', () => {
    for (const [x, z] of [
      [700, 800],
      [5000, 9000],
    ] as const) {
      const back = latLonToWorld(london, utils.worldToLatLon(x, z))
      expect(back.x).toBeCloseTo(x, 5)
      expect(back.z).toBeCloseTo(z, 5)
    }
  })

  // Tile 8184 is one east of the base, so its centre is at 1.5 × 1523 = 2284.5, and x becomes
  // 4284.5. That is past the tile's edge, but the point must still be measured from the given
  // tile.
  it('measures from the given tile, even beyond its edge', () => {
    const [lon, lat] = tileLocalToLonLat(2000, -100, 14, 8184, 5446)
    const place = latLonToWorld(london, { lat, lon }, { x: 8184, y: 5446 })
    expect(place.x).toBeCloseTo(1.5 * 1523 + 2000, 5)
    expect(place.z).toBeCloseTo(1.5 * 1523 - 100, 5)
  })
})
