import type { PerspectiveCamera } from 'three'
import { toRaw } from 'vue'
import type { Vec3 } from '@/core/cities/values'
import { isMobile } from '@/core/device/DevicePerformance'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerManager } from '@/flight/PlayerManager'
import type { GridPoint } from '@/state/state'
import type { GameStore } from '@/state/store'
import type { WorldConfig } from '@/state/worldConfig'
import type { LabelledPlaces } from '@/world/labels/LabelledPlaces'
import { ClueGenerator } from '../clues/ClueGenerator'
import type { GridSectionManager } from '../sections/GridSectionManager'
import type { HtmlTextEntry } from '../texts/HtmlTextRenderer'
import type { PigeonSize } from './Flock'
import { updatePigeons } from './flocking'
import { handlePigeonHit, handleSoulmateFound } from './hits'
import { NeighborMap } from './NeighborMap'
import { type Flat, type Pigeon, PigeonLook } from './Pigeon'
import { createPigeons, createSoulmate } from './populate'
import { processPendingHitWork } from './replies'
import { followServer, takeServerState } from './soulmateSync'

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

/** The pigeons of the city, the soulmate among them: how they fly, what hits them, what they answer. */
export class PigeonManager {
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
  gridSectionManager: GridSectionManager | null = null
  /** The section of the nearest other player, when players look for one another. */
  getClosestRemotePlayerGrid: (() => GridPoint | null) | null = null
  /** The player has found the soulmate, alone. */
  onSoulmateFound: (() => void) | null = null

  /** Seconds: of this frame, and of play. */
  deltaTime: number = GameConstants.PERFORMANCE.DEFAULT_DELTA_TIME
  elapsedTime = 0

  // Flying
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

  // Answering. Times are milliseconds of `performance.now()`.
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
    ClueGenerator.resetDistanceHistory()
  }

  /** The soulmate, while its section is loaded. */
  get chosenPigeon(): Pigeon | null {
    return this.gridSectionManager?.chosenPigeon ?? null
  }

  setDeltaTime(dt: number): void {
    this.deltaTime = dt
  }

  setElapsedTime(seconds: number): void {
    this.elapsedTime = seconds
  }

  createPigeonsForGridSection(gx: number, gz: number): void {
    createPigeons(this, gx, gz)
  }

  createSoulmatePigeon(gx: number, gz: number): Pigeon {
    return createSoulmate(this, gx, gz)
  }

  /** Once a frame. */
  updatePigeons(): void {
    updatePigeons(this)
  }

  /** They have been carried back down. */
  resetSwoopFollow(): void {
    this.swoopFollowOffset = this._prevSwoopFollow = 0
  }

  /** Smaller while the camera is close to the player's bird. */
  setProximityScale(scale: number): void {
    this.sceneSettings.proximityScale = scale
  }

  handlePigeonHit(pigeon: Pigeon, gridKey: string): void {
    handlePigeonHit(this, pigeon, gridKey)
  }

  /** Hit by another player. */
  applyHitMaterial(pigeon: Pigeon): void {
    pigeon.userData.look = PigeonLook.hit
  }

  processPendingHitWork(): void {
    processPendingHitWork(this)
  }

  handleSoulmateFound(): void {
    handleSoulmateFound(this)
  }

  markForwardKeyUsed(): void {
    this._hasUsedForwardKey = true
  }

  updateSoulmateFromServer(position: Vec3, velocity: Partial<Flat> | undefined, seq: number): void {
    if (this.chosenPigeon) takeServerState(this.chosenPigeon.userData, position, velocity, seq)
  }

  interpolateSoulmate(dt: number): void {
    if (this.chosenPigeon) followServer(this.chosenPigeon, dt)
  }

  /** Found by whichever player. */
  markSoulmateFoundVisual(): void {
    this._awaitsHost = false
    const soulmate = this.chosenPigeon?.userData
    if (!soulmate) return
    soulmate.isHit = true
    soulmate.look = PigeonLook.foundSoulmate
  }

  dispose(): void {
    this._pendingHitWork.length = 0
    this._pendingReplyText.length = 0
    this.onSoulmateFound = this.getClosestRemotePlayerGrid = null
  }
}
