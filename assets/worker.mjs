// A thread of the `WorkerPool`: gets a builder's module and a path, and answers with the file's bytes.
import { parentPort } from 'node:worker_threads'

parentPort.on('message', async ({ module, path }) => {
  try {
    const { builder } = await import(module)
    parentPort.postMessage({ bytes: await builder.make(path) })
  } catch (error) {
    parentPort.postMessage({ bytes: null, error: error?.stack ?? String(error) })
  }
})
