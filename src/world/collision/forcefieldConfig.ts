import type { CityId } from '@/core/cities/types'

/** Lengths are world units. Every key takes part in the hash: a new one makes all baked files stale. */
export const DEFAULT_FORCEFIELD_CONFIG = {
  enabled: true,
  /** Also keep the height of the roofs, cell by cell. Baked files are not read then. */
  heightfieldEnabled: false,
  /** Cells along one edge of a tile. */
  heightfieldResolution: 64,
  /** Steeper triangles are no roofs. */
  heightfieldMinNormalY: 0.35,
  /** Lowers single cells that stick out by the threshold and that too few neighbours support. */
  heightfieldOutlierFilterEnabled: false,
  heightfieldOutlierDropThreshold: 18,
  heightfieldOutlierSupportTolerance: 10,
  heightfieldOutlierMinSupport: 2,
  /** Lower meshes have no walls. */
  minHeight: 7,
  minRadius: 2.5,
  /** Kept free around a wall. */
  padding: 0.5,
  maxRadius: 95,
  /** Wider meshes are cut into bins. Only without facade segments. */
  maxBoxFootprint: 160,
  maxBoxHalfExtent: 90,
  largeMeshBinSize: 40,
  largeMeshMaxFootprint: 2400,
  largeMeshMaxBins: 1800,
  largeMeshMinVerticesPerBin: 4,
  /** Edge of the squares by which walls are found again. */
  spatialBucketSize: 80,
  /** Merges all that stands in a cell of `binSize` into one circle. */
  binSize: 14,
  useBinning: false,
  maxFootprint: 900,
  topHeightFraction: 1,
  /** Walls as they stand, in place of boxes around buildings. */
  facadeSegments: true,
  /** Flatter triangles are no walls. */
  facadeSegmentMaxNormalY: 0.35,
  facadeSegmentMinLength: 2,
  facadeSegmentMinHeight: 2,
  /** Corners are rounded to this part of a unit. */
  facadeSegmentWeldScale: 20,
  /** The ground lies at -300, and rises by at most 210: no bird ever meets what ends lower. */
  minReachableYMax: -150,
  maxSupportedSwoopOffset: 210,
}

export type ForcefieldConfig = typeof DEFAULT_FORCEFIELD_CONFIG & {
  /** 8 marks which eighths of a bin are built on. Not among the defaults, whose hash the baked files carry. */
  footprintMaskResolution?: number
}

export const FORCEFIELD_CONFIG_VERSION = 2

/** What differs from city to city. */
export const FORCEFIELD_CITY_OVERRIDES: Partial<Record<CityId, Partial<ForcefieldConfig>>> = {}

export const mergeForcefieldConfig = (city: CityId): ForcefieldConfig => ({
  ...DEFAULT_FORCEFIELD_CONFIG,
  ...FORCEFIELD_CITY_OVERRIDES[city],
})

/** Tells whether a baked file was made with these settings. */
export function hashForcefieldConfig(config: Partial<ForcefieldConfig>): string {
  const settings = Object.entries(config).sort(([a], [b]) => (a < b ? -1 : 1))
  const text = [`v${FORCEFIELD_CONFIG_VERSION}`, ...settings.map(([key, value]) => `${key}=${value}`)].join('|')
  let hash = 5381
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 33) + text.charCodeAt(i)) >>> 0
  return hash.toString(16)
}
