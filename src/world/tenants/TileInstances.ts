import { type BufferGeometry, InstancedMesh, type Matrix4, type ShaderMaterial } from 'three'
import { ORDER_ON_ROADS } from '../levels'

/** More tiles than ever live at once. */
const MOST_TILES = 64

/** Things of one shape that stand on the tiles: all of them in one draw call. Hangs in the city's container. */
export class TileInstances extends InstancedMesh<BufferGeometry, ShaderMaterial> {
  readonly #tiles = new Map<string, readonly Matrix4[]>()

  constructor(geometry: BufferGeometry, material: ShaderMaterial, mostOnTile: number) {
    super(geometry, material, MOST_TILES * mostOnTile)
    this.count = 0
    this.renderOrder = ORDER_ON_ROADS
  }

  /** Places in the city's container, in place of those that the tile had. */
  settle(tileKey: string, places: readonly Matrix4[]): void {
    this.#tiles.set(tileKey, places)
    this.#write()
  }

  leave(tileKey: string): void {
    if (this.#tiles.delete(tileKey)) this.#write()
  }

  #write(): void {
    const places = [...this.#tiles.values()].flat()
    places.forEach((place, i) => {
      this.setMatrixAt(i, place)
    })
    this.count = places.length
    this.instanceMatrix.needsUpdate = true
    this.computeBoundingSphere()
  }
}
