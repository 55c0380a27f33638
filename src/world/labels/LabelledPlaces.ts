/**
 * The areas and landmarks that have labels in the city. Clues, pigeons and discoveries use them, and landmarks report
 * their size, so that their signs stand at the right height.
 */
export interface LabelledPlaces {
  /** Areas by tile key. */
  readonly loadedAreas: ReadonlyMap<string, readonly Place[]>
  /** Landmarks by tile key. */
  readonly loadedLandmarks: ReadonlyMap<string, readonly Place[]>
  /** Keys of the landmarks that are shown as discovered. */
  readonly discoveredLandmarkNames: Set<string>
  syncDiscoveredLandmarks(keys: Iterable<string>): void
  /** Writes all labels again after the player has changed the language. */
  translate(): unknown
  onAreaChange(listener: (area: Area) => void): void
  /**
   * Adds a listener for discovered landmarks. If it returns false, the landmark stays undiscovered and is reported
   * again later.
   */
  onLandmarkDiscovered(listener: (landmark: Landmark) => unknown): void
  /** Reports the size of the landmark with this key. Values that are left out stay unchanged. */
  setLandmarkMeshMetrics(key: string, metrics: Partial<LandmarkMetrics>): void
}

/** Map data of an area or a landmark. */
export interface Place {
  /** Such as "church" or "museum". */
  type?: string
  /** Such as "historic" or "transport". */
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
  /** Reference in the map data, such as "way/4002". */
  osmRef?: string | null
  worldPosition: { x: number; z: number }
}

/** Size of a landmark and the position of its sign. Heights are world heights while no dive raises the city. */
export interface LandmarkMetrics {
  topY: number
  bottomY: number
  /** x of the sign. Without an anchor the sign stands at the landmark's position. */
  anchorX: number
  anchorZ: number
  /** Whether the sign sits directly on the landmark's top. */
  anchorSnug: boolean
  /** Greatest length of the pole below the sign. */
  lineMaxDrop: number
}
