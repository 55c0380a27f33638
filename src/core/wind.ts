import { wrapAngle } from './maths'
import { windRandom } from './prng'

const TURN = 2 * Math.PI

const WIND_EVENT_STEP = 0.25 // s
const WIND_GUST_CHANCE = 0.044 // per step without a gust
const WIND_EASE_RATE = 0.5 // per second
const WIND_MAX_REPLAY = 86_400 // s

const COMPASS = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'] as const
export type CompassPoint = (typeof COMPASS)[number]

export interface WindReport {
  direction: CompassPoint
  strength: number // 0..1, gust included
  isGusting: boolean
  angle: number // radians
}

/**
 * The wind of the whole city. It depends only on a seed and a clock, so that players can share it. Changes and gusts
 * start at whole quarter seconds and are interpolated in between, so that the frame rate doesn't matter. Angles are
 * headings: a bird whose heading equals `windAngle` flies with the wind.
 */
export class WindSystem {
  maxWindEffect = 30 // units per second that a tailwind adds at most
  maxHeadwindEffect = 18 // units per second that a headwind takes at most

  seedValue = 1
  windAngle = 0 // radians, not wrapped
  windStrength = 0
  targetWindAngle = 0
  targetWindStrength = 0

  simTime = 0 // s, time of the last event step
  timeSinceLastChange = 0
  changeInterval = 0

  isGusting = false
  gustTimer = 0
  gustDuration = 0
  gustStrength = 0

  #clock = 0 // s
  #anchor: number | null = null // `performance.now()` at clock 0; null until the wind is shared
  #changes = windRandom(1)
  #gusts = windRandom(1)
  #changeStart = 0
  #startAngle = 0
  #startStrength = 0
  #gustStart = 0
  #gustEnd = 0
  readonly #report: WindReport = { direction: 'N', strength: 0, isGusting: false, angle: 0 }

  constructor() {
    this.resetLocal()
  }

  update(dt: number): void {
    this.#clock = this.#anchor === null ? this.#clock + dt : this.getElapsed()
    this.#runEvents()
    this.#evaluate()
  }

  /** Starts a new wind for a single-player game. Its clock stops while the game is paused. */
  resetLocal(): void {
    this.#anchor = null
    this.#clock = 0
    this.#start(Math.floor(2147483647 * Math.random()))
  }

  /** Takes over the wind of a multiplayer game: replays its seed up to `elapsed` seconds, then follows real time. */
  syncToSession(seed: number, elapsed = 0): void {
    this.#start(seed)
    this.#clock = Number.isFinite(elapsed) ? Math.min(Math.max(elapsed, 0), WIND_MAX_REPLAY) : 0
    this.#runEvents()
    this.#evaluate()
    this.#anchor = performance.now() - this.#clock * 1000
  }

  /** Lets the clock follow real time, even in pauses. Call it before other players take over this wind. */
  enableRealtimeSync(): void {
    this.#anchor ??= performance.now() - this.#clock * 1000
  }

  getElapsed(): number {
    return this.#anchor === null ? this.#clock : (performance.now() - this.#anchor) / 1000
  }

  getEffectiveStrength(): number {
    const gust = this.isGusting ? this.gustStrength * Math.sin((Math.PI * this.gustTimer) / this.gustDuration) : 0
    return Math.min(1, this.windStrength + gust)
  }

  /** Change of a bird's speed, units per second: −18 against the wind, 30 with it. */
  calculateWindEffect(heading: number): number {
    const along = Math.cos(this.windAngle - heading)
    return along * this.getEffectiveStrength() * (along >= 0 ? this.maxWindEffect : this.maxHeadwindEffect)
  }

  getHeadwindIntensity(heading: number): number {
    return Math.max(0, -Math.cos(this.windAngle - heading)) * this.getEffectiveStrength()
  }

  getWindVector(): { x: number; z: number } {
    return { x: Math.sin(this.windAngle), z: Math.cos(this.windAngle) }
  }

  getWindDirectionName(): CompassPoint {
    const eighth = Math.round(this.windAngle / (Math.PI / 4)) % 8
    return COMPASS[eighth < 0 ? eighth + 8 : eighth]
  }

  /** Describes the current wind. It is called in every frame, and always returns the same record. */
  getWindInfo(): WindReport {
    this.#report.direction = this.getWindDirectionName()
    this.#report.strength = this.getEffectiveStrength()
    this.#report.isGusting = this.isGusting
    this.#report.angle = this.windAngle
    return this.#report
  }

  #start(seed: number): void {
    this.seedValue = toSeed(seed)
    this.#changes = windRandom(this.seedValue)
    this.#gusts = windRandom(625341585 ^ this.seedValue)
    this.simTime = 0
    this.windAngle = this.targetWindAngle = this.#startAngle = this.#changes() * TURN
    this.windStrength = this.targetWindStrength = this.#startStrength = 0.4 + 0.4 * this.#changes()
    this.#changeStart = 0
    this.timeSinceLastChange = 0
    this.changeInterval = this.#drawInterval()
    this.isGusting = false
    this.gustTimer = this.gustDuration = this.gustStrength = 0
    this.#gustStart = this.#gustEnd = 0
  }

  #runEvents(): void {
    while (this.simTime + WIND_EVENT_STEP <= this.#clock) {
      this.simTime += WIND_EVENT_STEP
      this.timeSinceLastChange += WIND_EVENT_STEP
      if (this.timeSinceLastChange >= this.changeInterval) this.#changeWind()
      if (!this.isGusting) {
        if (this.#gusts() < WIND_GUST_CHANCE) this.#startGust()
      } else if (this.simTime >= this.#gustEnd) {
        this.isGusting = false
        this.gustTimer = 0
      }
    }
  }

  /** Begins a change of the wind. Keep the order of the random numbers, since all players of a game repeat them. */
  #changeWind(): void {
    this.#startAngle = this.#angleAt(this.simTime)
    this.#startStrength = this.#strengthAt(this.simTime)
    this.#changeStart = this.simTime
    const turn = Math.PI / 6 + (this.#changes() * Math.PI) / 2
    this.targetWindAngle += this.#changes() > 0.5 ? turn : -turn
    this.targetWindStrength = 0.3 + 0.55 * this.#changes()
    this.timeSinceLastChange = 0
    this.changeInterval = this.#drawInterval()
  }

  #startGust(): void {
    this.isGusting = true
    this.gustTimer = 0
    this.gustDuration = 1.5 + 3 * this.#gusts()
    this.gustStrength = 0.45 + 0.45 * this.#gusts()
    this.#gustStart = this.simTime
    this.#gustEnd = this.simTime + this.gustDuration
  }

  #drawInterval(): number {
    return 18 + 40 * this.#changes()
  }

  #evaluate(): void {
    this.windAngle = this.#angleAt(this.#clock)
    this.windStrength = this.#strengthAt(this.#clock)
    if (this.isGusting) this.gustTimer = Math.min(Math.max(this.#clock - this.#gustStart, 0), this.gustDuration)
  }

  /** Share (0 to 1) of the last change that is still to come at a time. */
  #changeLeftAt(time: number): number {
    return Math.exp(-WIND_EASE_RATE * Math.max(0, time - this.#changeStart))
  }

  #angleAt(time: number): number {
    return this.#startAngle + wrapAngle(this.targetWindAngle - this.#startAngle) * (1 - this.#changeLeftAt(time))
  }

  #strengthAt(time: number): number {
    return this.targetWindStrength + (this.#startStrength - this.targetWindStrength) * this.#changeLeftAt(time)
  }
}

/** The city's wind: flight, windsocks, fog, clues and sessions share it. */
export const windSystem = new WindSystem()

function toSeed(value: number): number {
  return value & 0x7fffffff || 1
}
