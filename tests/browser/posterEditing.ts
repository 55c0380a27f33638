import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { open } from '../tools'

declare global {
  interface Window {
    copied?: string
  }
}

/** In the poster studio the mouse moves what stands in the picture, and the panel shows the new values. */
export default async function (browser: Browser, _address: string, built: string): Promise<void> {
  const withoutCity = (page: Page) => page.route('**/tiles/**', (route) => route.abort()) // it takes long to draw
  const page = await open(browser, `${built}/capsule/`, { viewport: { width: 900, height: 500 } }, withoutCity)
  await page.evaluate(() => {
    const writeText = async (text: string) => {
      window.copied = text
    }
    Object.defineProperty(navigator, 'clipboard', { value: { writeText } })
  })
  await page.click('text="16:9"')
  await drags(page)
  await followsPanel(page)
}

async function copySettings(page: Page): Promise<Record<string, unknown>> {
  const [dialog] = await Promise.all([
    page.waitForEvent('dialog'),
    page.evaluate(() => {
      const buttons = [...document.querySelectorAll<HTMLElement>('.lil-gui button')]
      setTimeout(() => buttons.find(({ textContent }) => textContent === 'Copy Settings')?.click())
    }),
  ])
  assert.equal(dialog.message(), 'Settings copied to clipboard!')
  await dialog.accept()
  return JSON.parse((await page.evaluate(() => window.copied)) ?? '')
}

/** Drags the flying bird, or what stands in front of it: only the X and Y of this one thing change. */
async function drags(page: Page): Promise<void> {
  const preview = page.locator('.preview')
  const box = await preview.boundingBox()
  assert.ok(box)
  const [x, y] = [box.x + 0.45 * box.width, box.y + 0.35 * box.height]
  for (let cursor = ''; cursor !== 'grab'; cursor = await preview.evaluate(({ style }) => style.cursor)) {
    await page.mouse.move(x, y + 1)
    await page.mouse.move(x, y)
  }
  const before = await copySettings(page)
  await page.mouse.down()
  await page.mouse.move(x + 30, y - 20)
  await page.mouse.up()
  const after = await copySettings(page)
  const changed = Object.keys(after).filter((name) => after[name] !== before[name])
  assert.match(changed.join(), /^(\w+)X,\1Y$/)
  const shown = await page.evaluate(() => [...document.querySelectorAll('input')].map(({ value }) => Number(value)))
  for (const name of changed) assert.ok(shown.includes(after[name] as number), `the panel shows another ${name}`)
}

/** A value for both signs is copied to each of them when its input is finished. */
async function followsPanel(page: Page): Promise<void> {
  const folder = page.locator('.lil-gui', { has: page.locator(':scope > .lil-title', { hasText: 'Sign Appearance' }) })
  const size = folder.last().locator('.lil-controller', { hasText: 'Font Size' }).locator('input')
  await size.fill('240')
  const during = await copySettings(page)
  assert.notEqual(during.sign1FontSize, 240)
  await size.press('Enter')
  const { fontSize, sign1FontSize, sign2FontSize } = await copySettings(page)
  assert.deepEqual([fontSize, sign1FontSize, sign2FontSize], [240, 240, 240])
}
