import type { Bench } from '../scripts/bench'
import { buildTileMeshes } from '../src/procgen/meshes/tileMeshes'
import { ProceduralCityPlan } from '../src/procgen/ProceduralCityPlan'

/** Seeds of the largest cities, with 288 tiles each. The first one lies on a coast. */
const LARGEST = [641, 668]
const ROUNDS = 5

/**
 * Measures how long plans and tiles of generated cities take. Every round does the same work, and of each piece the
 * fastest run counts, since a busy machine only adds time.
 */
export default async function (bench: Bench): Promise<void> {
  const best = { construct: [] as number[], tile: [] as number[], step: [] as number[] }
  for (let round = 0; round < ROUNDS; round++) {
    const seen = { construct: 0, tile: 0, step: 0 }
    const timed = <Result>(what: keyof typeof best, work: () => Result): Result => {
      const from = performance.now()
      const result = work()
      const i = seen[what]++
      best[what][i] = Math.min(best[what][i] ?? Infinity, performance.now() - from)
      return result
    }
    for (const seed of LARGEST) {
      const [atOnce, inSteps] = [0, 1].map(() => timed('construct', () => new ProceduralCityPlan(seed)))
      // These tiles lie apart, so that none finds cells which another one has made.
      for (let gx = 1; gx < atOnce.tilesX; gx += 3) {
        for (let gz = 1; gz < atOnce.tilesY; gz += 3) {
          timed('tile', () => [atOnce.realizeTile(gx, gz), atOnce.getTileBuildings(gx, gz)])
          const work = buildTileMeshes(inSteps, gx, gz)
          while (!timed('step', () => work.next()).done);
        }
      }
    }
  }
  bench.times('construct the largest plan', best.construct, 100)
  bench.times('a cold tile, at once', best.tile, 60)
  bench.times('a cold tile and its meshes, one step', best.step, 4)
}
