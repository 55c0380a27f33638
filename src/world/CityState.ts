import type { Camera, Group, Scene } from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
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
import type { WindsockManager } from './windsocks/WindsockManager'

/** What stands around the bird just now, and all that goes into it. */
export class CityState {
  currentCity = cityManager.currentCity
  /** The live ones by "gx,gz". */
  readonly gridSections = new Map<string, TileSection>()
  /** The tile that the player was over at the last update. */
  currentGridX = Number.NaN
  currentGridZ = Number.NaN
  /** Tiles kept around the player's own, and rows more ahead. */
  around = 1
  extra = 1

  /** Moves up and down with the bird's dives; see `setSwoopOffset`. */
  container: Group | null = null
  _swoopOffset = 0
  /** World heights of the container and of the ground planes while nobody dives. */
  groundHeight: number = GameConstants.SCENE.GROUND_LEVEL_OFFSET
  terrainHeight = TERRAIN_HEIGHT
  shaderManager: ShaderManager | null = null
  buildingShadowMap: BuildingShadowMap | null = null
  trees: Trees | null = null
  /** Null where each section has a `terrain` of its own. */
  ground: FlatGround | null = null
  readonly loader = new GLTFLoader()
  /** Makes a generated city's tiles, in place of files. */
  proceduralTileBuilder: TileBuilder | null = null

  readonly forcefieldConfig = mergeForcefieldConfig(this.currentCity)
  readonly forcefields = new ForcefieldRegistry(this.forcefieldConfig)

  readonly tenants = new Tenants()
  streetLabels: StreetLabels | null = null
  roadTraffic: RoadTraffic | null = null
  chimneySmoke: ChimneySmoke | null = null
  windsockManager: WindsockManager | null = null
  /** Null where nobody lands. */
  rooftops: Rooftops | null = null

  discoveredLandmarkPositions: { x: number; z: number }[] = []

  /** Loaded tiles that a game waits for before it starts. */
  initialTilesRequired = 0
  onInitialTilesReady: (() => void) | null = null
  /** Until then tiles are finished as fast as they load, from then on within a few milliseconds of each frame. */
  initialTilesReadyFired = false

  /** Failed loads of a section since its last good one. */
  readonly _tileLoadRetries = new Map<string, number>()
  readonly _tileRetryTimers = new Set<ReturnType<typeof setTimeout>>()

  constructor(
    readonly scene: Scene,
    readonly camera: Camera,
    readonly config: CityGridOptions,
  ) {}
}
