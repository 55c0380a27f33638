/*
 * Switches the language of an open page through its own i18n module, then reads back a translated
 * phrase, the `lang` of the document and the font styles in it. Font requests are recorded and
 * answered with 404, since it matters which fonts are asked for, not how they look. The second
 * half opens the mobile page at two phone sizes and looks for parts of the briefing that reach
 * past the sides of the window.
 */
import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { skipSplash } from '../tools'

declare global {
  interface Window {
    words: typeof import('@/i18n/i18n')
  }
}

/**
 * The language changes while the page is open, and only the Asian characters of that language are loaded. Long words
 * have room on the smallest phones.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  const fonts = new Set<string>()
  await page.route('**/fonts/*cjk*', (route) => {
    fonts.add(new URL(route.request().url()).pathname)
    return route.fulfill({ status: 404 })
  })
  await page.goto(address)
  await loadWords(page)

  const pick = (code: string) =>
    page.evaluate(async (code) => {
      const { i18n, setLocale } = window.words
      await setLocale(code)
      const faces = [...document.querySelectorAll('style[id^=cjk]')]
      const rules = faces.map((style) => `${style.id} ${(style as HTMLStyleElement).sheet?.cssRules.length}`)
      return [i18n.global.t('pauseMenu.resume'), document.documentElement.lang, ...rules]
    }, code)
  /** Waits until the font of this script is requested, a moment after the language has changed. */
  const isAskedFor = async (script: string) => {
    const file = `/fonts/NotoSans${script}-cjk-subset.woff2`
    // `fonts` is filled in the test, not in the page, so it is polled here: up to 100 waits of 100
    // ms, about 10 s.
    for (let wait = 0; wait < 100 && !fonts.has(file); wait++) await page.waitForTimeout(100)
    assert.ok(fonts.has(file), file)
  }
  assert.deepEqual(await pick('ja'), ['また飛ぶ', 'ja', 'cjk-font-ja 14'])
  await isAskedFor('JP')
  assert.deepEqual(await pick('ko'), ['계속 날기', 'ko', 'cjk-font-ko 14'])
  // Picking the same language again must neither add a second style element nor more rules.
  assert.deepEqual(await pick('ko'), ['계속 날기', 'ko', 'cjk-font-ko 14'])
  await isAskedFor('KR')
  // Nothing follows `de` in the list, so the style of the Korean font has to be gone.
  assert.deepEqual(await pick('de'), ['Weiterfliegen', 'de'])

  // After a reload the page must come up in German without being told.
  await page.reload()
  await page.waitForFunction(() => document.documentElement.lang === 'de')

  await page.goto(`${address}/?mobile=1`)
  await skipSplash(page)
  await page.click('.start-menu.revealed .primary')
  await page.waitForSelector('.briefing .shown')
  // The navigation has dropped `window.words`, which `pick` needs.
  await loadWords(page)
  for (const [width, height] of [
    [320, 480],
    [480, 320],
  ]) {
    await page.setViewportSize({ width, height })
    for (const code of ['de', 'ja', 'ru']) {
      await pick(code)
      assert.deepEqual(await findCutOff(page), [], `${code}, ${width} × ${height}`)
    }
  }
}

async function loadWords(page: Page): Promise<void> {
  await page.addScriptTag({ type: 'module', content: `window.words = await import('/src/i18n/i18n.ts')` })
  await page.waitForFunction(() => window.words)
}

/** Turns to each city of the briefing, and lists its buttons and figures that reach out of the window. */
const findCutOff = (page: Page) =>
  page.evaluate(async () => {
    const found: string[] = []
    const cities = new Set<string>()
    for (;;) {
      const city = document.querySelector('.briefing h1')?.textContent ?? ''
      // The button leads round in a circle, so a heading that was seen before ends the loop.
      if (cities.has(city)) return found
      cities.add(city)
      for (const part of document.querySelectorAll('.briefing :is(button, dt, dd)')) {
        const { left, right } = part.getBoundingClientRect()
        if (left < 0 || right > innerWidth) found.push(`${city}: ${part.textContent}`)
      }
      document.querySelector<HTMLElement>('[aria-label="Next"]')?.click()
      // Gives the page a turn to show the next city before its heading is read.
      await new Promise((resolve) => setTimeout(resolve))
    }
  })
