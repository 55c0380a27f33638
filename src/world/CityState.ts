import type { Camera, Group, Scene } from 'three'
import { cityManager } from '@/core/CityManager'
import { GameConstants } from '@/core/GameConstants'
import type { BuildingShadowMap } from '@/render/BuildingShadowMap'
import type { ShaderManager } from '@/render/city/ShaderManager'
import { ForcefieldRegistry } from './collision/ForcefieldRegistry'
import { mergeForcefieldConfig } from './collision/forcefieldConfig'
import type { FlatGround } from './FlatGround'
import type { StreetLabels } from './labels/StreetLabels'
import { TERRAIN_HEIGHT } from './levels'
import type { RoadTraffic } from './roads/RoadTraffic'
import type { Rooftops } from './roofs/Rooftops'
import type { ChimneySmoke } from './smoke/ChimneySmoke'
import type { Trees } from './Trees'
import { Tenants } from './tenants/Tenants'
import type { CityGridOptions, TileBuilder, TileSection } from './tileSection'
import { TileLoader } from './tiles/TileLoader'
import type { WindsockManager } from './windsocks/WindsockManager'

/** The state of the city around the bird, and the objects that create it. */
export class CityState {
  currentCity = cityManager.currentCity
  /** All existing sections by their key "gx,gz". */
  readonly gridSections = new Map<string, TileSection>()
  /** The tile that the player was over at the last update. */
  currentGridX = Number.NaN
  currentGridZ = Number.NaN
  /** Number of tiles that are loaded on each side of the player's own. */
  around = 1
  /** Number of additional rows of tiles ahead of the player. */
  extra = 1

  /** Holds all sections. It rises with the bird's dives, see `setSwoopOffset`. */
  container: Group | null = null
  _swoopOffset = 0
  /** World height of `container` while no dive raises the city. */
  groundHeight: number = GameConstants.SCENE.GROUND_LEVEL_OFFSET
  /** World height of the ground planes while no dive raises the city. */
  terrainHeight = TERRAIN_HEIGHT
  shaderManager: ShaderManager | null = null
  buildingShadowMap: BuildingShadowMap | null = null
  trees: Trees | null = null
  /** The common ground of all sections. Null if each section has a `terrain` of its own. */
  ground: FlatGround | null = null
  readonly loader = new TileLoader()
  /** Builds the tiles of a generated city. Null for other cities, whose tiles come from files. */
  proceduralTileBuilder: TileBuilder | null = null

  readonly forcefieldConfig = mergeForcefieldConfig(this.currentCity)
  readonly forcefields = new ForcefieldRegistry(this.forcefieldConfig)

  readonly tenants = new Tenants()
  streetLabels: StreetLabels | null = null
  roadTraffic: RoadTraffic | null = null
  chimneySmoke: ChimneySmoke | null = null
  windsockManager: WindsockManager | null = null
  /** Null on devices on which birds can't land on roofs. */
  rooftops: Rooftops | null = null

  discoveredLandmarkPositions: { x: number; z: number }[] = []

  /** Number of tiles that must be loaded before the game starts. */
  initialTilesRequired = 0
  onInitialTilesReady: (() => void) | null = null
  /**
   * Whether the first tiles are loaded. Until then tiles are processed as fast as possible, afterwards only within a
   * few milliseconds of each frame.
   */
  initialTilesReadyFired = false

  /** Number of failed attempts to load a section since the last successful one. */
  readonly _tileLoadRetries = new Map<string, number>()
  readonly _tileRetryTimers = new Set<ReturnType<typeof setTimeout>>()

  constructor(
    readonly scene: Scene,
    readonly camera: Camera,
    readonly config: CityGridOptions,
  ) {}
}
