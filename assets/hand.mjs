// One worker thread: takes the name of a workshop and a path, gives the bytes.
import { parentPort, workerData } from 'node:worker_threads'
import { load } from '../scripts/load.mjs'

const { workshops } = await load('assets/workshops.ts', workerData)
const open = new Map()

parentPort.on('message', async ({ name, path }) => {
  try {
    if (!open.has(name)) open.set(name, load(workshops[name], workerData))
    const workshop = (await open.get(name)).workshop
    const bytes = await workshop.make(path)
    parentPort.postMessage({ bytes })
  } catch (error) {
    parentPort.postMessage({ bytes: null, error: error?.stack ?? String(error) })
  }
})
