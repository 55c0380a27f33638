import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { Browser } from 'playwright-core'
import { openBrowser } from './browser'
import { load, projectRoot } from './load.mjs'
import { serveBuild, serveSource } from './site'

/**
 * A module in `tests/browser/`. It gets the browser, the address of the development page (where modules can
 * be imported one by one and the developers' door is open) and that of the built page. It throws on failure.
 */
type BrowserTest = (browser: Browser, address: string, built: string) => Promise<void>

/** npm run play-tests -- saves devices: only these. */
export default async (names: string[]) => ((await playInBrowser(names)) ? 0 : 1)

/** Plays the game in a real browser. True when all went well. */
export async function playInBrowser(names: string[]): Promise<boolean> {
  const files = (await readdir(join(projectRoot, 'tests/browser'))).filter((name) => name.endsWith('.ts')).sort()
  const [site, build, browser] = await Promise.all([serveSource(), serveBuild(), openBrowser()])
  let good = true
  try {
    for (const file of files) {
      const name = file.replace('.ts', '')
      if (names.length && !names.includes(name)) continue
      const from = Date.now()
      const { default: run } = await load<{ default: BrowserTest }>(`tests/browser/${file}`)
      const failure = await run(browser, site.address, build.address).then(
        () => null,
        (error: Error) => error,
      )
      console.log(`${failure ? '✗' : '✓'} in the browser: ${name} (${((Date.now() - from) / 1000).toFixed(1)} s)`)
      if (failure) {
        console.error(failure.stack)
        good = false
      }
      for (const context of browser.contexts()) await context.close()
    }
  } finally {
    await Promise.all([browser.close(), site.close(), build.close()])
  }
  return good
}
