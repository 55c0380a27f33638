import { type BufferAttribute, type Material, Mesh, PlaneGeometry } from 'three'
import { ORDER_BELOW_ROADS, TERRAIN_HEIGHT } from './levels'
import type { CityGridOptions } from './tileSection'

/**
 * The flat ground below all sections, as a single mesh. It is visible before a tile is loaded, and where loading fails.
 */
export class FlatGround {
  readonly mesh: Mesh<PlaneGeometry, Material>
  /** The index of the mesh for all tiles, row by row, with six vertices each. */
  readonly #corners: ArrayLike<number>

  constructor(
    readonly config: CityGridOptions,
    material: Material,
  ) {
    const { tilesX, tilesY, tileSize } = config
    const [width, depth] = [tilesX * tileSize, tilesY * tileSize]
    this.mesh = new Mesh(new PlaneGeometry(width, depth, tilesX, tilesY).rotateX(-Math.PI / 2), material)
    this.mesh.name = 'TERRAIN'
    this.mesh.position.set(width / 2, TERRAIN_HEIGHT, depth / 2)
    this.mesh.frustumCulled = false
    this.mesh.renderOrder = ORDER_BELOW_ROADS
    this.#corners = this.#index.array.slice()
    this.cover([])
  }

  /** Draws the ground below the sections with these keys only. No key may come twice. */
  cover(sections: Iterable<string>): void {
    let end = 0
    for (const key of sections) {
      const [gx, gz] = key.split(',').map(Number)
      const first = 6 * (gz * this.config.tilesX + gx)
      for (let i = 0; i < 6; i++) this.#index.array[end++] = this.#corners[first + i]
    }
    this.mesh.geometry.setDrawRange(0, end)
    this.#index.needsUpdate = true
  }

  dispose(): void {
    this.mesh.removeFromParent()
    this.mesh.geometry.dispose()
    this.mesh.material.dispose()
  }

  get #index(): BufferAttribute {
    return this.mesh.geometry.index as BufferAttribute
  }
}
