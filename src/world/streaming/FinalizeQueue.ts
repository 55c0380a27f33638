import type { Cell } from './chooseSections'

/** One piece of work on a tile that waits for its turn. */
export interface Stage extends Cell {
  start(): void
}

/** Where the player is and looks, in the frame of the grid. The direction has length 1, or 0 when there is none. */
export interface Viewpoint extends Cell {
  forwardX: number
  forwardZ: number
}

/**
 * Spreads the work on tiles over the frames, so that flight never stutters. It starts what matters most to the player
 * first, and nothing more once the frame's share is spent.
 */
export class FinalizeQueue {
  /** Milliseconds of a frame within which new stages start. */
  budget = 4
  /** Off while the first tiles come in: then every stage starts at once. */
  paced = false
  readonly #waiting: Stage[] = []
  #booked = false

  constructor(private readonly viewpoint: () => Viewpoint) {}

  get length(): number {
    return this.#waiting.length
  }

  add(stage: Stage): void {
    if (this.paced) {
      this.#waiting.push(stage)
      this.#book()
    } else stage.start()
  }

  /** Starts all that waits. */
  flush(): void {
    for (const stage of this.#waiting.splice(0)) stage.start()
  }

  #book(): void {
    if (this.#booked) return
    this.#booked = true
    requestAnimationFrame(() => {
      this.#booked = false
      void this.#drain()
    })
  }

  async #drain(): Promise<void> {
    const end = performance.now() + this.budget
    const view = this.viewpoint()
    while (this.#waiting.length) {
      if (performance.now() >= end) return this.#book()
      takeNextStage(this.#waiting, view).start()
      // The stage resolves a promise. What waited for it runs before this goes on, and counts against the budget.
      await null
    }
  }
}

/** The nearest first, and of those what lies ahead. On a tie the one that has waited longest. */
export function takeNextStage(waiting: Stage[], view: Viewpoint): Stage {
  let best = 0
  let highest = Number.NEGATIVE_INFINITY
  for (let i = 0; i < waiting.length && waiting.length > 1; i++) {
    const priority = priorityOf(waiting[i], view)
    if (priority <= highest) continue
    best = i
    highest = priority
  }
  return waiting.splice(best, 1)[0]
}

function priorityOf({ gx, gz }: Cell, view: Viewpoint): number {
  const dx = gx - view.gx
  const dz = gz - view.gz
  const distance = Math.hypot(dx, dz)
  const alignment = distance > 1e-6 ? (dx * view.forwardX + dz * view.forwardZ) / distance : 1
  return 2 * alignment - distance
}
