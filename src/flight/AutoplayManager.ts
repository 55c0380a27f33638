import { MathUtils, type Object3D, type Vector3 } from 'three'
import { wrapAngle } from '@/core/maths'
import type { FlightInput } from './controls'

const { randFloat, randFloatSpread } = MathUtils

/** How x and z change towards each compass direction: north is -z. */
const DIRECTIONS: Record<string, readonly [number, number]> = {
  north: [0, -1],
  south: [0, 1],
  east: [1, 0],
  west: [-1, 0],
  northeast: [1, -1],
  northwest: [-1, -1],
  southeast: [1, 1],
  southwest: [-1, 1],
}

/** Distance from the edge of the world at which the bird turns away. */
const EDGE_MARGIN = 100

interface AutopilotInput extends FlightInput {
  pressingSpace: boolean // whether the bird is to coo
  altitudeY: number // vertical input: negative climbs, positive dives
}

interface Bounds {
  min_x: number
  max_x: number
  min_z: number
  max_z: number
}

type Pigeon = { position?: Vector3 }

/**
 * Flies the bird for the player: wanders, keeps a steadier course among pigeons, stays away from the edges of the
 * world, follows each new clue for a while, climbs and dives now and then, and coos.
 */
export class AutoplayManager {
  enabled = false
  silentMode = false // whether the autopilot never coos

  /**
   * Settings of the autopilot. Times are seconds, angles radians, distances world units. A variance is the full width
   * of the random spread around an interval.
   */
  CONFIG = {
    WANDER_DIRECTION_CHANGE_INTERVAL: 3,
    WANDER_DIRECTION_CHANGE_VARIANCE: 2,
    MAX_TURN_ANGLE: Math.PI / 6, // full width of random changes of course
    ALTITUDE_CHANGE_INTERVAL: 7,
    ALTITUDE_CHANGE_VARIANCE: 5,
    ALTITUDE_LEVEL_CHANCE: 0.45,
    ALTITUDE_MAX_CLIMB: 0.3,
    ALTITUDE_MAX_DIVE: 0.22,
    CLUE_FOLLOW_DURATION: 30,
    CLUE_HEADING_JITTER: Math.PI / 12,
    COO_INTERVAL: 4,
    COO_INTERVAL_VARIANCE: 3,
    COO_DETECTION_RADIUS: 80,
    PATTERN_DURATIONS: { wander: [8, 15], follow: [3, 6] },
  }

  state = newPlan()
  #startTime = 0
  readonly #input: AutopilotInput = {
    pressingSpace: false,
    movingForward: false,
    movingBackward: false,
    rotatingLeft: false,
    rotatingRight: false,
    altitudeY: 0,
  }

  enable(): void {
    this.enabled = true
    this.silentMode = false
    this.state = newPlan()
    this.#startTime = performance.now()
  }

  enableSilent(): void {
    this.enable()
    this.silentMode = true
  }

  disable(): void {
    this.enabled = false
    this.silentMode = false
  }

  isEnabled(): boolean {
    return this.enabled
  }

  /** Follows each new clue. Called every frame with the latest clue; the first one counts as old and is ignored. */
  observeClueFlash(flash: { direction: string | null; seq?: number } | null): void {
    if (!flash) return
    const { lastClueSeq } = this.state
    const seq = flash.seq ?? 0
    this.state.lastClueSeq = seq
    if (lastClueSeq !== null && lastClueSeq !== seq && flash.direction) this.followClueDirection(flash.direction)
  }

  followClueDirection(direction: string): void {
    const step = DIRECTIONS[direction]
    if (!step) return
    const heading = Math.atan2(...step) + randFloatSpread(2 * this.CONFIG.CLUE_HEADING_JITTER)
    this.state.clueHeading = heading
    this.state.clueFollowUntil = this.#now() + this.CONFIG.CLUE_FOLLOW_DURATION
    this.#steerTo(heading)
  }

  /** Decides what to do in this frame. Returns the same record every time. */
  update(bird: Object3D | null, pigeons: readonly Pigeon[] = [], bounds: Bounds | null = null): AutopilotInput {
    const { state } = this
    const input = this.#input
    const flying = this.enabled && bird !== null
    input.movingForward = flying
    input.pressingSpace = input.rotatingLeft = input.rotatingRight = false
    input.altitudeY = 0
    if (!flying) return input

    const now = this.#now()
    const hasCompany = this.#isNearPigeon(bird, pigeons)
    if (bounds) this.#avoidEdges(bird, bounds)
    if (now > state.patternStartTime + state.patternDuration) this.#choosePattern(hasCompany)
    this.#changeCourse()
    this.#chooseAltitude()

    const turn = wrapAngle(state.wanderDirection - bird.rotation.y)
    input.rotatingLeft = turn > 0.1
    input.rotatingRight = turn < -0.1
    input.altitudeY = state.altitudeTarget
    input.pressingSpace = !this.silentMode && now > state.nextCooTime && (hasCompany || Math.random() < 0.3)
    if (input.pressingSpace) {
      const { COO_INTERVAL, COO_INTERVAL_VARIANCE } = this.CONFIG
      state.nextCooTime = now + Math.max(0.5, COO_INTERVAL + randFloatSpread(COO_INTERVAL_VARIANCE))
    }
    return input
  }

  /** Wall-clock seconds since the autopilot was switched on. */
  #now(): number {
    return (performance.now() - this.#startTime) / 1000
  }

  #steerTo(heading: number): void {
    this.state.wanderDirection = heading
    this.state.directionChangeTime = this.#now()
  }

  #isNearPigeon({ position }: Object3D, pigeons: readonly Pigeon[]): boolean {
    const reach = this.CONFIG.COO_DETECTION_RADIUS ** 2
    for (const pigeon of pigeons) {
      if (pigeon.position && pigeon.position.distanceToSquared(position) <= reach) return true
    }
    return false
  }

  /** Turns the course aside, anew in every frame, for as long as the bird is close to an edge and flies towards it. */
  #avoidEdges({ position, rotation }: Object3D, { min_x, max_x, min_z, max_z }: Bounds): void {
    const towardsX = Math.sin(rotation.y)
    const towardsZ = Math.cos(rotation.y)
    let side = 0
    if (position.x - min_x < EDGE_MARGIN && towardsX < 0) side = 1
    else if (max_x - position.x < EDGE_MARGIN && towardsX > 0) side = -1
    else if (position.z - min_z < EDGE_MARGIN && towardsZ < 0) side = towardsX > 0 ? -1 : 1
    else if (max_z - position.z < EDGE_MARGIN && towardsZ > 0) side = towardsX > 0 ? 1 : -1
    if (side !== 0) this.#steerTo(rotation.y + (side * Math.PI) / 3)
  }

  #choosePattern(hasCompany: boolean): void {
    const { state } = this
    state.movementPattern = hasCompany && Math.random() < 0.6 ? 'follow' : 'wander'
    const [least, most] = this.CONFIG.PATTERN_DURATIONS[state.movementPattern]
    state.patternStartTime = this.#now()
    state.patternDuration = randFloat(least, most)
  }

  #changeCourse(): void {
    const { state, CONFIG } = this
    const now = this.#now()
    const wait = CONFIG.WANDER_DIRECTION_CHANGE_INTERVAL + randFloatSpread(CONFIG.WANDER_DIRECTION_CHANGE_VARIANCE)
    if (now - state.directionChangeTime <= wait) return
    if (now >= state.clueFollowUntil) state.clueHeading = null
    const steady = state.clueHeading !== null || state.movementPattern === 'follow'
    const turn = randFloatSpread(steady ? CONFIG.MAX_TURN_ANGLE / 2 : CONFIG.MAX_TURN_ANGLE)
    this.#steerTo((state.clueHeading ?? state.wanderDirection) + turn)
  }

  #chooseAltitude(): void {
    const { state, CONFIG } = this
    const now = this.#now()
    const wait = CONFIG.ALTITUDE_CHANGE_INTERVAL + randFloatSpread(CONFIG.ALTITUDE_CHANGE_VARIANCE)
    if (now - state.altitudeChangeTime <= wait) return
    state.altitudeChangeTime = now
    if (Math.random() < CONFIG.ALTITUDE_LEVEL_CHANCE) state.altitudeTarget = 0
    else if (Math.random() < 0.5) state.altitudeTarget = -Math.random() * CONFIG.ALTITUDE_MAX_CLIMB
    else state.altitudeTarget = Math.random() * CONFIG.ALTITUDE_MAX_DIVE
  }
}

/** The state of an autopilot that was just switched on. Times are seconds since then. */
function newPlan() {
  return {
    wanderDirection: 2 * Math.PI * Math.random(), // heading that the bird turns to, radians
    directionChangeTime: 0,
    movementPattern: 'wander' as 'wander' | 'follow',
    patternStartTime: 0,
    patternDuration: 0,
    altitudeTarget: 0,
    altitudeChangeTime: 0,
    nextCooTime: 0,
    clueHeading: null as number | null,
    clueFollowUntil: 0,
    lastClueSeq: null as number | null,
  }
}
