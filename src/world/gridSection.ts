import type { Group, InstancedMesh, Mesh } from 'three'
import type { GroundFogProfile } from './groundFog'

/** What the store says about the city: `store.cityGridConfig`. */
export interface CityGridOptions {
  zoom: number
  /** Map tile of cell (0, 0). */
  baseTileX: number
  baseTileY: number
  /** Cells along x and z. */
  tilesX: number
  tilesY: number
  /** World units along one edge of a cell. */
  tileSize: number
}

/** One live cell of the city. A cell that leaves and comes back gets a new record: that tells its loads apart. */
export interface GridSection {
  readonly gx: number
  readonly gz: number
  /** "14_8186_5447" */
  readonly tileKey: string
  /** Stands at the cell's centre and holds all that the tile brings. */
  readonly container: Group
  /** Lies in the scene itself, beneath the tile. */
  readonly terrain: Mesh
  loaded: boolean
  treeMeshes: TreePair | null
  fogProfile: GroundFogProfile | null
}

/** The trees of one tile: instance i of both meshes is the same tree. */
export interface TreePair {
  trunk: InstancedMesh
  canopy: InstancedMesh
}
