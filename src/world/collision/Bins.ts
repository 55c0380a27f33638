import type { BuildingForcefield } from './BuildingForcefield'
import type { ForcefieldConfig } from './forcefieldConfig'
import { triangleOverlapsRect } from './planar'

interface Bin {
  bx: number
  bz: number
  minX: number
  maxX: number
  minY: number
  maxY: number
  minZ: number
  maxZ: number
  vertices: number
  /** Whether a triangle covers the bin, even if none of its corners lies in it. */
  covered: boolean
  maskLo: number
  maskHi: number
}

/** Divides a mesh that is too wide for a single box into squares, the bins, and creates a box for each of them. */
export class Bins {
  readonly #bins = new Map<string, Bin>()
  readonly #size: number
  readonly masked: boolean

  constructor(readonly config: ForcefieldConfig) {
    this.#size = Math.max(20, config.largeMeshBinSize || 80)
    this.masked = config.footprintMaskResolution === 8
  }

  addCorners(corners: Float64Array, from: number, to: number): void {
    const cell = this.#size / 8
    for (let i = 3 * from; i < 3 * to; i += 3) {
      const [x, y, z] = [corners[i], corners[i + 1], corners[i + 2]]
      const bin = this.#at(Math.floor(x / this.#size), Math.floor(z / this.#size), x, x, y, z, z)
      if (!bin) continue
      bin.minX = Math.min(bin.minX, x)
      bin.maxX = Math.max(bin.maxX, x)
      bin.minZ = Math.min(bin.minZ, z)
      bin.maxZ = Math.max(bin.maxZ, z)
      widenHeight(bin, y)
      bin.vertices++
      if (this.masked) markCell(bin, Math.floor(x / cell), Math.floor(z / cell))
    }
  }

  /** Marks the mask cells that triangles cover. Only needed for masks. */
  addTriangles(corners: Float64Array, index: ArrayLike<number> | null, from: number, to: number): void {
    const cell = this.#size / 8
    for (let i = 3 * from; i < 3 * to; i += 3) {
      const [a, b, c] = [0, 1, 2].map((k) => 3 * (index ? index[i + k] : i + k))
      const [ax, ay, az] = [corners[a], corners[a + 1], corners[a + 2]]
      const [bx, by, bz] = [corners[b], corners[b + 1], corners[b + 2]]
      const [cx, cy, cz] = [corners[c], corners[c + 1], corners[c + 2]]
      const lastX = Math.floor(Math.max(ax, bx, cx) / cell)
      const lastZ = Math.floor(Math.max(az, bz, cz) / cell)
      for (let x = Math.floor(Math.min(ax, bx, cx) / cell); x <= lastX; x++) {
        for (let z = Math.floor(Math.min(az, bz, cz) / cell); z <= lastZ; z++) {
          const [minX, minZ, maxX, maxZ] = [x * cell, z * cell, (x + 1) * cell, (z + 1) * cell]
          if (!triangleOverlapsRect(ax, az, bx, bz, cx, cz, minX, minZ, maxX, maxZ)) continue
          const bin = this.#at(Math.floor(x / 8), Math.floor(z / 8), minX, maxX, ay, minZ, maxZ)
          if (!bin) continue
          for (const y of [ay, by, cy]) widenHeight(bin, y)
          bin.covered = true
          markCell(bin, x, z)
        }
      }
    }
  }

  toFields(raised: number): BuildingForcefield[] {
    const fields: BuildingForcefield[] = []
    for (const bin of this.#bins.values()) {
      const field = this.#toField(bin, raised)
      if (field) fields.push(field)
    }
    return fields
  }

  #at(bx: number, bz: number, minX: number, maxX: number, y: number, minZ: number, maxZ: number): Bin | null {
    const key = `${bx},${bz}`
    const known = this.#bins.get(key)
    if (known) return known
    if (this.#bins.size >= this.config.largeMeshMaxBins) return null
    const start = { vertices: 0, covered: false, maskLo: 0, maskHi: 0 }
    const bin = { bx, bz, minX, maxX, minY: y, maxY: y, minZ, maxZ, ...start }
    this.#bins.set(key, bin)
    return bin
  }

  #toField(bin: Bin, raised: number): BuildingForcefield | null {
    const { largeMeshMinVerticesPerBin, minHeight, minRadius, padding, maxRadius, maxBoxHalfExtent } = this.config
    const { minX, maxX, minY, maxY, minZ, maxZ } = bin
    const [width, height, depth] = [maxX - minX, maxY - minY, maxZ - minZ]
    if (bin.vertices < largeMeshMinVerticesPerBin && !bin.covered) return null
    let halfX = Math.min(width / 2 + padding, maxBoxHalfExtent)
    let halfZ = Math.min(depth / 2 + padding, maxBoxHalfExtent)
    if (height < minHeight || (halfX < minRadius && halfZ < minRadius)) return null
    let [x, z] = [(minX + maxX) / 2, (minZ + maxZ) / 2]
    const masked = bin.maskLo !== 0 || bin.maskHi !== 0
    if (masked) {
      halfX = halfZ = this.#size / 2 + padding
      x = (bin.bx + 0.5) * this.#size
      z = (bin.bz + 0.5) * this.#size
    }
    return {
      x,
      z,
      r: Math.min(maxRadius, Math.hypot(width, depth) / 2 + padding),
      halfX,
      halfZ,
      broadR: Math.hypot(halfX, halfZ),
      yMin: minY - raised,
      yMax: minY + height * topShare(this.config) - raised,
      maskLo: masked ? bin.maskLo >>> 0 : null,
      maskHi: masked ? bin.maskHi >>> 0 : null,
    }
  }
}

/** The share of a building's height that is solid. */
export const topShare = ({ topHeightFraction }: ForcefieldConfig): number =>
  Math.min(1, Math.max(0.5, topHeightFraction))

function widenHeight(bin: Bin, y: number): void {
  bin.minY = Math.min(bin.minY, y)
  bin.maxY = Math.max(bin.maxY, y)
}

/** Marks a cell of a bin as built on. `x` and `z` count cells from the world's origin, 8 per bin. */
function markCell(bin: Bin, x: number, z: number): void {
  const bit = 8 * (z - 8 * bin.bz) + (x - 8 * bin.bx)
  if (bit < 32) bin.maskLo |= 1 << bit
  else bin.maskHi |= 1 << (bit - 32)
}
