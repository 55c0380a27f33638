import { ClampToEdgeWrapping, DataTexture, FloatType, LinearFilter, RedFormat } from 'three'
import { fileAddress } from '@/core/fileAddress'
import { clamp, mix } from '@/core/maths'
import { tileKey, tileKeyAt, type WorldFrame } from '@/core/tileMaths'
import type { Heightmap } from '@/render/city/surface'

/** The content of a tile's heightmap file. */
export interface HeightmapFile {
  /** Number of samples along each side. */
  grid_size: number
  /** Heights in metres above the flat city, row by row from south to north, each from west to east. */
  heights: readonly (readonly number[])[]
  /** The area that the samples cover, relative to the tile's centre. */
  bounds: Heightmap['bounds']
}

/** Heights of the ground under one tile, as a texture and as numbers. */
export interface TileHeights extends Heightmap {
  texture: DataTexture
  data: HeightmapFile
}

/** What is needed to find the heightmap of a world position. `store.worldConfig` has these properties. */
export type HeightmapFrame = WorldFrame & { heightmapNamespace: string }

/** Loads and stores the heightmaps of hilly cities. Where none is loaded the ground is flat, and every height is 0. */
export class HeightmapManager {
  /** Loaded heightmaps by city and tile. */
  readonly #tiles = new Map<string, TileHeights>()

  /**
   * Loads the heightmap of a tile. Returns null if there is none or loading fails; the tile is flat then. `namespace`
   * is the city's name.
   */
  async loadHeightmap(
    tilesPath: string,
    zoom: number,
    tileX: number,
    tileY: number,
    namespace = tilesPath,
  ): Promise<TileHeights | null> {
    const tile = tileKey(zoom, tileX, tileY)
    const key = cacheKey(tile, namespace)
    const known = this.#tiles.get(key)
    if (known) return { ...known }
    const path = `${tilesPath}optimized/${tile}_heightmap.json`
    try {
      const response = await fetch(fileAddress(path))
      if (!response.ok) {
        console.warn(`Heightmap not found: ${path}`)
        return null
      }
      const data: HeightmapFile = await response.json()
      const heights = { texture: createHeightmapTexture(data), bounds: data.bounds, tileOffset: {}, data }
      this.#tiles.set(key, heights)
      return { ...heights }
    } catch (error) {
      console.error(`Failed to load heightmap: ${path}`, error)
      return null
    }
  }

  hasHeightmap(tile: string, namespace = ''): boolean {
    return this.#tiles.has(cacheKey(tile, namespace))
  }

  /** Height of the ground at a world position, in metres above the flat city. */
  sampleHeightmapWorldWithConfig(x: number, z: number, frame: HeightmapFrame): number {
    const { tileSize, heightmapNamespace } = frame
    const heights = this.#tiles.get(cacheKey(tileKeyAt(frame, x, z), heightmapNamespace))
    if (!heights) return 0
    const middle = (place: number) => (Math.floor(place / tileSize) + 0.5) * tileSize
    return sampleHeightmap(x - middle(x), z - middle(z), heights.data)
  }

  /**
   * Frees a heightmap. Pass the `texture` that you got, so that a heightmap which was loaded again since then is kept.
   */
  unloadHeightmap(tile: string, namespace = '', texture: DataTexture | null = null): void {
    const key = cacheKey(tile, namespace)
    const heights = this.#tiles.get(key)
    if (!heights || (texture && texture !== heights.texture)) return
    heights.texture.dispose()
    this.#tiles.delete(key)
  }

  clear(): void {
    for (const { texture } of this.#tiles.values()) texture.dispose()
    this.#tiles.clear()
  }
}

export const heightmapManager = new HeightmapManager()

const cacheKey = (tile: string, namespace: string) => (namespace ? `${namespace}|${tile}` : tile)

/** Height of the ground at a world position, in metres above the flat city; 0 for a tile without a heightmap. */
export function sampleHeightmapWorld(x: number, z: number, heights: TileHeights | null): number {
  if (!heights) return 0
  const { tileOffset, data } = heights
  return sampleHeightmap(x - (tileOffset.x ?? 0), z - (tileOffset.z ?? 0), data)
}

/**
 * Interpolated height in metres. `x` and `z` are relative to the tile's centre. Outside the samples the nearest one is
 * used.
 */
export function sampleHeightmap(x: number, z: number, { grid_size, heights, bounds }: HeightmapFile): number {
  const most = grid_size - 1
  const column = clamp((x - bounds.min_x) / (bounds.max_x - bounds.min_x), 0, 1) * most
  const row = most - clamp((z - bounds.min_z) / (bounds.max_z - bounds.min_z), 0, 1) * most
  const [west, south] = [Math.floor(column), Math.floor(row)]
  const at = (r: number, c: number) => heights[r]?.[c] ?? 0
  const inRow = (r: number) => mix(at(r, west), at(r, Math.min(west + 1, most)), column - west)
  return mix(inRow(south), inRow(Math.min(south + 1, most)), row - south)
}

/** Converts the heights to a texture. Its rows run from north to south, in the direction of z. */
export function createHeightmapTexture({ grid_size: size, heights }: HeightmapFile): DataTexture {
  const texels = Float32Array.from({ length: size * size }, (_, i) => {
    const row = size - 1 - Math.floor(i / size)
    return heights[row]?.[i % size] ?? 0
  })
  const texture = new DataTexture(texels, size, size, RedFormat, FloatType)
  texture.minFilter = texture.magFilter = LinearFilter
  texture.wrapS = texture.wrapT = ClampToEdgeWrapping
  texture.needsUpdate = true
  return texture
}
