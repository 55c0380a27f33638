import { execFile } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { createServer, type InlineConfig, preview } from 'vite'
import { projectRoot } from './load.mjs'

export interface Site {
  /** Address without a slash at the end, such as "http://localhost:1234". */
  address: string
  close(): Promise<void>
}

/** Serves the development page. `config` adds to the Vite configuration of the project. */
export async function serveSource(config: InlineConfig = {}): Promise<Site> {
  process.env.NODE_ENV = 'development' // Vitest sets it to "test"
  const server = await createServer({
    root: projectRoot,
    // A cache apart from that of `npm start`. Servers that share one change the addresses of each other's libraries: a
    // page that stays open meanwhile would load three.js a second time.
    cacheDir: 'node_modules/.vite/scripts',
    logLevel: 'error',
    server: { port: 0, open: false, hmr: false },
    ...config,
  })
  await server.listen()
  return { address: siteAddress(server.resolvedUrls), close: () => server.close() }
}

/**
 * Builds the page that players get and serves it from a temporary folder: `dist/` stays as it is. Models, sounds and
 * cities are not copied, but read from where they were made.
 */
export async function serveBuild(): Promise<Site> {
  const outDir = await mkdtemp(join(tmpdir(), 'page-'))
  const vite = join(projectRoot, 'node_modules/vite/bin/vite.js')
  await promisify(execFile)(process.execPath, [vite, 'build', '--outDir', outDir], {
    cwd: projectRoot,
    env: { ...process.env, COPY_ASSETS: 'no' },
  })
  const server = await preview({ root: projectRoot, logLevel: 'error', build: { outDir }, preview: { port: 0 } })
  return {
    address: siteAddress(server.resolvedUrls),
    async close() {
      await server.close()
      await rm(outDir, { recursive: true })
    },
  }
}

const siteAddress = (urls: { local: string[] } | null) => (urls?.local[0] ?? '').replace(/\/$/, '')
