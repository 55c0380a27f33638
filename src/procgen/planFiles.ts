import type { CityPlan } from './CityPlan'

const STREETS = /^streets\/(\d+_\d+_\d+)\.json$/
const PLACES = /^places\/\d+_\d+_\d+\.json$/
const TREES = /^tiles\/optimized\/(\d+_\d+_\d+)_trees\.json$/
const ROOFTOPS = /^tiles\/optimized\/(\d+_\d+_\d+)_rooftops\.json$/

/** The text of a generated city's file, by the path that such a file has in other cities. Null when there is none. */
export function readPlanFile(plan: CityPlan, path: string): string | null {
  const streets = STREETS.exec(path)
  if (streets) return JSON.stringify(plan.getStreetsJson(streets[1]))
  const rooftops = ROOFTOPS.exec(path)
  if (rooftops) return JSON.stringify(plan.getRooftopsJson(rooftops[1]))
  if (PLACES.test(path)) return '{}' // places of a generated city have no names
  const trees = TREES.exec(path)
  return trees && JSON.stringify(plan.getGrovesJson(trees[1]))
}
