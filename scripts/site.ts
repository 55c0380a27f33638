import { createServer, preview } from 'vite'
import { projectRoot } from './load.mjs'

export interface Site {
  /** "http://localhost:1234", without a slash at the end. */
  address: string
  close(): Promise<void>
}

/** The page as developers see it. */
export async function serveSource(): Promise<Site> {
  const server = await createServer({
    root: projectRoot,
    logLevel: 'error',
    server: { port: 0, open: false, hmr: false },
  })
  await server.listen()
  return { address: siteAddress(server.resolvedUrls), close: () => server.close() }
}

/** The page as `npm run build` left it. */
export async function serveBuild(): Promise<Site> {
  const server = await preview({
    root: projectRoot,
    logLevel: 'error',
    preview: { port: 4000 + (process.pid % 20000) },
  })
  return { address: siteAddress(server.resolvedUrls), close: () => server.close() }
}

const siteAddress = (urls: { local: string[] } | null) => (urls?.local[0] ?? '').replace(/\/$/, '')
