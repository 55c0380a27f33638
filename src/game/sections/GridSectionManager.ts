import type { Vector3 } from 'three'
import { gameEvents } from '@/core/EventBus'
import { gridRangeForBounds, type SectionRange } from '@/core/GridCoverage'
import { parseSectionKey, sectionKey } from '@/core/tileMaths'
import type { PlayerManager } from '@/flight/PlayerManager'
import type { GridPoint } from '@/state/state'
import type { GameStore } from '@/state/store'
import { forgetPigeons } from '../pigeons/forgetPigeons'
import type { Pigeon } from '../pigeons/Pigeon'
import type { PickupManager } from '../seeds/PickupManager'
import { chooseSoulmateSection } from './soulmateSection'

/** A square of the city and its pigeons. They stay on its list wherever they fly, and are removed with it. */
export interface GridSection {
  readonly pigeons: Pigeon[]
  /** Number of the section's pigeons that have been hit, as last counted. */
  pigeonsHit: number
  hasSoulmate: boolean
  /** The section is loaded only for the view from a roof: nothing in it counts. */
  readonly transient: boolean
}

export interface GridSectionOptions {
  store: GameStore
  playerManager: Pick<PlayerManager, 'playerObject'>
  /** All pigeons that are loaded. The list is shared with the managers that draw, hit or move them. */
  allActivePigeons: Pigeon[]
  /** Creates the pigeons of a section and passes each to `addPigeonToGridSection`. */
  createPigeonsForGridSectionCallback(gx: number, gz: number): void
  createSoulmateCallback(gx: number, gz: number): Pigeon
  isMultiplayer?: boolean
  gameMode?: 'soulmate' | 'findEachOther'
}

/** Keeps the city around the player populated: creates sections near the bird, and removes those left behind. */
export class GridSectionManager {
  readonly store: GameStore
  readonly gridSections = new Map<string, GridSection>()
  readonly worldGridBounds: SectionRange
  readonly isMultiplayer: boolean
  readonly gameMode: 'soulmate' | 'findEachOther'
  pickupManager: PickupManager | null = null
  /** Asks the host of a game with others what has been hit in these sections lately. */
  requestRecentHitsCallback: ((keys: string[]) => void) | null = null
  /** The soulmate, while its section is loaded. */
  chosenPigeon: Pigeon | null = null
  /** The host of a game with others has said where the soulmate lives. */
  serverSoulmateReceived = false
  /** Column of the player's section. */
  currentPigeonGridX = 0
  /** Row of the player's section. */
  currentPigeonGridZ = 0

  /** Queue of sections near the player that are still to be created. */
  #coming: (GridPoint & Partial<Pick<GridSection, 'transient'>>)[] = []
  readonly #options: GridSectionOptions
  readonly #stopListening: () => void

  constructor(options: GridSectionOptions) {
    this.#options = options
    this.store = options.store
    this.isMultiplayer = options.isMultiplayer ?? false
    this.gameMode = options.gameMode ?? 'soulmate'
    const { world, grid } = this.store.worldConfig
    this.worldGridBounds = gridRangeForBounds(world, grid.pointWidth)
    this.#stopListening = gameEvents.on('gridHitDataUpdated', ({ gridKey, pigeonsHit }) => {
      const section = this.gridSections.get(gridKey)
      if (section) section.pigeonsHit = pigeonsHit
    })
  }

  /** The loaded sections by key, such as "12,-7". It is the live map. */
  getGridSections(): Map<string, GridSection> {
    return this.gridSections
  }

  /** Creates the first sections around the player. */
  initializeGridSections(): void {
    const { playerObject } = this.#options.playerManager
    if (playerObject) this.#enterSection(playerObject.position)
    for (const { x, z } of this.#missingAround(this.store.worldConfig.grid.initialLoadRadius)) {
      this.createPigeonGridSection(x, z)
    }
  }

  /** Call every second frame. Unloads sections left behind, and creates one new section per call, the nearest first. */
  checkPigeonGridSectionTransition(): void {
    const { playerObject } = this.#options.playerManager
    if (playerObject && this.#enterSection(playerObject.position)) {
      const { initialLoadRadius, unloadThreshold } = this.store.worldConfig.grid
      gameEvents.emit('gridSectionChanged', { x: this.currentPigeonGridX, z: this.currentPigeonGridZ })
      this.unloadSectionsBeyond(unloadThreshold)
      this.#coming = this.#missingAround(initialLoadRadius)
    }
    const next = this.#coming.shift()
    if (next) this.createPigeonGridSection(next.x, next.z, next)
  }

  /** Stores the section at this position. True if it is another one than before. */
  #enterSection(position: Vector3): boolean {
    const { pointWidth, pointHeight } = this.store.worldConfig.grid
    const gx = Math.floor(position.x / pointWidth)
    const gz = Math.floor(position.z / pointHeight)
    if (gx === this.currentPigeonGridX && gz === this.currentPigeonGridZ) return false
    this.currentPigeonGridX = gx
    this.currentPigeonGridZ = gz
    return true
  }

  /** Sections within this radius that aren't loaded, from the player outwards. */
  #missingAround(radius: number): GridPoint[] {
    const across = Array.from({ length: 2 * radius + 1 }, (_, i) => i - radius)
    return across
      .flatMap((dx) => across.map((dz) => ({ dx, dz })))
      .sort((a, b) => Math.hypot(a.dx, a.dz) - Math.hypot(b.dx, b.dz))
      .map(({ dx, dz }) => ({ x: this.currentPigeonGridX + dx, z: this.currentPigeonGridZ + dz }))
      .filter(({ x, z }) => !this.gridSections.has(sectionKey(x, z)))
  }

  /** Queues the sections for the wider view from a roof, after those that are already in the queue. */
  loadSectionsInRadius(radius: number): void {
    for (const { x, z } of this.#missingAround(radius)) this.#coming.push({ x, z, transient: true })
  }

  unloadTransientSections(): void {
    this.#coming = this.#coming.filter(({ transient }) => !transient)
    this.#removeWhere((_, { transient }) => transient)
  }

  unloadSectionsBeyond(radius: number): void {
    this.#removeWhere((key) => {
      const { gx, gz } = parseSectionKey(key)
      return Math.max(Math.abs(gx - this.currentPigeonGridX), Math.abs(gz - this.currentPigeonGridZ)) > radius
    })
  }

  createPigeonGridSection(gx: number, gz: number, { transient = false } = {}): void {
    const key = sectionKey(gx, gz)
    const { minGX, maxGX, minGZ, maxGZ } = this.worldGridBounds
    if (this.gridSections.has(key) || gx < minGX || gx > maxGX || gz < minGZ || gz > maxGZ) return
    const pigeonsHit = this.store.gridHitData.get(key)?.pigeonsHit ?? 0
    const section: GridSection = { pigeons: [], pigeonsHit, hasSoulmate: false, transient }
    this.gridSections.set(key, section)
    this.#options.createPigeonsForGridSectionCallback(gx, gz)
    if (transient) return
    this.#explore(gx, gz)
    this.pickupManager?.createPickupsForGridSection(gx, gz)
    const home = this.getSoulmateGridSection()
    if (home?.x === gx && home.z === gz && !this.chosenPigeon) this.spawnSoulmateIfLoaded(gx, gz)
    if (this.isMultiplayer) this.requestRecentHitsCallback?.([key])
    else this.#count(key, section)
  }

  /** Marks the tile under the section's middle as explored. */
  #explore(gx: number, gz: number): void {
    const { coordUtils, worldConfig } = this.store
    const { pointWidth, pointHeight } = worldConfig.grid
    const x = Math.min((gx + 0.5) * pointWidth, worldConfig.world.max_x - 1)
    const z = Math.min((gz + 0.5) * pointHeight, worldConfig.world.max_z - 1)
    if (coordUtils) this.store.addExploredTile(coordUtils.tileKeyAt(x, z))
  }

  /** Stores the section's number of pigeons, the soulmate included. If it has changed, the same share stays hit. */
  #count(gridKey: string, section: GridSection): void {
    const totalPigeons = section.pigeons.length
    const known = this.store.gridHitData.get(gridKey)
    if (!known) this.store.initializeGridHitData({ gridKey, totalPigeons })
    else if (known.totalPigeons !== totalPigeons) {
      const found = known.totalPigeons > 0 ? Math.min(1, known.pigeonsHit / known.totalPigeons) : 0
      section.pigeonsHit = Math.round(totalPigeons * found)
      this.store.updateGridHitData({ gridKey, totalPigeons, pigeonsHit: section.pigeonsHit })
    }
  }

  /** Removes sections and their pigeons, all in one pass: references to them are searched in every other pigeon. */
  #removeWhere(isLeaving: (key: string, section: GridSection) => boolean): void {
    const leaving: Pigeon[] = []
    for (const [key, section] of this.gridSections) {
      if (!isLeaving(key, section)) continue
      leaving.push(...section.pigeons)
      if (section.hasSoulmate) this.chosenPigeon = null
      this.pickupManager?.removePickupsForGridSection(key)
      this.gridSections.delete(key)
    }
    if (leaving.length > 0) forgetPigeons(leaving, this.#options.allActivePigeons)
  }

  addPigeonToGridSection(gx: number, gz: number, pigeon: Pigeon): void {
    const section = this.gridSections.get(sectionKey(gx, gz))
    if (!section) return
    section.pigeons.push(pigeon)
    this.#options.allActivePigeons.push(pigeon)
    pigeon.userData.isActive = true
    if (!pigeon.userData.isSoulmate) return
    section.hasSoulmate = true
    this.chosenPigeon = pigeon
  }

  /** Null while it is unknown and without a soulmate. In a game played alone, the first call chooses the section. */
  getSoulmateGridSection(): GridPoint | null {
    if (this.gameMode === 'findEachOther' || (this.isMultiplayer && !this.serverSoulmateReceived)) return null
    if (!this.store.soulmateGridSection && !this.isMultiplayer) {
      this.store.setSoulmateGridSection(chooseSoulmateSection(this.worldGridBounds))
    }
    return this.store.soulmateGridSection
  }

  setServerSoulmateGridSection(x: number, z: number): void {
    this.serverSoulmateReceived = true
    this.store.setSoulmateGridSection({ x, z })
  }

  spawnSoulmateIfLoaded(gx: number, gz: number): void {
    const section = this.gridSections.get(sectionKey(gx, gz))
    if (section && !section.hasSoulmate && !this.store.hasFoundSoulmate) this.#options.createSoulmateCallback(gx, gz)
  }

  dispose(): void {
    this.#stopListening()
    this.#removeWhere(() => true)
  }
}
