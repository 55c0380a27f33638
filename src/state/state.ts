import { reactive, shallowReactive } from 'vue'
import { cityManager } from '@/core/CityManager'
import type { CityId } from '@/core/cities/types'
import type { Vec3 } from '@/core/cities/values'
import type { CompletedCities } from '@/core/cityCatalogue'
import type { SectionHitRecord } from '@/core/GridCoverage'
import type { CoordUtils } from '@/core/tileMaths'
import { initialSettings } from './settings'
import { buildWorldConfig, randomSpawnPosition } from './worldConfig'

/** Position and movement of the player's bird. The game writes them in every frame, and the HUD follows them. */
export interface PlayerPose {
  position: Vec3
  /** Rotation in radians. */
  rotation: Vec3
  velocity: Vec3
  /** How far above its object the bird is drawn. */
  mouseHeightOffset: number
}

/** Column and row of a grid section or tile: x counts to the east, z to the south. */
export interface GridPoint {
  x: number
  z: number
}

/** State of a city's pack on phones. */
export type InstallState = 'installed' | 'downloading' | 'not_installed'

export const reactiveSet = (values?: Iterable<string>) => shallowReactive(new Set(values))

/** Initial state of one game. `reset` restores all of it. */
export const newRun = () => ({
  /** Number of pigeons hit. */
  currentScore: 0,
  cluesReceived: 0,
  /** Pin on the map, in world units. */
  mapPin: null as { worldX: number; worldZ: number } | null,
  isPaused: true,
  hasFoundSoulmate: false,
  /** The screen of the ending has been closed. */
  gameOverDismissed: false,
  /** Time of play in seconds, as of the ending or the loaded save. */
  totalPlayTime: 0,
  /** Most pigeons hit by one coo in this game. */
  bestStreak: 0,
  /** Most pigeons hit by one coo since this game was started or loaded. */
  sessionBestStreak: 0,
  cooRadius: null as number | null,

  player: reactive<PlayerPose>({
    position: randomSpawnPosition(cityManager.getCurrentConfig()),
    rotation: { x: 0, y: 0, z: 0 },
    velocity: { x: 0, y: 0, z: 0 },
    mouseHeightOffset: 0,
  }),
  /** Column and row of the tile under the player. */
  currentGrid: { x: 0, z: 0 } as GridPoint,
  /** Records the tile of the next position even if it is still the same one. */
  forceTileVisit: true,
  /** Keys of the tiles that the bird has flown over. */
  visitedTiles: reactiveSet(),
  /** Keys of the tiles that have been seen: visited ones and those whose pigeons were created. */
  exploredTiles: reactiveSet(),

  /** Hit pigeons by grid section. Not reactive, since it has up to tens of thousands: watch `gridHitVersion`. */
  gridHitData: new Map<string, SectionHitRecord>(),
  discoveredLandmarks: reactiveSet(),
  /** Positions of the discovered landmarks. */
  discoveredLandmarkData: shallowReactive<Record<string, GridPoint>>({}),
  discoveredRoofs: reactiveSet(),

  soulmateGridSection: null as GridPoint | null,
  /** Reference of the landmark that the dove proposes after the ending. */
  doveNudgeTarget: null as string | null,
  /** Every landmark on the city's list has been discovered. */
  dateCompleted: false,
})

export const startState = () => ({
  ...initialSettings(),
  ...newRun(),
  /** Rises with every change of `gridHitData`. */
  gridHitVersion: 0,
  /** Number of roofs that can be discovered in this city. */
  totalRoofs: 0,
  barrelRollDone: false,
  /** Direction of the last clue, which flashes in the HUD. `seq` rises with every clue, even for the same direction. */
  clueDirectionFlash: { direction: null as string | null, seq: 0 },
  /** Plumage of the player's bird; null for its own one. */
  activeSkin: null as string | null,

  currentCity: cityManager.currentCity,
  worldConfig: buildWorldConfig(),
  /** Null until the first game is created. */
  coordUtils: null as CoordUtils | null,

  completedCities: {} as CompletedCities,
  autosaveCities: new Set<string>() as ReadonlySet<string>,

  // City packs on phones, by city. A city that is absent isn't installed.
  cityInstallState: {} as Partial<Record<CityId, InstallState>>,
  /** Progress of the download, 0 to 1. */
  cityDownloadProgress: {} as Partial<Record<CityId, number>>,
  cityUpdateAvailable: {} as Partial<Record<CityId, boolean>>,
  /** Size of the available update, such as "1.2 GB". */
  cityUpdateSize: {} as Partial<Record<CityId, string | null>>,
})

/** State of the store. Replace members instead of changing them, unless they are reactive themselves. */
export type GameState = ReturnType<typeof startState>
