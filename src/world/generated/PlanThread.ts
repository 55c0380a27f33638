import type { CityPlan } from '@/procgen/CityPlan'
import type { BuiltTile } from '@/procgen/meshes/tileMeshes'
import type { CityNumbers, PlanRequest, PlanResponse } from './planWorker'

type PlanTask = { gx: number; gz: number } | { path: string }

/** Does the heavy work for a generated city in a worker, which creates the same city plan again. */
export class PlanThread {
  readonly #worker = new Worker(new URL('./planWorker.ts', import.meta.url), { type: 'module' })
  readonly #pending = new Map<number, (answer: PlanResponse | null) => void>()
  readonly #city: CityNumbers
  /** The last two requests for tiles. */
  #tiles: Promise<unknown>[] = []
  #nextId = 0
  #stopped = false

  constructor({ seed, tilesX, tilesY }: CityPlan) {
    this.#city = [seed, tilesX, tilesY]
    this.#worker.onmessage = ({ data }: MessageEvent<PlanResponse>) => {
      this.#pending.get(data.id)?.(data)
      this.#pending.delete(data.id)
    }
    this.#worker.onerror = ({ message }) => {
      console.warn('[PlanThread] The city is built without a thread of its own:', message)
      this.dispose()
    }
  }

  /**
   * Builds the meshes of a tile. Returns null once the worker has stopped: then the caller must build them. The worker
   * gets only two tiles at a time, so that requests for files needn't wait for all tiles.
   */
  async buildTile(gx: number, gz: number): Promise<BuiltTile | null> {
    const [before, last] = this.#tiles
    const answer = Promise.resolve(before).then(() => this.#request({ gx, gz }))
    this.#tiles = last ? [last, answer] : [...this.#tiles, answer]
    return (await answer)?.tile ?? null
  }

  /** The text of a file of the city, or null if there is none. Undefined once the worker has stopped. */
  async readFile(path: string): Promise<string | null | undefined> {
    return (await this.#request({ path }))?.file
  }

  dispose(): void {
    this.#stopped = true
    this.#worker.terminate()
    for (const settle of this.#pending.values()) settle(null)
    this.#pending.clear()
  }

  #request(task: PlanTask): Promise<PlanResponse | null> {
    if (this.#stopped) return Promise.resolve(null)
    const id = this.#nextId++
    this.#worker.postMessage({ id, city: this.#city, ...task } satisfies PlanRequest)
    return new Promise((resolve) => this.#pending.set(id, resolve))
  }
}
