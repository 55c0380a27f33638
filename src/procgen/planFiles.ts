import type { CityPlan } from './CityPlan'

const STREETS = /^streets\/(\d+_\d+_\d+)\.json$/
const PLACES = /^places\/\d+_\d+_\d+\.json$/
const TREES = /^tiles\/optimized\/(\d+_\d+_\d+)_trees\.json$/
const ROOFTOPS = /^tiles\/optimized\/(\d+_\d+_\d+)_rooftops\.json$/

/** The text of one of a generated city's files, by the names that files of other cities have. Null if there is none. */
export function readPlanFile(plan: CityPlan, path: string): string | null {
  const streets = STREETS.exec(path)
  if (streets) return JSON.stringify(plan.getStreetsJson(streets[1]))
  const rooftops = ROOFTOPS.exec(path)
  if (rooftops) return JSON.stringify(plan.getRooftopsJson(rooftops[1]))
  if (PLACES.test(path)) return '{}' // nothing there has a name
  const trees = TREES.exec(path)
  return trees && JSON.stringify(plan.getTreesJson(trees[1]))
}
