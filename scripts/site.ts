import { execFile } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { createServer, type InlineConfig, preview } from 'vite'
import { projectRoot } from './load.mjs'

export interface Site {
  /** "http://localhost:1234", without a slash at the end. */
  address: string
  close(): Promise<void>
}

/** The page as developers see it. `config` adds to that of the project. */
export async function serveSource(config: InlineConfig = {}): Promise<Site> {
  process.env.NODE_ENV = 'development' // tests come with their own
  const server = await createServer({
    root: projectRoot,
    // Libraries get new addresses when another kind of server has been at them: a page that stays open while
    // `npm start` is started again would load three.js a second time.
    cacheDir: 'node_modules/.vite/scripts',
    logLevel: 'error',
    server: { port: 0, open: false, hmr: false },
    ...config,
  })
  await server.listen()
  return { address: siteAddress(server.resolvedUrls), close: () => server.close() }
}

/** The page as players get it, built now. `dist/` stays as it is, and assets are read where they stand. */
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
