import { type BufferGeometry, InstancedMesh, type Matrix4, type ShaderMaterial } from 'three'
import { ORDER_ON_ROADS } from '../levels'

/** More tiles than are ever loaded at once. */
const MOST_TILES = 64

/** Objects of the same shape on all tiles, drawn in a single draw call. Belongs in the city's container. */
export class TileInstances extends InstancedMesh<BufferGeometry, ShaderMaterial> {
  readonly #tiles = new Map<string, readonly Matrix4[]>()

  constructor(geometry: BufferGeometry, material: ShaderMaterial, mostOnTile: number) {
    super(geometry, material, MOST_TILES * mostOnTile)
    this.count = 0
    this.renderOrder = ORDER_ON_ROADS
  }

  /** Sets the objects of a tile, in place of its previous ones. `places` are relative to the city's container. */
  setTile(tileKey: string, places: readonly Matrix4[]): void {
    this.#tiles.set(tileKey, places)
    this.#write()
  }

  removeTile(tileKey: string): void {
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
