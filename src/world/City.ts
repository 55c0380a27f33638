import type { Object3D } from 'three'
import type { Heightmap } from '@/render/city/surface'
import type { CityState } from './CityState'
import type { Walls } from './collision/Walls'
import type { TileHeights } from './heights/HeightmapManager'
import type { LandmarkMeshes } from './landmarks/LandmarkMeshes'
import type { FinalizeQueue } from './streaming/FinalizeQueue'
import type { TreeSpot } from './Trees'
import type { TreePair } from './tileSection'

/** The city as those see it who bring its tiles and live on them. They call it by these names: any may be replaced. */
export interface City extends CityState {
  readonly walls: Walls
  readonly landmarks: LandmarkMeshes
  /** Spreads the work on tiles over time. */
  readonly finalizeQueue: FinalizeQueue
  createGridSection(gx: number, gz: number): void
  removeGridSection(gx: number, gz: number): void
  setInitialTilesRequired(count: number): void
  checkInitialTilesReady(): void
  getTilePath(tileX: number, tileY: number): string
  loadTreePositions(tile: string): Promise<TreeSpot[]>
  createTreeMeshesFromPositions(spots: readonly TreeSpot[], heights: TileHeights | null): TreePair | null
  isTreeElement(object: Object3D): boolean
  removeGLTFDuplicates(root: Object3D): void
  applyTileShaders(root: Object3D, heightmap: Heightmap | null, tile: string, section: string): void
  renderShadows(): void
}
