import { Worker } from 'node:worker_threads'

interface Order {
  module: string
  path: string
  resolve(bytes: Uint8Array | null): void
  reject(error: Error): void
}

interface Hand {
  worker: Worker
  order?: Order
}

/** Worker threads that make files, hired when work comes in. */
export class Crew {
  readonly #orders: Order[] = []
  readonly #hands = new Set<Hand>()

  constructor(readonly size: number) {}

  /** `module`: address of a workshop's module in plain JavaScript. */
  make(module: string, path: string): Promise<Uint8Array | null> {
    return new Promise((resolve, reject) => {
      this.#orders.push({ module, path, resolve, reject })
      const idle = [...this.#hands].find((hand) => !hand.order)
      if (idle) this.#next(idle)
      else if (this.#hands.size < this.size) this.#hire()
    })
  }

  /** Sends everybody home. Whoever still waits for a file gets none. */
  async close(): Promise<void> {
    const hands = [...this.#hands]
    for (const order of [...this.#orders.splice(0), ...hands.map(({ order }) => order)]) order?.resolve(null)
    for (const hand of hands) hand.order = undefined
    await Promise.all(hands.map(({ worker }) => worker.terminate()))
  }

  #hire(): void {
    const worker = new Worker(new URL('./hand.mjs', import.meta.url))
    const hand: Hand = { worker }
    let end = ''
    this.#hands.add(hand)
    worker.on('message', ({ bytes, error }: { bytes: Uint8Array | null; error?: string }) => {
      const { order } = hand
      hand.order = undefined
      if (error) order?.reject(failure(order, error))
      else order?.resolve(bytes)
      this.#next(hand)
    })
    worker.on('error', (error) => {
      end = `: ${(error as Error).stack ?? error}`
    })
    // The order that ended a worker is not tried again. The others wait for the next one.
    worker.on('exit', (code) => {
      this.#hands.delete(hand)
      hand.order?.reject(failure(hand.order, `its worker ended with code ${code}${end}`))
      if (this.#orders.length) this.#hire()
    })
    this.#next(hand)
  }

  /** Only work keeps the process alive. */
  #next(hand: Hand): void {
    hand.order = this.#orders.shift()
    if (hand.order) {
      const { module, path } = hand.order
      hand.worker.ref()
      hand.worker.postMessage({ module, path })
    } else hand.worker.unref()
  }
}

const failure = ({ path }: Order, reason: string) => new Error(`assets: ${path} can't be made: ${reason}`)
