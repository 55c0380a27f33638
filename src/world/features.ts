import type { Frustum, Group, Material, Mesh, Object3D, Scene, Vector3 } from 'three'
import type { AmbientLook } from '@/core/cities/types'
import type { GridSection } from './gridSection'

// What lives on the city's tiles, each in a room of its own. `CityGrid` holds them, or null where there is none, and
// tells them of every tile. A tile may leave while they still work on it: a call of `onTileUnloaded` always says so.

/**
 * Waits until the frame has time for more work on this tile: ask for it between two pieces of work. False: the tile has
 * left, stop.
 */
export type TileTurn = () => Promise<boolean>

/** Makes the scenes of a generated city's tiles, as files hold them for other cities. */
export interface TileBuilder {
  build(gx: number, gz: number, turn: TileTurn): Promise<Object3D>
}

/** Heights of a tile. No city has any yet, so it is always null. */
export type Heightmap = null

export interface StreetLabelsFeature {
  readonly labelContainer: Object3D
  streetLabelsEnabled: boolean
  /** Keys of the landmarks that are shown as discovered. */
  readonly discoveredLandmarkNames: Set<string>
  /** By tile key. */
  readonly loadedAreas: ReadonlyMap<string, readonly Place[]>
  readonly loadedLandmarks: ReadonlyMap<string, readonly Place[]>
  update(camera: Vector3, frustum?: Frustum | null): void
  checkPlayerArea(player: Vector3): void
  checkPlayerLandmarks(player: Vector3): void
  onAreaChange(listener: (area: Area) => void): void
  /** A listener that returns false refuses: the landmark is reported again later. */
  onLandmarkDiscovered(listener: (landmark: Landmark) => unknown): void
  syncDiscoveredLandmarks(keys: Iterable<string>): void
  /** Do buildings hide the names of areas? */
  setAreaLabelOcclusionEnabled(enabled: boolean): void
  /** Tells how high the landmark with this key stands. What is left out stays as it was. */
  setLandmarkMeshMetrics(key: string, metrics: Partial<LandmarkMetrics>): void
  /** Done when the tile's signs stand. */
  onTileLoaded(tileKey: string, center: Vector3, heightmap: Heightmap, turn: TileTurn): Promise<unknown>
  onTileUnloaded(tileKey: string): void
  dispose(): void
}

/** What the map knows of a park or a landmark. */
export interface Place {
  /** "church", "museum"… */
  type?: string
  /** "historic", "transport"… */
  category?: string
  worldPosition?: { x: number; z: number } | null
}

export interface Area {
  name: string
  category?: string
  osm_type?: string
  osm_id?: number
}

export interface Landmark {
  name: string
  /** "way/4002" */
  osmRef?: string | null
  worldPosition: { x: number; z: number }
}

/** Heights are world heights while the city is not raised. */
export interface LandmarkMetrics {
  topY: number
  bottomY: number
  /** Where the sign stands; the landmark's own place when absent. */
  anchorX: number
  anchorZ: number
  /** The sign sits right on the top. */
  anchorSnug: boolean
  /** The longest pole below the sign. */
  lineMaxDrop: number
  /** The highest roof under the sign. */
  floorTopY: number
}

export interface RoadFeature {
  onTileLoaded(tileKey: string, heightmap: Heightmap, turn: TileTurn): unknown
  onTileUnloaded(tileKey: string): void
  dispose(): void
}

export interface RoadTrafficFeature extends RoadFeature {
  update(dt: number, cameraPosition: Vector3): void
}

export interface WindsockFeature {
  readonly windsocks: ReadonlyMap<string, Object3D>
  readonly windsockList: readonly Object3D[]
  setPlayerPosition(x: number, y: number, z: number): void
  update(): void
  onTileLoaded(tileKey: string, x: number, z: number, tileSize: number, heightmap: Heightmap): void
  onTileUnloaded(tileKey: string): void
  dispose(): void
}

export interface ChimneySmokeFeature {
  readonly container: Object3D
  loadForTile(
    tileKey: string,
    tilesPath: string,
    zoom: number,
    tileX: number,
    tileY: number,
    container: Group,
    tileHeight: number,
    water: readonly Mesh[],
  ): unknown
  unloadForTile(tileKey: string): void
  update(time: number): void
  dispose(): void
}

export interface AmbientParticlesFeature {
  setAmbient(ambient: AmbientLook | null): void
  update(time: number, cameraPosition: Vector3, fog: Scene['fog'], swoopOffset: number): void
  dispose(): void
}

/** Force fields around the buildings of each cell. */
export interface BuildingWalls {
  /** Gives the heights of the buildings, metres: fog lies by them. */
  rebuild(sectionKey: string, tile: Object3D, turn: TileTurn): Promise<readonly number[]>
  /** The highest roof within so many cells of a place; null where none is known. */
  heightAt(x: number, z: number, around: number): number | null
  clear(sectionKey: string): void
  dispose(): void
}

export interface TileBuoys {
  float(water: readonly Mesh[], section: GridSection): void
  /** Before the section's own meshes are freed: the buoys share theirs. */
  remove(section: GridSection): void
  setTime(time: number): void
  dispose(): void
}

export interface TileLandmarks {
  /** `name` is that of the mesh or its parent, in lower case. */
  isCurated(name: string): boolean
  /** The landmark's own material, made from the one that all buildings share. */
  dress(mesh: Mesh, shared: Material, name: string, tileKey: string): Material
  remove(tileKey: string): void
  /** Models that stand in for a tile's mesh, or on their own, are animated too. */
  setTime(time: number): void
  dispose(): void
}

/** Lifts the landmarks' signs above the roofs beneath them, a little at a time. */
export interface SignFloors {
  queue(tileKey: string, container: Group): void
  /** One slice of the work. */
  drain(): void
  forget(tileKey: string): void
  dispose(): void
}

export interface BuildingShadows {
  readonly enabled: boolean
  scheduleRender(scene: Scene, sections: ReadonlyMap<string, GridSection>, tileSize: number): void
}
