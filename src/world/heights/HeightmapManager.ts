import { ClampToEdgeWrapping, DataTexture, FloatType, LinearFilter, RedFormat } from 'three'
import { fileAddress } from '@/core/fileAddress'
import { clamp, mix } from '@/core/maths'
import { tileKey, tileKeyAt, type WorldFrame } from '@/core/tileMaths'
import type { Heightmap } from '@/render/city/surface'

/** What a tile's file says of its ground. */
export interface HeightmapFile {
  /** Samples along one side. */
  grid_size: number
  /** Metres above the flat city, row by row from south to north, each from west to east. */
  heights: readonly (readonly number[])[]
  /** The square that the samples fill, from the tile's centre. */
  bounds: Heightmap['bounds']
}

/** The ground of one tile, for the graphics card and for everybody else. */
export interface TileHeights extends Heightmap {
  texture: DataTexture
  data: HeightmapFile
}

/** Where a city's heights are found: `store.worldConfig`. */
export type HeightmapFrame = WorldFrame & { heightmapNamespace: string }

/** The hills of cities that have any. Where none were loaded the ground is flat, and every height 0. */
export class HeightmapManager {
  /** By city and tile. */
  readonly #tiles = new Map<string, TileHeights>()

  /** Null: the tile stays flat. `namespace` is the city's name. */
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

  /** From whichever tile holds the point. */
  sampleHeightmapWorldWithConfig(x: number, z: number, frame: HeightmapFrame): number {
    const { tileSize, heightmapNamespace } = frame
    const heights = this.#tiles.get(cacheKey(tileKeyAt(frame, x, z), heightmapNamespace))
    if (!heights) return 0
    const middle = (place: number) => (Math.floor(place / tileSize) + 0.5) * tileSize
    return sampleHeightmap(x - middle(x), z - middle(z), heights.data)
  }

  /** Give the texture that you hold: if another load has replaced it since, that one stays. */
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

/** Metres above the flat city at a point of the world; 0 for a tile without hills. */
export function sampleHeightmapWorld(x: number, z: number, heights: TileHeights | null): number {
  if (!heights) return 0
  const { tileOffset, data } = heights
  return sampleHeightmap(x - (tileOffset.x ?? 0), z - (tileOffset.z ?? 0), data)
}

/** `x` and `z` from the tile's centre. Beyond the samples the nearest one counts. */
export function sampleHeightmap(x: number, z: number, { grid_size, heights, bounds }: HeightmapFile): number {
  const most = grid_size - 1
  const column = clamp((x - bounds.min_x) / (bounds.max_x - bounds.min_x), 0, 1) * most
  const row = most - clamp((z - bounds.min_z) / (bounds.max_z - bounds.min_z), 0, 1) * most
  const [west, south] = [Math.floor(column), Math.floor(row)]
  const at = (r: number, c: number) => heights[r]?.[c] ?? 0
  const inRow = (r: number) => mix(at(r, west), at(r, Math.min(west + 1, most)), column - west)
  return mix(inRow(south), inRow(Math.min(south + 1, most)), row - south)
}

/** Its rows run the other way, with z. */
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
