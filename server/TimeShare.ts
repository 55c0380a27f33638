import { setImmediate as nextTurn, setTimeout as pause } from 'node:timers/promises'
import { logError } from './logError'

/** How much of the server's time what one address sends may take. */
const SHARE = 0.7
/** How much earlier than its share allows an address may be served, in milliseconds. */
const AHEAD_MS = 50
/** Milliseconds that the server needs to receive a message, before anything is done with it. */
const RECEIVE_MS = 0.03

/**
 * Handles what comes from one address, one thing after another, and more slowly when it would take more than its share of
 * the server's time. Nobody is refused for that: other programs may keep the machine busy, which takes time too.
 */
export class TimeShare {
  #isBusy = false
  #waiting = 0
  #last = Promise.resolve()
  /** When the address has waited long enough for all that was done for it, on the clock of `performance.now`. */
  #isEven = 0

  /** Milliseconds by which the address has been served too early. */
  get #ahead(): number {
    return this.#isEven - performance.now()
  }

  /** Whether nothing waits, and nothing was done for two minutes. A socket of a sleeping page may be silent for 90 s. */
  get isIdle(): boolean {
    return this.#waiting === 0 && this.#ahead < -120_000
  }

  /** Resolves when the address gets its turn for something that will take some `cost` milliseconds. */
  turn(cost: number): Promise<void> {
    return new Promise((resolve) => this.do(resolve, cost))
  }

  /** Calls `act` at once, or when the address gets its turn. `cost`: milliseconds that it takes the server besides. */
  do(act: () => void, cost = RECEIVE_MS): void {
    if (!this.#isBusy && this.#waiting === 0 && this.#ahead < AHEAD_MS) {
      this.#measure(act, cost)
      return
    }
    this.#waiting++
    this.#last = this.#last.then(async () => {
      if (this.#ahead < AHEAD_MS) await nextTurn()
      else await pause(this.#ahead)
      this.#waiting--
      this.#measure(act, cost)
    })
  }

  #measure(act: () => void, cost: number): void {
    const start = performance.now()
    this.#isBusy = true
    try {
      act()
    } catch (error) {
      logError(error)
    }
    this.#isBusy = false
    const end = performance.now()
    this.#isEven = Math.max(this.#isEven, start) + (cost + end - start) / SHARE
  }
}
