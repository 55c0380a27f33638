import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import sirv from 'sirv'
import type { Site } from '../site'

/**
 * How a download fails: "break" cuts the connection in the middle of the file, "half" sends half of it as if it were
 * whole.
 */
export type Fault = 'break' | 'half'

interface Connection {
  /** Time before each answer, in ms. */
  delay?: number
  /** Decides whether and how the download of this path fails. */
  faultOf?(path: string): Fault | undefined
}

/** Serves the cities in `folder` to phones, over a connection that can be slow and fail. */
export async function servePacks(folder: string, { delay = 0, faultOf }: Connection = {}): Promise<Site> {
  const send = sirv(folder, { dev: true, etag: true })
  const server = createServer(async (request, response) => {
    await wait(delay)
    response.setHeader('access-control-allow-origin', '*') // the page of the app has another origin
    const path = (request.url ?? '').split('?')[0]
    const fault = faultOf?.(path)
    if (!fault) return send(request, response, () => void response.writeHead(404).end())
    const file = await readFile(join(folder, path))
    const half = file.subarray(0, file.length / 2)
    response.writeHead(200, { 'content-length': (fault === 'half' ? half : file).length })
    response.write(half, () => (fault === 'half' ? response.end() : response.destroy()))
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
    },
  }
}
