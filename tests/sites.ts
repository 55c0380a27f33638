import type { TestProject } from 'vitest/node'
import { openBrowser } from '../scripts/browser'
import { serveBuild, serveSource } from '../scripts/site'

declare module 'vitest' {
  interface ProvidedContext {
    /** Of the development page, where modules can be imported one by one and `?seed=` starts a game. */
    address: string
    /** Of the page that players get. */
    built: string
  }
}

/** Both pages, for all tests in the browser. */
export default async function setUp({ provide }: TestProject) {
  const browserIsThere = openBrowser().then((browser) => browser.close()) // installed now, if need be, not by each test
  const [site, build] = await Promise.all([serveSource(), serveBuild(), browserIsThere])
  provide('address', site.address)
  provide('built', build.address)
  return () => Promise.all([site.close(), build.close()])
}
