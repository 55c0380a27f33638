import type { TilePlace } from '../tileSection'

/** A piece of work on a tile that waits in the queue. */
export interface Stage extends TilePlace {
  /** Whether the tile is visible already. Other tiles go first. */
  readonly isSeen?: boolean
  start(): void
}

/**
 * Position and viewing direction of the player on the grid of tiles. The direction has the length 1, or 0 if the player
 * looks straight up or down.
 */
export interface Viewpoint extends TilePlace {
  forwardX: number
  forwardZ: number
}

/** More than the distance to any loaded tile. */
const FAR = 1000
/** More than the number of async functions that return to one another between two stages. */
const HOPS = 8

/**
 * Spreads the work on tiles over time, so that the game doesn't stutter. It starts the most important stages first,
 * until its time budget is spent. In flight it goes on in the next frame. Before the flight it goes on at once, and
 * only lets the page react in between.
 */
export class FinalizeQueue {
  /**
   * How long stages may be started without a pause, in milliseconds: `before` the flight, and `inFlight` while tiles are
   * still invisible. Once all are visible, each waiting stage adds the share `perSeen` of the last frame's duration, up
   * to `seenInFlight`: much time when a flight begins and hundreds of stages wait, little later.
   */
  readonly budget = { inFlight: 3, seenInFlight: 2, perSeen: 0.003, before: 12 }
  readonly #waiting: Stage[] = []
  #isScheduled = false
  /** When the last frame with work on tiles began. */
  #lastBegin = 0

  constructor(
    private readonly viewpoint: () => Viewpoint,
    private readonly isInFlight: () => boolean,
  ) {}

  get isEmpty(): boolean {
    return this.#waiting.length === 0
  }

  add(stage: Stage): void {
    this.#waiting.push(stage)
    this.#schedule()
  }

  /** Starts all waiting stages at once. */
  flush(): void {
    for (const stage of this.#waiting.splice(0)) stage.start()
  }

  #schedule(): void {
    if (this.#isScheduled) return
    this.#isScheduled = true
    const go = () => {
      this.#isScheduled = false
      void this.#drain()
    }
    if (this.isInFlight()) requestAnimationFrame(go)
    else setTimeout(go)
  }

  async #drain(): Promise<void> {
    const begin = performance.now()
    const frameTime = begin - this.#lastBegin
    this.#lastBegin = begin
    const view = this.viewpoint()
    let spent = 0
    while (this.#waiting.length) {
      if (spent > 0 && spent >= this.#timeForWaiting(frameTime)) return this.#schedule()
      takeNextStage(this.#waiting, view).start()
      // The stage resolves a promise. Waiting here lets the code behind that promise run first, so that its time counts
      // towards the budget. That code may return through several async functions before it adds the next stage.
      for (let hop = 0; hop < HOPS; hop++) await null
      spent = performance.now() - begin
    }
  }

  #timeForWaiting(frameTime: number): number {
    const { inFlight, seenInFlight, perSeen, before } = this.budget
    if (!this.isInFlight()) return before
    const isUrgent = this.#waiting.some(({ isSeen }) => !isSeen)
    return isUrgent ? inFlight : Math.min(seenInFlight, perSeen * frameTime * this.#waiting.length)
  }
}

/**
 * Removes the most important stage from the list and returns it. Invisible tiles go first, then the nearest, then those
 * ahead of the player. On a tie the stage that has waited longest wins.
 */
export function takeNextStage(waiting: Stage[], view: Viewpoint): Stage {
  let best = 0
  let highest = Number.NEGATIVE_INFINITY
  for (let i = 0; i < waiting.length && waiting.length > 1; i++) {
    const priority = priorityOf(waiting[i], view)
    if (!(priority > highest)) continue // also skips NaN, while the player's position is unknown
    best = i
    highest = priority
  }
  return waiting.splice(best, 1)[0]
}

function priorityOf({ gx, gz, isSeen }: Stage, view: Viewpoint): number {
  const dx = gx - view.gx
  const dz = gz - view.gz
  const distance = Math.hypot(dx, dz)
  const alignment = distance > 1e-6 ? (dx * view.forwardX + dz * view.forwardZ) / distance : 1
  return 2 * alignment - distance - (isSeen ? FAR : 0)
}
