import { cityManager } from '@/core/CityManager'
import type { CityId } from '@/core/cities/types'
import type { CompletedCities } from '@/core/cityCatalogue'
import { type FlightRecord, getTravelDistance, serializeFlightHistory } from '../flightHistory'
import type { GameState, GridPoint, PlayerPose } from '../state'

/** Number of a section's pigeons, and how many of them have been hit. */
type SectionPair = [totalPigeons: number, pigeonsHit: number]

/** A game as stored, in plain data. There is no version number: older saves are recognised by missing members. */
export interface SaveRecord {
  currentScore: number
  cluesReceived: number
  cluesEnabled: boolean
  /** Share of clues: 1, or 0.5 for half of them. */
  clueDensity: number
  /** Time of play in seconds. */
  elapsedTime: number
  hasFoundSoulmate: boolean
  gameOverDismissed: boolean
  cooRadius: number | null
  player: PlayerPose
  currentGrid: GridPoint
  exploredTiles: string[]
  visitedTiles: string[]
  /** Grid sections in which pigeons have been hit, by key. */
  gridHitData: Record<string, SectionPair>
  soulmateGridSection: GridPoint | null
  bestStreak: number
  discoveredLandmarks: string[]
  discoveredLandmarkData: Record<string, GridPoint>
  discoveredRoofs: string[]
  /** Completions of all cities. */
  completedCities: CompletedCities
  doveNudgeTarget: string | null
  dateCompleted: boolean
  mapPin: { worldX: number; worldZ: number } | null
  flightHistory: FlightRecord | null
  travelDistanceM: number
  /** Numbers from which a generated city is created again. */
  proceduralCity?: { seed: number; tilesX: number; tilesY: number }
}

export interface AutosaveEntry {
  /** Time of the save, in milliseconds since 1970. */
  timestamp: number
  cityKey: CityId
  cityName: string
  payload: SaveRecord
}

/** A manual save. */
export interface SaveEntry extends AutosaveEntry {
  /** Id of the save: "save_" and the timestamp. */
  id: string
}

/** Creates the record of the running game. `playTime` is in seconds. */
export function buildSaveData(state: GameState, playTime = state.totalPlayTime): SaveRecord {
  const { position, rotation, velocity, mouseHeightOffset } = state.player
  const { procedural } = cityManager.getCurrentConfig()
  return {
    currentScore: state.currentScore,
    cluesReceived: state.cluesReceived,
    cluesEnabled: state.cluesEnabled,
    clueDensity: state.clueDensity,
    elapsedTime: playTime,
    hasFoundSoulmate: state.hasFoundSoulmate,
    gameOverDismissed: state.gameOverDismissed,
    cooRadius: state.cooRadius,
    player: { position: { ...position }, rotation: { ...rotation }, velocity: { ...velocity }, mouseHeightOffset },
    currentGrid: { ...state.currentGrid },
    exploredTiles: [...state.exploredTiles],
    visitedTiles: [...state.visitedTiles],
    gridHitData: compactGridHitData(state.gridHitData),
    soulmateGridSection: state.soulmateGridSection && { ...state.soulmateGridSection },
    bestStreak: state.bestStreak,
    discoveredLandmarks: [...state.discoveredLandmarks],
    discoveredLandmarkData: { ...state.discoveredLandmarkData },
    discoveredRoofs: [...state.discoveredRoofs],
    completedCities: state.completedCities,
    doveNudgeTarget: state.doveNudgeTarget,
    dateCompleted: state.dateCompleted,
    mapPin: state.mapPin,
    flightHistory: serializeFlightHistory(state.currentCity),
    travelDistanceM: Math.round(getTravelDistance()),
    ...(procedural && { proceduralCity: { ...procedural } }),
  }
}

function compactGridHitData(hits: GameState['gridHitData']): Record<string, SectionPair> {
  const compact: Record<string, SectionPair> = {}
  for (const [key, { totalPigeons, pigeonsHit }] of hits) {
    if (pigeonsHit > 0) compact[key] = [totalPigeons, pigeonsHit]
  }
  return compact
}

/** Reads the saved counts of sections: pairs, or the objects that older versions wrote. */
export function expandGridHitData(
  compact: Record<string, SectionPair | { totalPigeons: number; pigeonsHit: number }>,
): GameState['gridHitData'] {
  const hits: GameState['gridHitData'] = new Map()
  for (const [key, section] of Object.entries(compact)) {
    const [totalPigeons, pigeonsHit] = Array.isArray(section) ? section : [section.totalPigeons, section.pigeonsHit]
    hits.set(key, { totalPigeons, pigeonsHit })
  }
  return hits
}
