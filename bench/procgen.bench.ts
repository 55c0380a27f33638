import { ProceduralCityPlan } from '../src/procgen/ProceduralCityPlan'

interface Report {
  times(what: string, samples: readonly number[], aim?: number): void
}

/** 288 tiles each, the most that a seed gives. The first two lie on a coast. */
const LARGEST = [641, 878, 668, 1101]

export default async function (report: Report): Promise<void> {
  const plans: ProceduralCityPlan[] = []
  const timed = (work: () => void): number => {
    const from = performance.now()
    work()
    return performance.now() - from
  }
  new ProceduralCityPlan(1).getTileBuildings(0, 0)
  const constructing = LARGEST.map((seed) => timed(() => plans.push(new ProceduralCityPlan(seed))))
  report.times('construct the largest plan', constructing, 100)

  const whole: number[] = []
  const steps: number[] = []
  for (const plan of plans) {
    // Apart from one another, so that each finds no cell of its neighbours.
    for (let gx = 1; gx < plan.tilesX; gx += 3) {
      for (let gz = 1; gz < plan.tilesY; gz += 3) {
        const tile = timed(() => {
          plan.realizeTile(gx, gz)
          plan.getTileBuildings(gx, gz)
        })
        whole.push(tile)
      }
    }
    const fresh = new ProceduralCityPlan(plan.seed)
    for (let gx = 1; gx < plan.tilesX; gx += 3) {
      for (let gz = 1; gz < plan.tilesY; gz += 3) {
        const work = fresh.prepareTile(gx, gz)
        for (let done = false; !done; ) steps.push(timed(() => (done = work.next().done ?? false)))
      }
    }
  }
  report.times('a cold tile, at once', whole, 60)
  report.times('a cold tile, one step', steps, 4)
}
