import type { TilePlace } from '../tileSection'

/** One piece of work on a tile that waits for its turn. */
export interface Stage extends TilePlace {
  /** The tile is seen already: those that aren't go first. */
  readonly isSeen?: boolean
  start(): void
}

/** Where the player is and looks, in the frame of the grid. The direction has length 1, or 0 when there is none. */
export interface Viewpoint extends TilePlace {
  forwardX: number
  forwardZ: number
}

/** Farther than any tile that lives. */
const FAR = 1000
/** More functions than ever wait for one another between two stages. */
const HOPS = 8

/**
 * Spreads the work on tiles over time, so that flight never stutters. It starts what matters most to the player first, and
 * nothing more once its share of the time is spent: in flight that is a part of every frame, before it all that there is,
 * and the page only draws breath.
 */
export class FinalizeQueue {
  /** Milliseconds in which new stages start, in one go. In flight tiles that are seen already get less. */
  readonly budget = { inFlight: 4, seenInFlight: 2, before: 12 }
  readonly #waiting: Stage[] = []
  #booked = false

  constructor(
    private readonly viewpoint: () => Viewpoint,
    private readonly isInFlight: () => boolean,
  ) {}

  get isEmpty(): boolean {
    return this.#waiting.length === 0
  }

  add(stage: Stage): void {
    this.#waiting.push(stage)
    this.#book()
  }

  /** Starts all that waits. */
  flush(): void {
    for (const stage of this.#waiting.splice(0)) stage.start()
  }

  #book(): void {
    if (this.#booked) return
    this.#booked = true
    const go = () => {
      this.#booked = false
      void this.#drain()
    }
    if (this.isInFlight()) requestAnimationFrame(go)
    else setTimeout(go)
  }

  async #drain(): Promise<void> {
    const { inFlight, seenInFlight, before } = this.budget
    const [budget, budgetOfSeen] = this.isInFlight() ? [inFlight, seenInFlight] : [before, before]
    const begin = performance.now()
    const view = this.viewpoint()
    while (this.#waiting.length) {
      const isUrgent = this.#waiting.some(({ isSeen }) => !isSeen)
      if (performance.now() - begin >= (isUrgent ? budget : budgetOfSeen)) return this.#book()
      takeNextStage(this.#waiting, view).start()
      // The stage resolves a promise. What waited for it runs before this goes on, and counts against the budget. It may
      // hand over to its caller, and that to another, before the next stage is there.
      for (let hop = 0; hop < HOPS; hop++) await null
    }
  }
}

/** Tiles that nobody sees yet, then the nearest, and of those what lies ahead. On a tie the one that has waited longest. */
export function takeNextStage(waiting: Stage[], view: Viewpoint): Stage {
  let best = 0
  let highest = Number.NEGATIVE_INFINITY
  for (let i = 0; i < waiting.length && waiting.length > 1; i++) {
    const priority = priorityOf(waiting[i], view)
    if (!(priority > highest)) continue // nor while nobody knows where the player is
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
