// One worker thread: takes the module of a workshop and a path, gives the bytes.
import { parentPort } from 'node:worker_threads'

parentPort.on('message', async ({ module, path }) => {
  try {
    const { workshop } = await import(module)
    parentPort.postMessage({ bytes: await workshop.make(path) })
  } catch (error) {
    parentPort.postMessage({ bytes: null, error: error?.stack ?? String(error) })
  }
})
