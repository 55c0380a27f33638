import { mkdir } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { Browser, Page } from 'playwright-core'
import { inject, type TestContext, TestRunner, test } from 'vitest'
import { openBrowser } from '../scripts/browser'
import { projectRoot } from '../scripts/load.mjs'

/** The exports of a file in `tests/browser/`. */
interface PlayFile {
  /** Plays the test, and throws on failure. `address` is the development page, `built` the page that players get. */
  default: (browser: Browser, address: string, built: string) => Promise<void>
  /** Additional command-line switches for the browser of this test. */
  flags?: string[]
}

/** Folder for the screenshots of failed tests. */
const SCREENSHOT_FOLDER = join(projectRoot, 'pictures/failed')
/** How long a screenshot may take, in ms: the page may hang. */
const SCREENSHOT_TIMEOUT = 30_000

/**
 * Vitest runner that makes one test of each file in `tests/browser/`. Each test opens its own browser, since a browser
 * draws only one page at a time.
 */
export default class PlayRunner extends TestRunner {
  override async importFile(file: string, source: 'collect' | 'setup') {
    const { default: play, flags } = (await super.importFile(file, source)) as PlayFile
    const name = basename(file, '.ts')
    test(name, async ({ onTestFinished }) => {
      const browser = await openBrowser(flags)
      const finish = async ({ task }: TestContext) => {
        if (task.result?.state === 'fail') await saveScreenshots(browser, name)
        await browser.close()
      }
      onTestFinished(finish, 2 * SCREENSHOT_TIMEOUT)
      await play(browser, inject('address'), inject('built'))
    })
  }
}

/** Saves a screenshot of each open page, and logs where it is. */
async function saveScreenshots(browser: Browser, name: string): Promise<void> {
  await mkdir(SCREENSHOT_FOLDER, { recursive: true })
  const pages = browser.contexts().flatMap((context) => context.pages())
  const save = async (page: Page, index: number) => {
    const path = join(SCREENSHOT_FOLDER, `${name}-${index + 1}.png`)
    const outcome = await page.screenshot({ path, timeout: SCREENSHOT_TIMEOUT }).then(
      () => path,
      () => 'no picture, the page hangs',
    )
    return `${page.url()}: ${outcome}`
  }
  console.error((await Promise.all(pages.map(save))).join('\n'))
}
