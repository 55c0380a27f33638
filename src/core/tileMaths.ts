// Cities are cut into the square tiles of the web's street maps. Column x grows to the east, row y to the south; at
// zoom z there are 2^z of each. Inside a city one unit is a metre, and every tile is a flat square around its own
// centre.

const EARTH_RADIUS = 6378137
const RADIANS = Math.PI / 180

/** Where a city lies on the map: world (0, 0) is the north-west corner of the base tile. */
export interface WorldFrame {
  zoom: number
  baseTileX: number
  baseTileY: number
  /** World units along one edge of a tile. */
  tileSize: number
}

/** A place on the globe, in degrees. */
export interface LatLon {
  lat: number
  lon: number
}

/** Key of a map tile: "14_8186_5447". */
export const tileKey = (zoom: number, tileX: number, tileY: number): string => `${zoom}_${tileX}_${tileY}`

/** Reads "14_8186_5447"; null when the text is no such key. */
export function parseTileKey(key: string): { zoom: number; x: number; y: number } | null {
  const [, zoom, x, y] = /^(\d+)_(\d+)_(\d+)$/.exec(key) ?? []
  return zoom ? { zoom: Number(zoom), x: Number(x), y: Number(y) } : null
}

/** Key of a section of the pigeon grid, or of a tile by its place in the city: "12,-7". */
export const sectionKey = (gx: number, gz: number): string => `${gx},${gz}`

export function parseSectionKey(key: string): { gx: number; gz: number } {
  const comma = key.indexOf(',')
  return { gx: Number(key.slice(0, comma)), gz: Number(key.slice(comma + 1)) }
}

/** Longitude of a column's west edge, in degrees. Fractions of a tile are allowed. */
export const tileWest = (zoom: number, tileX: number): number => (tileX / 2 ** zoom) * 360 - 180

/** Latitude of a row's north edge, in degrees. */
export const tileNorth = (zoom: number, tileY: number): number =>
  Math.atan(Math.sinh(Math.PI * (1 - (2 * tileY) / 2 ** zoom))) / RADIANS

/** The tile that holds a point. */
export function tileAt(zoom: number, { lat, lon }: LatLon): { x: number; y: number } {
  const tiles = 2 ** zoom
  return {
    x: Math.floor(((lon + 180) / 360) * tiles),
    y: Math.floor(((1 - Math.asinh(Math.tan(lat * RADIANS)) / Math.PI) / 2) * tiles),
  }
}

/** Centre of a tile in degrees. On the map, it lies a little off the middle of the square. */
const tileCenter = (zoom: number, tileX: number, tileY: number): LatLon => ({
  lat: (tileNorth(zoom, tileY) + tileNorth(zoom, tileY + 1)) / 2,
  lon: (tileWest(zoom, tileX) + tileWest(zoom, tileX + 1)) / 2,
})

export function tileCenterLonLat(zoom: number, tileX: number, tileY: number): { lonRad: number; latRad: number } {
  const { lat, lon } = tileCenter(zoom, tileX, tileY)
  return { lonRad: lon * RADIANS, latRad: lat * RADIANS }
}

/** Width of the tiles in a row, in metres. */
export const tileSizeMetersAt = (zoom: number, tileY: number): number =>
  ((2 * Math.PI * EARTH_RADIUS) / 2 ** zoom) * Math.cos(tileCenterLonLat(zoom, 0, tileY).latRad)

/** Latitude and longitude of a point that lies `east` and `south` metres from a tile's centre. */
function offsetInTile(zoom: number, tileX: number, tileY: number, east: number, south: number): LatLon {
  const center = tileCenter(zoom, tileX, tileY)
  return {
    lat: center.lat - south / EARTH_RADIUS / RADIANS,
    lon: center.lon + east / (EARTH_RADIUS * Math.cos(center.lat * RADIANS)) / RADIANS,
  }
}

/** [longitude, latitude] in degrees of a point `dx` metres east and `dz` south of a tile's centre. */
export function tileLocalToLonLat(
  dx: number,
  dz: number,
  zoom: number,
  tileX: number,
  tileY: number,
): [lon: number, lat: number] {
  const { lat, lon } = offsetInTile(zoom, tileX, tileY, dx, dz)
  return [lon, lat]
}

/**
 * Converts a place on the globe to world coordinates. For points from a tile's file pass that `tile`, even for those
 * beyond its edge. Otherwise a street would break at the edge.
 */
export function latLonToWorld(
  frame: WorldFrame,
  place: LatLon,
  tile: { x: number; y: number } = tileAt(frame.zoom, place),
): { x: number; z: number } {
  const center = tileCenter(frame.zoom, tile.x, tile.y)
  const east = EARTH_RADIUS * (place.lon - center.lon) * RADIANS * Math.cos(center.lat * RADIANS)
  const north = EARTH_RADIUS * (place.lat - center.lat) * RADIANS
  return {
    x: (tile.x - frame.baseTileX + 0.5) * frame.tileSize + east,
    z: (tile.y - frame.baseTileY + 0.5) * frame.tileSize - north,
  }
}

/** The key of the tile under a point. */
export const tileKeyAt = ({ zoom, baseTileX, baseTileY, tileSize }: WorldFrame, x: number, z: number): string =>
  tileKey(zoom, baseTileX + Math.floor(x / tileSize), baseTileY + Math.floor(z / tileSize))

/**
 * Whether a tile belongs to a city. The city's size is given in tiles, since dividing the world's width by the size of
 * a tile would lose the last one of some cities.
 */
export const isTileInWorld = (
  { baseTileX, baseTileY, tilesX, tilesY }: Omit<WorldFrame, 'zoom' | 'tileSize'> & { tilesX: number; tilesY: number },
  tileX: number,
  tileY: number,
): boolean => tileX >= baseTileX && tileX < baseTileX + tilesX && tileY >= baseTileY && tileY < baseTileY + tilesY

/** Converts positions in one city. Cells of its grid are tiles, counted from the base tile. */
export class CoordUtils {
  readonly config: Readonly<WorldFrame>

  constructor({ zoom, baseTileX, baseTileY, tileSize }: Partial<WorldFrame> = {}) {
    this.config = {
      zoom: zoom || 14,
      baseTileX: baseTileX || 8183,
      baseTileY: baseTileY || 5445,
      tileSize: tileSize || 1523,
    }
  }

  /**
   * Returns the grid cell that holds a point. Code that runs in every frame passes `place`, which then receives the
   * result, so that no record is created.
   */
  worldToGrid(x: number, z: number, place = { x: 0, z: 0 }): { x: number; z: number } {
    place.x = Math.floor(x / this.config.tileSize)
    place.z = Math.floor(z / this.config.tileSize)
    return place
  }

  gridToTile(cellX: number, cellZ: number): { x: number; y: number } {
    return { x: this.config.baseTileX + cellX, y: this.config.baseTileY + cellZ }
  }

  tileKeyAt(x: number, z: number): string {
    return tileKeyAt(this.config, x, z)
  }

  worldToLatLon(x: number, z: number): LatLon {
    const { zoom, tileSize } = this.config
    const place = this.worldToGrid(x, z)
    const tile = this.gridToTile(place.x, place.z)
    return offsetInTile(zoom, tile.x, tile.y, x - (place.x + 0.5) * tileSize, z - (place.z + 0.5) * tileSize)
  }
}
