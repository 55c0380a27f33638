import type { PerspectiveCamera } from 'three'
import { toRaw } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerManager } from '@/flight/PlayerManager'
import type { GridPoint } from '@/state/state'
import type { GameStore } from '@/state/store'
import type { WorldConfig } from '@/state/worldConfig'
import type { LabelledPlaces } from '@/world/labels/LabelledPlaces'
import type { HtmlTextEntry } from '../texts/HtmlTextRenderer'
import type { PigeonSize } from './Flock'
import { NeighborMap } from './NeighborMap'
import type { Pigeon } from './Pigeon'

export interface PigeonManagerOptions {
  camera: PerspectiveCamera
  store: GameStore
  /** Knows how high the ground is. */
  ground: Pick<PlayerManager, 'getTerrainHeightAt'>
  /** All pigeons that are loaded. The list is shared with the managers that draw, hit or count them. */
  allActivePigeons: Pigeon[]
  activeHtmlTexts: HtmlTextEntry[]
  isMultiplayer?: boolean
  gameMode?: 'soulmate' | 'findEachOther'
}

/** What pigeons need of the manager of grid sections. */
export interface PigeonHomes {
  readonly chosenPigeon: Pigeon | null
  addPigeonToGridSection(gx: number, gz: number, pigeon: Pigeon): void
}

/** Shared state and settings of a city's pigeons. The settings may be changed while they fly. */
export class FlockState {
  readonly camera: PerspectiveCamera
  readonly store: GameStore
  readonly worldConfig: WorldConfig
  readonly ground: PigeonManagerOptions['ground']
  readonly allActivePigeons: Pigeon[]
  readonly activeHtmlTexts: HtmlTextEntry[]
  readonly isMultiplayer: boolean
  readonly gameMode: 'soulmate' | 'findEachOther'
  readonly _isMobile = isMobile()
  readonly sceneSettings: PigeonSize = { npcScale: GameConstants.PIGEON.MODEL_SCALE.x, proximityScale: 1 }
  streetLabels: LabelledPlaces | null = null
  gridSectionManager: PigeonHomes | null = null
  /** Finds the section of the nearest other player, in a game whose players look for one another. */
  getClosestRemotePlayerGrid: (() => GridPoint | null) | null = null
  /** Called when the soulmate has been found in a game played alone. */
  onSoulmateFound: (() => void) | null = null

  /** Duration of the current frame in seconds. */
  deltaTime: number = GameConstants.PERFORMANCE.DEFAULT_DELTA_TIME
  /** Time of play in seconds. */
  elapsedTime = 0

  // State for flying
  flockingSettings = {
    updateFrequency: 30, // frames in which every pigeon looks for neighbours once
    turnSpeed: 20,
    influenceDistanceSquared: 40000, // squared distance beyond which a pigeon stops following another one
    maxDistanceSquared: 22500, // squared distance within which a pigeon chooses another one to follow
    searchLimit: 12, // number of pigeons that others may choose to follow
    speedLerpRate: 2.2, // per second
  }
  flockingUpdateCounter = 0
  readonly neighborMap = new NeighborMap()
  /** Pigeons that others may follow at the moment. */
  readonly _flockCandidates: Pigeon[] = []
  /** How far the dive of the player's bird carries the pigeons up. */
  swoopFollowOffset = 0
  /** `swoopFollowOffset` of the last frame. */
  _prevSwoopFollow = 0

  // State for hits and replies. Times are in milliseconds of `performance.now()`.
  /** Pigeons that were hit and may still answer. */
  readonly _pendingHitWork: Pigeon[] = []
  readonly _pendingReplyText: { pigeon: Pigeon; preferLocation: boolean }[] = []
  _lastReplyTextAt = -Infinity
  _lastClueAt = -Infinity
  /** Number of texts since the last clue. After enough of them a clue is due. */
  clueRollsSinceLastClue = 0
  /** Number of clues in a row that did not help. */
  genericClueStreak = 0
  /** The player has hit the soulmate in a game with others, and the host hasn't confirmed it yet. */
  _awaitsHost = false
  /** Number of reply coos in the last 200 ms. */
  _npcReplyCount = 0
  _npcReplyMax = 3
  _rejectionCount = 0
  _hasUsedForwardKey = false
  _speedHintShown = false
  /** The tutorial is running: pigeons make no remarks. */
  tutorialActive = false

  constructor(options: PigeonManagerOptions) {
    this.camera = options.camera
    this.store = options.store
    this.worldConfig = toRaw(options.store.worldConfig) // not reactive: read for every pigeon in every frame
    this.ground = options.ground
    this.allActivePigeons = options.allActivePigeons
    this.activeHtmlTexts = options.activeHtmlTexts
    this.isMultiplayer = options.isMultiplayer ?? false
    this.gameMode = options.gameMode ?? 'soulmate'
  }

  /** The soulmate, while its section is loaded. */
  get chosenPigeon(): Pigeon | null {
    return this.gridSectionManager?.chosenPigeon ?? null
  }
}
