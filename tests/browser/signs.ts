import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { openModule } from '../tools'

declare global {
  interface Window {
    signs: typeof import('./pages/signs')
  }
}

const LOOKS = [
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

/** Posters say what the game is called: both signs are in the picture, whole and in the light. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await openModule(browser, address, 'signs')
  await page.waitForFunction(() => window.signs.isReady())
  for (const look of LOOKS) {
    const signs = await page.evaluate((look) => window.signs.readSigns(look), look)
    assert.equal(signs.length, 2)
    for (const { reach, paper } of signs) {
      assert.ok(reach < 1, `${look}: a sign reaches to ${reach}`)
      assert.ok(paper > 128, `${look}: its paper is ${paper}`)
    }
  }
  await page.close()
}
