import { WorkerClient } from '@/core/WorkerClient'
import type { CityPlan } from '@/procgen/CityPlan'
import type { BuiltTile } from '@/procgen/meshes/tileMeshes'
import type { CityNumbers, PlanResponse, PlanTask } from './planWorker'

/** Does the heavy work for a generated city in a worker, which creates the same city plan again. */
export class PlanThread {
  readonly #client = new WorkerClient<PlanTask, PlanResponse>(
    new Worker(new URL('./planWorker.ts', import.meta.url), { type: 'module' }),
  )
  readonly #city: CityNumbers
  /** The last two requests for tiles. */
  #tiles: Promise<unknown>[] = []

  constructor({ seed, tilesX, tilesY }: CityPlan) {
    this.#city = [seed, tilesX, tilesY]
  }

  /**
   * Builds the meshes of a tile. Returns null once the worker has stopped: then the caller must build them. The worker
   * gets only two tiles at a time, so that requests for files needn't wait for all tiles.
   */
  async buildTile(gx: number, gz: number): Promise<BuiltTile | null> {
    const [before, last] = this.#tiles
    const answer = Promise.resolve(before).then(() => this.#client.run({ city: this.#city, gx, gz }))
    this.#tiles = last ? [last, answer] : [...this.#tiles, answer]
    return (await answer)?.tile ?? null
  }

  /** The text of a file of the city, or null if there is none. Undefined once the worker has stopped. */
  async readFile(path: string): Promise<string | null | undefined> {
    return (await this.#client.run({ city: this.#city, path }))?.file
  }

  dispose(): void {
    this.#client.dispose()
  }
}
