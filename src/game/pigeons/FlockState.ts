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
  /** Tells how high the ground is. */
  ground: Pick<PlayerManager, 'getTerrainHeightAt'>
  /** Shared with whoever draws, hits or counts pigeons. */
  allActivePigeons: Pigeon[]
  activeHtmlTexts: HtmlTextEntry[]
  isMultiplayer?: boolean
  gameMode?: 'soulmate' | 'findEachOther'
}

/** Knows the sections in which the pigeons live. */
export interface PigeonHomes {
  readonly chosenPigeon: Pigeon | null
  addPigeonToGridSection(gx: number, gz: number, pigeon: Pigeon): void
}

/** All that the pigeons of a city have in common, and that may be tuned while they fly. */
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
  /** The section of the nearest other player, when players look for one another. */
  getClosestRemotePlayerGrid: (() => GridPoint | null) | null = null
  /** The player has found the soulmate, alone. */
  onSoulmateFound: (() => void) | null = null

  /** Seconds: of this frame, and of play. */
  deltaTime: number = GameConstants.PERFORMANCE.DEFAULT_DELTA_TIME
  elapsedTime = 0

  // For flying
  flockingSettings = {
    updateFrequency: 30, // frames until every pigeon has looked around
    turnSpeed: 20,
    influenceDistanceSquared: 40000, // whom it follows is lost beyond
    maxDistanceSquared: 22500, // and chosen within
    searchLimit: 12,
    speedLerpRate: 2.2, // a second
  }
  flockingUpdateCounter = 0
  readonly neighborMap = new NeighborMap()
  /** Whom the others may follow just now. */
  readonly _flockCandidates: Pigeon[] = []
  /** How far the dive of the player's bird carries the pigeons up, and how far it has. */
  swoopFollowOffset = 0
  _prevSwoopFollow = 0

  // For hits and answers. Times are milliseconds of `performance.now()`.
  /** Hit, and not yet asked for an answer. */
  readonly _pendingHitWork: Pigeon[] = []
  readonly _pendingReplyText: { pigeon: Pigeon; preferLocation: boolean }[] = []
  _lastReplyTextAt = -Infinity
  _lastClueAt = -Infinity
  /** Texts since the last clue: after enough of them one is due. */
  clueRollsSinceLastClue = 0
  /** Clues in a row that did not help. */
  genericClueStreak = 0
  /** Of a network game: it decides whether the player has found the soulmate. */
  _awaitsHost = false
  /** Reply coos of the last 200 ms. */
  _npcReplyCount = 0
  _npcReplyMax = 3
  _rejectionCount = 0
  _hasUsedForwardKey = false
  _speedHintShown = false
  /** No remarks while the tutorial runs. */
  tutorialActive = false

  constructor(options: PigeonManagerOptions) {
    this.camera = options.camera
    this.store = options.store
    this.worldConfig = toRaw(options.store.worldConfig) // read for every pigeon in every frame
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
