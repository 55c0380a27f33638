import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { pick } from '@/core/prng'
import { windSystem } from '@/core/wind'
import { getMessageList } from '@/i18n/i18n'
import type { GridPoint } from '@/state/state'
import type { Place } from '@/world/labels/LabelledPlaces'
import { bearingNoise, type Flat } from './bearingBias'
import { nearestPlace } from './nearestPlace'

export type Direction = 'north' | 'northeast' | 'east' | 'southeast' | 'south' | 'southwest' | 'west' | 'northwest'

export interface ClueResult {
  /** Absent in a language that lacks such phrases. */
  text?: string
  /** The clue helps to find the way. */
  useful: boolean
  direction?: Direction
}

/** What a clue depends on. Positions are in world units. */
interface Search {
  player: Flat
  /** Section of the soulmate or player who is searched for. */
  section: GridPoint
  /** Current position of the one who is searched for, if known. */
  position?: Flat | null
  landmarks?: readonly Place[]
  /** Direction in which the player looks. */
  heading?: Flat | null
  /** Directions are never wrong, not even from afar. */
  exactBearing?: boolean
}

const LANDMARK_CHANCE = 0.1
const DIRECTION_CHANCE = 0.35
/** Distance from which directions are given, in sections. */
const LEAST_DISTANCE_FOR_DIRECTION = 2

/** Category by type, for landmarks whose own category has no phrases. */
const CATEGORY_OF_TYPE: Record<string, string> = {
  station: 'transport',
  subway: 'transport',
  rail: 'transport',
  church: 'religious',
  cathedral: 'religious',
  mosque: 'religious',
  temple: 'religious',
  museum: 'culture',
  gallery: 'culture',
  theatre: 'culture',
  park: 'natural',
  garden: 'natural',
  river: 'natural',
  water: 'natural',
  memorial: 'historic',
  monument: 'historic',
  castle: 'historic',
}

/**
 * Creates the clues of pigeons: about the wind, a landmark near the soulmate, the direction or the distance. Distances
 * are in sections of the pigeon grid. The tuning console changes the numbers while a game runs.
 */
export const ClueGenerator = {
  CLOSE_THRESHOLD: 4,
  MEDIUM_THRESHOLD: 15,
  FAR_THRESHOLD: 35,
  LANDMARK_PROXIMITY: 800, // world units
  WIND_ALIGNMENT_MIN: Math.cos(25 * MathUtils.DEG2RAD),
  WIND_CLUE_WEIGHT: 0.75,
  WIND_CLUE_MIN_DISTANCE: 6,
  WIND_CLUE_MAX_IN_A_ROW: 2,
  BEARING_BIAS_MAX_DEG: 28,
  BEARING_BIAS_CELL: 1200, // world units
  BEARING_BIAS_EXACT_DISTANCE: 15,
  BEARING_BIAS_FULL_DISTANCE: 35,
  TREND_WINDOW_MS: 60_000,
  TREND_SAMPLE_MS: 2000,
  TREND_HYSTERESIS: 2,

  /** Distances of the last minute, the oldest first. `t` is the time in milliseconds of `performance.now()`. */
  _distanceSamples: [] as { t: number; d: number }[],
  _lastClueText: null as string | null,
  _windClueStreak: 0,

  getClue(search: Search): ClueResult {
    const { player, section, position, landmarks = [], heading = null } = search
    const { POINT_WIDTH: size } = GameConstants.GRID
    const target = position ?? { x: (section.x + 0.5) * size, z: (section.z + 0.5) * size }
    const dx = position ? (position.x - player.x) / size : section.x - Math.floor(player.x / size)
    const dz = position ? (position.z - player.z) / size : section.z - Math.floor(player.z / size)
    const distance = Math.hypot(dx, dz)

    const wind = this._getWindClue(dx, dz, distance)
    this._windClueStreak = wind ? this._windClueStreak + 1 : 0
    if (wind) return wind
    const chance = Math.random()
    let clue: ClueResult | null = null
    if (chance < LANDMARK_CHANCE) clue = this._getLandmarkClue(nearestPlace(target, landmarks, this.LANDMARK_PROXIMITY))
    else if (chance < LANDMARK_CHANCE + DIRECTION_CHANCE && distance > LEAST_DISTANCE_FOR_DIRECTION) {
      const bias = search.exactBearing ? 0 : this.getBearingBias(player, section, distance)
      const [cos, sin] = [Math.cos(bias), Math.sin(bias)]
      const direction = this.getDirection(dx * cos - dz * sin, dx * sin + dz * cos)
      clue = this._say(`clues.directional.${direction}`, direction)
    }
    return clue ?? this._getDistanceClue(distance, this.isHeadingToward(heading, player, target))
  },

  /** Clue that the wind blows towards the soulmate; null if it doesn't, and sometimes at random. */
  _getWindClue(dx: number, dz: number, distance: number): ClueResult | null {
    if (distance <= this.WIND_CLUE_MIN_DISTANCE || this._windClueStreak >= this.WIND_CLUE_MAX_IN_A_ROW) return null
    if (Math.random() >= this.WIND_CLUE_WEIGHT) return null
    const wind = windSystem.getWindVector()
    const alignment = (wind.x * dx + wind.z * dz) / distance
    return alignment >= this.WIND_ALIGNMENT_MIN ? this._say('clues.wind', this.getDirection(dx, dz)) : null
  },

  _getLandmarkClue(landmark: Place | null): ClueResult | null {
    if (!landmark) return null
    const { category = '', type = '' } = landmark
    return this._say(`clues.landmark.${category}`) ?? this._say(`clues.landmark.${CATEGORY_OF_TYPE[type]}`)
  },

  _getDistanceClue(distance: number, isOnTrack: boolean): ClueResult {
    if (distance > this.FAR_THRESHOLD) {
      return { text: this.getRandomFromArray(getMessageList('clues.far')), useful: false }
    }
    const band = distance <= this.CLOSE_THRESHOLD ? 'close' : distance <= this.MEDIUM_THRESHOLD ? 'medium' : 'farGentle'
    const trend = this.getDistanceTrend(distance)
    const comparing = trend ? getMessageList(`clues.${trend}`) : []
    const praise = band === 'farGentle' && isOnTrack ? getMessageList('clues.farGentleOnTrack') : []
    const text = this.getRandomFromArray([...getMessageList(`clues.${band}`), ...praise, ...comparing])
    return { text, useful: text !== undefined && comparing.includes(text) }
  },

  /** Useful clue with a random phrase of a list; null if the list is empty. */
  _say(key: string, direction?: Direction): ClueResult | null {
    const text = this.getRandomFromArray(getMessageList(key))
    return text ? { text, useful: true, direction } : null
  },

  /** Random text of a list, if possible not the last one again. */
  getRandomFromArray(texts: readonly string[]): string | undefined {
    const fresh = texts.filter((text) => text !== this._lastClueText)
    const choice = fresh.length > 0 ? fresh : texts
    const text: string | undefined = pick(choice)
    if (text) this._lastClueText = text
    return text
  },

  /** Compass direction; +x is east, +z is south. It is diagonal unless one part is at least twice the other. */
  getDirection(dx: number, dz: number): Direction {
    const [ax, az] = [Math.abs(dx), Math.abs(dz)]
    const northOrSouth = dz > 0 ? 'south' : 'north'
    const eastOrWest = dx > 0 ? 'east' : 'west'
    if (Math.max(ax, az) / (Math.min(ax, az) || 1) < 2) return `${northOrSouth}${eastOrWest}`
    return ax > az ? eastOrWest : northOrSouth
  },

  /** Error of the directions that pigeons give from afar, in radians from east towards south. */
  getBearingBias(player: Flat, section: GridPoint, distance: number): number {
    const { BEARING_BIAS_EXACT_DISTANCE: exact, BEARING_BIAS_FULL_DISTANCE: full, BEARING_BIAS_MAX_DEG: max } = this
    const share = full > exact ? MathUtils.clamp((distance - exact) / (full - exact), 0, 1) : 0
    if (share === 0 || max <= 0) return 0
    return bearingNoise(player, this.BEARING_BIAS_CELL || 1, section) * share * max * MathUtils.DEG2RAD
  },

  isHeadingToward: (heading: Flat | null, from: Flat, to: Flat): boolean =>
    heading !== null && heading.x * (to.x - from.x) + heading.z * (to.z - from.z) > 0,

  /** Records the distance to the soulmate, for `getDistanceTrend`. Call in every frame of the search. */
  recordDistanceSample(distance: number): void {
    const samples = this._distanceSamples
    const now = performance.now()
    if (samples.length > 0 && now - samples[samples.length - 1].t < this.TREND_SAMPLE_MS) return
    samples.push({ t: now, d: distance })
    while (samples[0].t < now - this.TREND_WINDOW_MS) samples.shift()
  },

  /** Whether the player has come closer in the last minute. Null if there is no clear difference or no sample. */
  getDistanceTrend(distance: number): 'warmer' | 'cooler' | null {
    const since = performance.now() - this.TREND_WINDOW_MS
    const distances = this._distanceSamples.filter(({ t }) => t >= since).map(({ d }) => d)
    const best = Math.min(...distances)
    const margin = Math.max(this.TREND_HYSTERESIS, 0.15 * distance)
    if (distance - best >= margin) return 'cooler'
    return distances[0] - distance >= margin && distance <= best + 1 ? 'warmer' : null
  },

  /** Forgets recorded distances and the last clue. Call at the start of a game. */
  resetDistanceHistory(): void {
    this._distanceSamples = []
    this._lastClueText = null
    this._windClueStreak = 0
  },
}
