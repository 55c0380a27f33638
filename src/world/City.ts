import type { Object3D } from 'three'
import type { Heightmap } from '@/render/city/surface'
import type { CityState } from './CityState'
import type { Walls } from './collision/Walls'
import type { LandmarkMeshes } from './landmarks/LandmarkMeshes'
import type { FinalizeQueue } from './streaming/FinalizeQueue'
import type { TreeSpot } from './Trees'

/**
 * The parts of the city that tile loading and the tenants of the tiles use. Always call these methods on the city
 * object: they may be replaced while the game runs.
 */
export interface City extends CityState {
  readonly walls: Walls
  readonly landmarks: LandmarkMeshes
  /** Spreads the work on new tiles over several frames. */
  readonly finalizeQueue: FinalizeQueue
  createGridSection(gx: number, gz: number): void
  removeGridSection(gx: number, gz: number): void
  setInitialTilesRequired(count: number): void
  checkInitialTilesReady(): void
  getTilePath(tileX: number, tileY: number): string
  loadTreePositions(tile: string): Promise<TreeSpot[]>
  isTreeElement(object: Object3D): boolean
  removeGLTFDuplicates(root: Object3D): void
  applyTileShaders(root: Object3D, heightmap: Heightmap | null, tile: string, section: string): void
  renderShadows(): void
}
