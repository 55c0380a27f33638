import { mkdir } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { Browser, Page } from 'playwright-core'
import { inject, type TestContext, TestRunner, test } from 'vitest'
import { openBrowser } from '../scripts/browser'
import { projectRoot } from '../scripts/load.mjs'

/** What a file in `tests/browser/` exports. */
interface PlayFile {
  /** It throws on failure. The addresses are those of `sites.ts`. */
  default: (browser: Browser, address: string, built: string) => Promise<void>
  /** Command-line switches that its browser needs beside the usual ones. */
  flags?: string[]
}

/** Where a failed test leaves its pictures. */
const FAILED = join(projectRoot, 'pictures/failed')
/** How long a page that hangs is asked for a picture, in ms. */
const PATIENCE = 30_000

/** Makes one test of each file. It has a browser of its own, since one browser draws for one page at a time. */
export default class PlayRunner extends TestRunner {
  override async importFile(file: string, source: 'collect' | 'setup') {
    const { default: play, flags } = (await super.importFile(file, source)) as PlayFile
    const name = basename(file, '.ts')
    test(name, async ({ onTestFinished }) => {
      const browser = await openBrowser(flags)
      const finish = async ({ task }: TestContext) => {
        if (task.result?.state === 'fail') await showPages(browser, name)
        await browser.close()
      }
      onTestFinished(finish, 2 * PATIENCE)
      await play(browser, inject('address'), inject('built'))
    })
  }
}

/** Takes a picture of each open page, and says where it lies. */
async function showPages(browser: Browser, name: string): Promise<void> {
  await mkdir(FAILED, { recursive: true })
  const pages = browser.contexts().flatMap((context) => context.pages())
  const show = async (page: Page, index: number) => {
    const path = join(FAILED, `${name}-${index + 1}.png`)
    const outcome = await page.screenshot({ path, timeout: PATIENCE }).then(
      () => path,
      () => 'no picture, the page hangs',
    )
    return `${page.url()}: ${outcome}`
  }
  console.error((await Promise.all(pages.map(show))).join('\n'))
}
