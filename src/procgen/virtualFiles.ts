import { getProceduralPlan } from './registry'

/** Every address of a generated city's files has this folder in it. */
const ROOT = '__proc__/'

const STREETS = /^streets\/(\d+_\d+_\d+)\.json$/
const TREES = /^tiles\/optimized\/(\d+_\d+_\d+)_trees\.json$/

let isInstalled = false

/** From here on `fetch` answers for the files of the current generated city, as a server does for those of other cities. */
export function installProcFetchHook(): void {
  if (isInstalled || typeof window === 'undefined') return
  isInstalled = true
  const fetchFile = window.fetch.bind(window)
  window.fetch = async (input, init) => {
    const url = input instanceof Request ? input.url : String(input)
    const start = url.indexOf(ROOT)
    if (start < 0) return fetchFile(input, init)
    await new Promise((resolve) => setTimeout(resolve))
    return serveProcFile(url.slice(start + ROOT.length))
  }
}

export function serveProcFile(path: string): Response {
  const plan = getProceduralPlan()
  const streets = STREETS.exec(path)
  if (plan && streets) return jsonResponse(plan.getStreetsJson(streets[1]))
  const trees = TREES.exec(path)
  if (plan && trees) return jsonResponse(plan.getTreesJson(trees[1]))
  return new Response(null, { status: 404 })
}

const jsonResponse = (value: unknown): Response =>
  new Response(JSON.stringify(value), { headers: { 'Content-Type': 'application/json' } })
