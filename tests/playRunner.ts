import { basename } from 'node:path'
import type { Browser } from 'playwright-core'
import { inject, TestRunner, test } from 'vitest'
import { openBrowser } from '../scripts/browser'

/** What a file in `tests/browser/` exports by default. It throws on failure. The addresses are those of `sites.ts`. */
type Play = (browser: Browser, address: string, built: string) => Promise<void>

/** Makes one test of each file. It has a browser of its own, since one browser draws for one page at a time. */
export default class PlayRunner extends TestRunner {
  override async importFile(file: string, source: 'collect' | 'setup') {
    const { default: play } = (await super.importFile(file, source)) as { default: Play }
    test(basename(file, '.ts'), async ({ onTestFinished }) => {
      const browser = await openBrowser()
      onTestFinished(() => browser.close())
      await play(browser, inject('address'), inject('built'))
    })
  }
}
