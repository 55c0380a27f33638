/**
 * The areas and landmarks that the city's labels name. Clues, pigeons and discoveries ask for them, and landmarks say how
 * high their signs must stand.
 */
export interface LabelledPlaces {
  /** By tile key. */
  readonly loadedAreas: ReadonlyMap<string, readonly Place[]>
  readonly loadedLandmarks: ReadonlyMap<string, readonly Place[]>
  /** Keys of the landmarks that are shown as discovered. */
  readonly discoveredLandmarkNames: Set<string>
  syncDiscoveredLandmarks(keys: Iterable<string>): void
  /** The player reads another language now. */
  translate(): unknown
  onAreaChange(listener: (area: Area) => void): void
  /** A listener that returns false refuses: the landmark is reported again later. */
  onLandmarkDiscovered(listener: (landmark: Landmark) => unknown): void
  /** Tells how high the landmark with this key stands. What is left out stays as it was. */
  setLandmarkMeshMetrics(key: string, metrics: Partial<LandmarkMetrics>): void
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
}
