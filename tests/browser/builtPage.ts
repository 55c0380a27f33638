import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { skipSplash } from '../tools'

/**
 * The page that players get ignores `?seed=`, and a flight over the generated city begins without an error. The workers
 * of the build run.
 */
export default async function (browser: Browser, _address: string, built: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  const errors: string[] = []
  page.on('pageerror', (error) => errors.push(String(error.stack)))
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  await page.goto(`${built}/?seed=7`)
  await skipSplash(page) // the development page would start a game instead
  // The title scene may cover the button, so the click goes to it directly.
  await page.getByRole('button', { name: 'Single Player' }).dispatchEvent('click')
  await page.waitForSelector('.briefing .shown')
  while ((await page.innerText('h1')) !== '?') await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('Enter')
  await page.waitForSelector('.minimap-container')
  assert.deepEqual(errors, [])
  const workers = page.workers().map((worker) => worker.url())
  for (const name of ['planWorker', 'tileWorker'])
    assert.ok(
      workers.some((url) => url.includes(name)),
      `no ${name}`,
    )
}
