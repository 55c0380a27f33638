import { shallowReactive } from 'vue'
import type { Vec3 } from '@/core/cities/values'
import { gridRangeForBounds, sectionPigeonCount } from '@/core/GridCoverage'
import { clamp } from '@/core/maths'
import { isTileInWorld, parseTileKey, sectionKey } from '@/core/tileMaths'
import { addCompletions } from '../completions'
import { restoreFlightHistory, setTravelDistance } from '../flightHistory'
import { type GameState, type GridPoint, type PlayerPose, reactiveSet } from '../state'
import type { WorldConfig } from '../worldConfig'
import { expandGridHitData, type SaveRecord } from './record'

/** Members that are copied as saved. Those that an older save lacks stay as they are. */
const PLAIN_MEMBERS = [
  'currentScore',
  'cluesReceived',
  'cluesEnabled',
  'hasFoundSoulmate',
  'gameOverDismissed',
  'bestStreak',
  'cooRadius',
  'doveNudgeTarget',
  'dateCompleted',
] as const

/** Restores a saved game. The store must have switched to its city before. */
export function applyLoadedGame(state: GameState, saved: Partial<SaveRecord>): void {
  const { worldConfig } = state
  for (const member of PLAIN_MEMBERS) {
    if (member in saved) Object.assign(state, { [member]: saved[member] })
  }
  state.clueDensity = saved.clueDensity ?? 1
  state.mapPin = saved.mapPin ?? null
  state.totalPlayTime = saved.elapsedTime ?? state.totalPlayTime
  state.sessionBestStreak = 0

  if (saved.player) restorePose(state.player, saved.player, worldConfig.world)
  const { x, z } = state.player.position
  state.currentGrid = { x: Math.floor(x / worldConfig.tileSize), z: Math.floor(z / worldConfig.tileSize) }
  state.forceTileVisit = true
  if (saved.exploredTiles || saved.visitedTiles) {
    if (saved.exploredTiles) state.exploredTiles = tilesOfWorld(saved.exploredTiles, worldConfig)
    state.visitedTiles = tilesOfWorld(saved.visitedTiles ?? [], worldConfig)
  }

  if (saved.gridHitData) state.gridHitData = expandGridHitData(saved.gridHitData)
  if (saved.soulmateGridSection !== undefined) {
    state.soulmateGridSection = sectionInWorld(saved.soulmateGridSection, worldConfig)
  }
  settleSoulmateSection(state)
  state.gridHitVersion++

  if (saved.discoveredLandmarks) state.discoveredLandmarks = reactiveSet(saved.discoveredLandmarks)
  if (saved.discoveredLandmarkData) state.discoveredLandmarkData = shallowReactive({ ...saved.discoveredLandmarkData })
  if (saved.discoveredRoofs) state.discoveredRoofs = reactiveSet(saved.discoveredRoofs)
  if (saved.completedCities) void addCompletions(state, saved.completedCities)

  restoreFlightHistory(state.currentCity, saved.flightHistory ?? null)
  setTravelDistance(saved.travelDistanceM ?? 0)
}

function restorePose(
  player: PlayerPose,
  saved: Partial<PlayerPose>,
  { min_x, max_x, min_z, max_z }: WorldConfig['world'],
) {
  overlay(player.position, saved.position)
  overlay(player.rotation, saved.rotation)
  overlay(player.velocity, saved.velocity)
  player.position.x = clamp(player.position.x, min_x, max_x - 0.01)
  player.position.y = 100 // high enough to clear most roofs
  player.position.z = clamp(player.position.z, min_z, max_z - 0.01)
  if (Number.isFinite(saved.mouseHeightOffset)) player.mouseHeightOffset = saved.mouseHeightOffset as number
}

function overlay(target: Vec3, saved: Partial<Vec3> = {}): void {
  for (const axis of ['x', 'y', 'z'] as const) {
    if (Number.isFinite(saved[axis])) target[axis] = saved[axis] as number
  }
}

/** Set of the tile keys that lie in this world. */
function tilesOfWorld(keys: string[], world: WorldConfig) {
  return reactiveSet(
    keys.filter((key) => {
      const tile = parseTileKey(key)
      return tile && isTileInWorld(world, tile.x, tile.y)
    }),
  )
}

function sectionInWorld(section: GridPoint | null, { world, grid }: WorldConfig): GridPoint | null {
  if (!section) return null
  const { minGX, maxGX, minGZ, maxGZ } = gridRangeForBounds(world, grid.pointWidth)
  const isInside = section.x >= minGX && section.x <= maxGX && section.z >= minGZ && section.z <= maxGZ
  return isInside ? { x: section.x, z: section.z } : null
}

/**
 * Corrects the counts of the soulmate's section. The soulmate is one more pigeon there: until it is found, not all can
 * have been hit; afterwards the section has its usual number.
 */
function settleSoulmateSection({ soulmateGridSection, gridHitData, hasFoundSoulmate }: GameState): void {
  if (!soulmateGridSection) return
  const key = sectionKey(soulmateGridSection.x, soulmateGridSection.z)
  const section = gridHitData.get(key)
  if (!section?.totalPigeons) return
  if (hasFoundSoulmate) {
    section.totalPigeons = sectionPigeonCount(key)
    section.pigeonsHit = Math.min(section.pigeonsHit, section.totalPigeons)
  } else {
    section.pigeonsHit = Math.min(section.pigeonsHit, section.totalPigeons - 1)
  }
}
