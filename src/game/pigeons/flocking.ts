import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { WorldBounds } from '@/core/GridCoverage'
import type { WorldConfig } from '@/state/worldConfig'
import { keepInside } from './bounds'
import type { FlockState } from './FlockState'
import { leaveFormation, startFormation } from './formations'
import type { Pigeon, PigeonState } from './Pigeon'
import { advance, feelFlock, steer } from './steering'

const { clamp, lerp, randFloatSpread, randInt } = MathUtils

const CLIMB_SPEED = 2.5
/** Distance from the camera beyond which pigeons are invisible and move only every `FAR_STEP` frames. */
const SIGHT = 400
const FAR_STEP = 4

/** Part of the flock's state that flying needs. Nothing else uses the counter, the neighbour map and the candidates. */
type Flying = Pick<
  FlockState,
  | 'allActivePigeons'
  | 'camera'
  | 'ground'
  | 'worldConfig'
  | 'deltaTime'
  | 'swoopFollowOffset'
  | '_prevSwoopFollow'
  | 'flockingSettings'
  | 'flockingUpdateCounter'
  | 'neighborMap'
  | '_flockCandidates'
  | '_isMobile'
>

const home: WorldBounds = { min_x: 0, max_x: 0, min_z: 0, max_z: 0 }

/** Moves all pigeons by one frame. */
export function updatePigeons(flock: Flying): void {
  const flockingUpdateCounter = ++flock.flockingUpdateCounter
  lookAround(flock)
  const { allActivePigeons, swoopFollowOffset, worldConfig, flockingSettings, camera, deltaTime } = flock
  const lift = swoopFollowOffset - flock._prevSwoopFollow
  flock._prevSwoopFollow = swoopFollowOffset
  for (let i = 0; i < allActivePigeons.length; i++) {
    const pigeon = allActivePigeons[i]
    if (lift !== 0 && !pigeon.userData.serverTarget) pigeon.position.y += lift
    const isFar = pigeon.position.distanceToSquared(camera.position) > SIGHT * SIGHT
    if (isFar && (i + flockingUpdateCounter) % FAR_STEP !== 0) continue
    const dt = isFar ? FAR_STEP * deltaTime : deltaTime
    const state = pigeon.userData
    if (state.isSoulmate && state.isHit) continue
    // Every second frame is enough, since neighbours change slowly. In a formation only the leader counts.
    if ((i + flockingUpdateCounter) % 2 === 0 && !state.formationLeader) feelFlock(worldConfig.grid, pigeon)
    steer(flockingSettings, pigeon, dt)
    advance(flockingSettings, pigeon, dt)
    keepInside(pigeon, worldConfig.world)
    if (state.serverTarget) continue
    if (state.isSoulmate) keepInside(pigeon, aroundHome(state, worldConfig.grid))
    keepHeight(flock, pigeon, dt)
  }
}

/** Updates the neighbours of some pigeons in each frame, and of all within a second. */
function lookAround(flock: Flying): void {
  const { allActivePigeons, flockingSettings, neighborMap, _isMobile, deltaTime } = flock
  const period = flockingSettings.updateFrequency * (_isMobile ? 2 : 1)
  const turn = flock.flockingUpdateCounter % period
  if (turn === 0) {
    neighborMap.update(allActivePigeons)
    drawCandidates(flock)
  }
  for (let i = turn; i < allActivePigeons.length; i += period) {
    const pigeon = allActivePigeons[i]
    const state = pigeon.userData
    if (!state.isHit) {
      if (state.isFlocker) state.flockTarget = nearestCandidate(flock, pigeon)
      const neighbors = neighborMap.find(pigeon)
      const chance = GameConstants.FLOCKING.FORMATION.TRIGGER_PROBABILITY * neighbors.length
      if (state.isFlockLeader && !state.formationMode && Math.random() < chance) startFormation(pigeon, neighbors)
    }
    if (!state.formationMode || state.formationLeader) continue
    state.formationTimer += deltaTime // counts one frame of each period, so that formations last for minutes
    if (state.formationTimer >= state.formationDuration) leaveFormation(pigeon)
  }
}

/** Chooses a few pigeons at random, which the others follow until the next draw. */
function drawCandidates({ allActivePigeons, flockingSettings, _flockCandidates: candidates }: Flying): void {
  candidates.length = 0
  let seen = 0
  for (const pigeon of allActivePigeons) {
    const { isHit, isFlocker, isFlockLeader } = pigeon.userData
    if (isHit || (isFlocker && !isFlockLeader)) continue
    const place = seen < flockingSettings.searchLimit ? seen : randInt(0, seen)
    if (place < flockingSettings.searchLimit) candidates[place] = pigeon
    seen++
  }
}

function nearestCandidate({ _flockCandidates, flockingSettings }: Flying, pigeon: Pigeon): Pigeon | null {
  let nearest: Pigeon | null = null
  let reach = flockingSettings.maxDistanceSquared
  for (const candidate of _flockCandidates) {
    const distance = candidate.position.distanceToSquared(pigeon.position)
    if (distance >= reach || candidate === pigeon || candidate.userData.isHit || !candidate.userData.isActive) continue
    nearest = candidate
    reach = distance
  }
  return nearest
}

/** Bounds for the soulmate, which stays near its section. */
function aroundHome({ gridX, gridZ }: PigeonState, { pointWidth, pointHeight }: WorldConfig['grid']): WorldBounds {
  home.min_x = (gridX - 0.5) * pointWidth
  home.max_x = (gridX + 1.5) * pointWidth
  home.min_z = (gridZ - 0.5) * pointHeight
  home.max_z = (gridZ + 1.5) * pointHeight
  return home
}

/** Keeps a pigeon at its height above the ground. It climbs and sinks slowly. */
function keepHeight({ ground, swoopFollowOffset }: Flying, { position, userData: state }: Pigeon, dt: number): void {
  const { HEIGHT_VARIATION_CHANCE, HEIGHT_VARIATION_AMOUNT, HEIGHT_RANGE } = GameConstants.PIGEON
  if (Math.random() < HEIGHT_VARIATION_CHANCE) {
    const wish = state.baseHeight + randFloatSpread(HEIGHT_VARIATION_AMOUNT)
    state.baseHeight = lerp(state.baseHeight, clamp(wish, HEIGHT_RANGE.min, HEIGHT_RANGE.max), dt)
  }
  const below = ground.getTerrainHeightAt(position.x, position.z)
  state.smoothedTerrainHeight = lerp(state.smoothedTerrainHeight, below, 0.08)
  const gap = state.baseHeight + state.smoothedTerrainHeight + swoopFollowOffset - position.y
  position.y += clamp(gap, -CLIMB_SPEED * dt, CLIMB_SPEED * dt)
}
