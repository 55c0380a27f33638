import type { Mesh, Object3D } from 'three'
import { findMeshes, worldCorners } from './extractForcefields'
import type { ForcefieldConfig } from './forcefieldConfig'

/** Heights of a tile's roofs on a grid. Cells without a roof hold minus infinity. */
export class Heightfield {
  readonly heights: Float32Array
  readonly resolution: number
  readonly #cell: number

  /** `minX`, `minZ`: the tile's north-west corner. */
  constructor(
    readonly minX: number,
    readonly minZ: number,
    tileSize: number,
    readonly config: ForcefieldConfig,
  ) {
    this.resolution = config.heightfieldResolution
    this.#cell = tileSize / this.resolution
    this.heights = new Float32Array(this.resolution ** 2).fill(Number.NEGATIVE_INFINITY)
  }

  /**
   * Reads the roofs from the tile's meshes. `raised`: how far a dive has raised the city. Returns false if the tile has
   * no roofs.
   */
  async build(tile: Object3D, isBuildingMesh: (mesh: Mesh) => boolean, raised: number): Promise<boolean> {
    for (const { geometry, matrix } of findMeshes(tile, isBuildingMesh)) {
      const corners = (await worldCorners(geometry, matrix, null)) ?? new Float64Array()
      const index = geometry.index?.array
      const count = index?.length ?? corners.length / 3
      for (let i = 0; i + 2 < count; i += 3) {
        const [a, b, c] = [0, 1, 2].map((k) => 3 * (index ? index[i + k] : i + k))
        this.#cover(corners.subarray(a, a + 3), corners.subarray(b, b + 3), corners.subarray(c, c + 3), raised)
      }
    }
    if (this.config.heightfieldOutlierFilterEnabled) this.#lowerOutliers()
    return this.heights.some(Number.isFinite)
  }

  /** Height of the highest roof within `around` cells of a position, or null if there is none. */
  heightAt(x: number, z: number, around: number): number | null {
    const [column, row] = [Math.floor((x - this.minX) / this.#cell), Math.floor((z - this.minZ) / this.#cell)]
    const highest = this.#highest(column, row, Math.max(0, Math.trunc(around)))
    return Number.isFinite(highest) ? highest : null
  }

  #highest(column: number, row: number, around: number): number {
    let highest = Number.NEGATIVE_INFINITY
    this.#visit(column - around, row - around, column + around, row + around, (i) => {
      highest = Math.max(highest, this.heights[i])
    })
    return highest
  }

  #visit(fromX: number, fromZ: number, toX: number, toZ: number, see: (i: number, x: number, z: number) => void): void {
    const last = this.resolution - 1
    for (let z = Math.max(0, fromZ); z <= Math.min(last, toZ); z++) {
      for (let x = Math.max(0, fromX); x <= Math.min(last, toX); x++) see(z * this.resolution + x, x, z)
    }
  }

  /** Raises the cells whose centre lies under a triangle to the triangle's top. Ignores walls. */
  #cover(a: Float64Array, b: Float64Array, c: Float64Array, raised: number): void {
    const [abx, aby, abz] = [b[0] - a[0], b[1] - a[1], b[2] - a[2]]
    const [acx, acy, acz] = [c[0] - a[0], c[1] - a[1], c[2] - a[2]]
    const up = abz * acx - abx * acz
    const area = Math.hypot(aby * acz - abz * acy, up, abx * acy - aby * acx)
    if (area < 1e-4 || Math.abs(up) / area < this.config.heightfieldMinNormalY || Math.abs(up) < 1e-6) return
    const top = Math.max(a[1], b[1], c[1]) - raised
    const cellOf = (place: number, min: number) => Math.floor((place - min) / this.#cell)
    const [fromX, toX] = [Math.min(a[0], b[0], c[0]), Math.max(a[0], b[0], c[0])].map((x) => cellOf(x, this.minX))
    const [fromZ, toZ] = [Math.min(a[2], b[2], c[2]), Math.max(a[2], b[2], c[2])].map((z) => cellOf(z, this.minZ))
    this.#visit(fromX, fromZ, toX, toZ, (i, x, z) => {
      const px = this.minX + (x + 0.5) * this.#cell - a[0]
      const pz = this.minZ + (z + 0.5) * this.#cell - a[2]
      const ofB = (pz * acx - px * acz) / up
      const ofC = (abz * px - abx * pz) / up
      if (Math.min(ofB, ofC, 1 - ofB - ofC) >= -0.02) this.heights[i] = Math.max(this.heights[i], top)
    })
  }

  /** Lowers single cells that rise far above their neighbours: they come from errors in the mesh. */
  #lowerOutliers(): void {
    const { heightfieldOutlierDropThreshold: drop, heightfieldOutlierSupportTolerance: tolerance } = this.config
    const last = this.resolution - 1
    const before = this.heights.slice()
    this.#visit(0, 0, last, last, (i, x, z) => {
      let [support, highest] = [0, Number.NEGATIVE_INFINITY]
      this.#visit(x - 1, z - 1, x + 1, z + 1, (k) => {
        if (k === i) return
        highest = Math.max(highest, before[k])
        if (before[k] >= before[i] - tolerance) support++
      })
      const isAlone = support < this.config.heightfieldOutlierMinSupport
      if (Number.isFinite(highest) && isAlone && before[i] - highest >= drop) this.heights[i] = highest
    })
  }
}
