import type { CityId } from '@/core/cities/types'

/**
 * Default settings for solid shapes. Lengths are world units. The hash covers every key, so a new key invalidates all
 * baked files.
 */
export const DEFAULT_FORCEFIELD_CONFIG = {
  enabled: true,
  /** Whether to also store the heights of roofs on a grid. Baked files are not used then. */
  heightfieldEnabled: false,
  /** Cells along one edge of a tile. */
  heightfieldResolution: 64,
  /** Smallest y of a roof's normal. Steeper triangles don't count as roofs. */
  heightfieldMinNormalY: 0.35,
  /**
   * Whether to lower cells that rise above all their neighbours by `heightfieldOutlierDropThreshold` or more, if too
   * few neighbours are about as high.
   */
  heightfieldOutlierFilterEnabled: false,
  heightfieldOutlierDropThreshold: 18,
  heightfieldOutlierSupportTolerance: 10,
  heightfieldOutlierMinSupport: 2,
  /** Meshes lower than this have no walls. */
  minHeight: 7,
  minRadius: 2.5,
  /** Distance that is kept free around a solid shape. */
  padding: 0.5,
  maxRadius: 95,
  /** Meshes wider than this are divided into bins. Only used without `facadeSegments`. */
  maxBoxFootprint: 160,
  maxBoxHalfExtent: 90,
  largeMeshBinSize: 40,
  largeMeshMaxFootprint: 2400,
  largeMeshMaxBins: 1800,
  largeMeshMinVerticesPerBin: 4,
  /** Size of the squares of ground by which nearby shapes are found. */
  spatialBucketSize: 80,
  /** Size of the cells in which `useBinning` merges all boxes into one circle. */
  binSize: 14,
  useBinning: false,
  maxFootprint: 900,
  topHeightFraction: 1,
  /** Whether to use the actual walls of buildings. Otherwise buildings get boxes. */
  facadeSegments: true,
  /** Largest y of a wall's normal. Flatter triangles don't count as walls. */
  facadeSegmentMaxNormalY: 0.35,
  facadeSegmentMinLength: 2,
  facadeSegmentMinHeight: 2,
  /** Corners are rounded to one unit divided by this number. */
  facadeSegmentWeldScale: 20,
  /**
   * Shapes whose top is lower are left out: the ground is at -300 and rises by at most 210, so no bird reaches them.
   */
  minReachableYMax: -150,
  maxSupportedSwoopOffset: 210,
}

export type ForcefieldConfig = typeof DEFAULT_FORCEFIELD_CONFIG & {
  /**
   * 8 gives bins a mask of 8 × 8 cells that says which of them are built on. The key is not among the defaults, because
   * it would change the hash that the baked files contain.
   */
  footprintMaskResolution?: number
}

export const FORCEFIELD_CONFIG_VERSION = 2

/** Settings that differ from the defaults in a city. */
export const FORCEFIELD_CITY_OVERRIDES: Partial<Record<CityId, Partial<ForcefieldConfig>>> = {}

export const mergeForcefieldConfig = (city: CityId): ForcefieldConfig => ({
  ...DEFAULT_FORCEFIELD_CONFIG,
  ...FORCEFIELD_CITY_OVERRIDES[city],
})

/** Hash of the settings. Baked files contain it, so that outdated files are recognised. */
export function hashForcefieldConfig(config: Partial<ForcefieldConfig>): string {
  const settings = Object.entries(config).sort(([a], [b]) => (a < b ? -1 : 1))
  const text = [`v${FORCEFIELD_CONFIG_VERSION}`, ...settings.map(([key, value]) => `${key}=${value}`)].join('|')
  let hash = 5381
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 33) + text.charCodeAt(i)) >>> 0
  return hash.toString(16)
}
