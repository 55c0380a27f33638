import type { TestProject } from 'vitest/node'
import { openBrowser } from '../scripts/browser'
import { serveBuild, serveSource } from '../scripts/site'

declare module 'vitest' {
  interface ProvidedContext {
    /** Address of the development page, where modules can be imported one by one and `?seed=` starts a game. */
    address: string
    /** Address of the page that players get. */
    built: string
  }
}

/** Serves the development page and the built page, once for all browser tests. */
export default async function setUp({ provide }: TestProject) {
  const browserIsInstalled = openBrowser().then((browser) => browser.close()) // installs a browser if there is none
  const [site, build] = await Promise.all([serveSource(), serveBuild(), browserIsInstalled])
  provide('address', site.address)
  provide('built', build.address)
  return () => Promise.all([site.close(), build.close()])
}
