import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { openModule } from '../tools'

declare global {
  interface Window {
    signs: typeof import('./pages/signs')
  }
}

const FORMATS = [
  'Header',
  'Header 2',
  'Header Alt',
  'Header Alt 4',
  'Small',
  'Main',
  'Vertical',
  'Library Capsule',
  'Library Logo',
  'Logo',
]

/**
 * In each of these poster formats both signs with the name of the game are fully in the picture, and bright enough to
 * read.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await openModule(browser, address, 'signs')
  await page.waitForFunction(() => window.signs.isReady())
  for (const format of FORMATS) {
    const signs = await page.evaluate((format) => window.signs.readSigns(format), format)
    assert.equal(signs.length, 2)
    for (const { reach, paper } of signs) {
      assert.ok(reach < 1, `${format}: a sign reaches to ${reach}`)
      assert.ok(paper > 128, `${format}: its paper is ${paper}`)
    }
  }
  await page.close()
}
