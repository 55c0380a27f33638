import { VIRTUAL_FOLDER } from '@/core/proceduralTiles'
import { readPlanFile } from './planFiles'
import { getPlanReader, getProceduralPlan } from './registry'

let isInstalled = false

/**
 * Replaces `window.fetch`, so that it answers for the files of the current generated city as a server does for those of
 * other cities.
 */
export function installProcFetchHook(): void {
  if (isInstalled || typeof window === 'undefined') return
  isInstalled = true
  const fetchFile = window.fetch.bind(window)
  window.fetch = async (input, init) => {
    const url = input instanceof Request ? input.url : String(input)
    const start = url.indexOf(VIRTUAL_FOLDER)
    if (start < 0) return fetchFile(input, init)
    await new Promise((resolve) => setTimeout(resolve))
    return serveProcFile(url.slice(start + VIRTUAL_FOLDER.length))
  }
}

export async function serveProcFile(path: string): Promise<Response> {
  const plan = getProceduralPlan()
  if (!plan) return respond(null)
  const file = await getPlanReader()?.(path)
  return respond(file === undefined ? readPlanFile(plan, path) : file)
}

const respond = (file: string | null) =>
  new Response(file, { status: file === null ? 404 : 200, headers: { 'Content-Type': 'application/json' } })
