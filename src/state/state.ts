import { reactive, shallowReactive } from 'vue'
import { cityManager } from '@/core/CityManager'
import type { CityId } from '@/core/cities/types'
import type { Vec3 } from '@/core/cities/values'
import type { CompletedCities } from '@/core/cityCatalogue'
import type { SectionHitRecord } from '@/core/GridCoverage'
import type { CoordUtils } from '@/core/tileMaths'
import { initialSettings } from './settings'
import { buildWorldConfig, randomSpawnPosition } from './worldConfig'

/** The pose that the game keeps of the player's bird. Written in every frame, and followed by the HUD. */
export interface PlayerPose {
  position: Vec3
  /** Radians. */
  rotation: Vec3
  velocity: Vec3
  mouseHeightOffset: number
}

/** Sections and tiles alike: x counts to the east, z to the south. */
export interface GridPoint {
  x: number
  z: number
}

/** Of a city's pack, on phones. */
export type InstallState = 'installed' | 'downloading' | 'not_installed'

export const reactiveSet = (values?: Iterable<string>) => shallowReactive(new Set(values))

/** What belongs to one game. `reset` puts all of it back to this. */
export const newRun = () => ({
  /** Pigeons found. */
  currentScore: 0,
  cluesReceived: 0,
  /** World units. */
  mapPin: null as { worldX: number; worldZ: number } | null,
  isPaused: true,
  hasFoundSoulmate: false,
  /** The game-over screen was closed after the ending. */
  gameOverDismissed: false,
  /** Seconds, as of the ending or the loaded save. */
  totalPlayTime: 0,
  /** Most pigeons found by one coo, in this game and since it was started or loaded. */
  bestStreak: 0,
  sessionBestStreak: 0,
  cooRadius: null as number | null,

  player: reactive<PlayerPose>({
    position: randomSpawnPosition(cityManager.getCurrentConfig()),
    rotation: { x: 0, y: 0, z: 0 },
    velocity: { x: 0, y: 0, z: 0 },
    mouseHeightOffset: 0,
  }),
  /** The tile under the player. */
  currentGrid: { x: 0, z: 0 } as GridPoint,
  /** The next position counts as a visit even when the tile is still the same. */
  forceTileVisit: true,
  /** Keys of the tiles flown over, */
  visitedTiles: reactiveSet(),
  /** and with them those whose pigeons were seen from afar. */
  exploredTiles: reactiveSet(),

  /** By section. Not reactive, for it grows to tens of thousands: watch `gridHitVersion`. */
  gridHitData: new Map<string, SectionHitRecord>(),
  discoveredLandmarks: reactiveSet(),
  /** Where the landmarks were discovered. */
  discoveredLandmarkData: shallowReactive<Record<string, GridPoint>>({}),
  discoveredRoofs: reactiveSet(),

  soulmateGridSection: null as GridPoint | null,
  /** The landmark that the dove points to after the ending. */
  doveNudgeTarget: null as string | null,
  /** Every curated landmark of the city is discovered. */
  dateCompleted: false,
})

export const startState = () => ({
  ...initialSettings(),
  ...newRun(),
  gridHitVersion: 0,
  /** Roofs that can be discovered in this city. */
  totalRoofs: 0,
  barrelRollDone: false,
  /** `seq` rises with every flash: the same direction twice is two flashes. */
  clueDirectionFlash: { direction: null as string | null, seq: 0 },
  /** Null is the pigeon's own plumage. */
  activeSkin: null as string | null,

  currentCity: cityManager.currentCity,
  worldConfig: buildWorldConfig(),
  /** Null until the first game is built. */
  coordUtils: null as CoordUtils | null,

  completedCities: {} as CompletedCities,
  autosaveCities: new Set<string>() as ReadonlySet<string>,

  // City packs on phones. A city that is absent is not installed.
  cityInstallState: {} as Partial<Record<CityId, InstallState>>,
  /** 0 to 1. */
  cityDownloadProgress: {} as Partial<Record<CityId, number>>,
  cityUpdateAvailable: {} as Partial<Record<CityId, boolean>>,
  /** "1.2 GB" */
  cityUpdateSize: {} as Partial<Record<CityId, string | null>>,
})

/** Everything that the store holds. Members are replaced, not edited, unless they are reactive themselves. */
export type GameState = ReturnType<typeof startState>
