import { join } from 'node:path'
import { Worker } from 'node:worker_threads'

interface Order {
  name: string
  path: string
  resolve(bytes: Uint8Array | null): void
  reject(error: Error): void
}

interface Hand {
  worker: Worker
  order: Order | null
}

/** Worker threads that make files, hired when work comes in and sent home when it has run out. */
export class Crew {
  readonly #orders: Order[] = []
  readonly #hands = new Set<Hand>()

  constructor(
    readonly root: string,
    readonly size: number,
  ) {}

  make(name: string, path: string): Promise<Uint8Array | null> {
    return new Promise((resolve, reject) => {
      this.#orders.push({ name, path, resolve, reject })
      const idle = [...this.#hands].find((hand) => !hand.order)
      if (idle) this.#next(idle)
      else if (this.#hands.size < this.size) this.#hire()
    })
  }

  async close(): Promise<void> {
    await Promise.all([...this.#hands].map(({ worker }) => worker.terminate()))
  }

  #hire(): void {
    const worker = new Worker(join(this.root, 'assets/hand.mjs'), { workerData: this.root })
    const hand: Hand = { worker, order: null }
    this.#hands.add(hand)
    worker.unref()
    worker.on('message', ({ bytes, error }: { bytes: Uint8Array | null; error?: string }) => {
      const { order } = hand
      hand.order = null
      if (error) order?.reject(new Error(`assets: ${order.path} can't be made: ${error}`))
      else order?.resolve(bytes)
      this.#next(hand)
    })
    worker.on('error', (error) => hand.order?.reject(error as Error))
    worker.on('exit', () => this.#hands.delete(hand))
    this.#next(hand)
  }

  #next(hand: Hand): void {
    const order = this.#orders.shift()
    if (!order) return
    hand.order = order
    hand.worker.postMessage({ name: order.name, path: order.path })
  }
}
