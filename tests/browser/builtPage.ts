import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'

/** What a player gets: the built page opens without an error. */
export default async function (browser: Browser, _address: string, built: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  const errors: string[] = []
  page.on('pageerror', (error) => errors.push(String(error.stack)))
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  await page.goto(built)
  await page.waitForSelector('#app > *')
  assert.deepEqual(errors, [])
}
