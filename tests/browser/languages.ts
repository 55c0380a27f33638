import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'

declare global {
  interface Window {
    words: typeof import('@/i18n/i18n')
  }
}

/** The language changes while the page is open, and only the Asian characters of that language are loaded. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  const fonts = new Set<string>()
  await page.route('**/fonts/*cjk*', (route) => {
    fonts.add(new URL(route.request().url()).pathname)
    return route.fulfill({ status: 404 })
  })
  await page.goto(address)
  await page.addScriptTag({ type: 'module', content: `window.words = await import('/src/i18n/i18n.ts')` })
  await page.waitForFunction(() => window.words)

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
    for (let wait = 0; wait < 100 && !fonts.has(file); wait++) await page.waitForTimeout(100)
    assert.ok(fonts.has(file), file)
  }
  assert.deepEqual(await pick('ja'), ['また飛ぶ', 'ja', 'cjk-font-ja 14'])
  await isAskedFor('JP')
  assert.deepEqual(await pick('ko'), ['계속 날기', 'ko', 'cjk-font-ko 14'])
  assert.deepEqual(await pick('ko'), ['계속 날기', 'ko', 'cjk-font-ko 14'])
  await isAskedFor('KR')
  assert.deepEqual(await pick('de'), ['Weiterfliegen', 'de'])

  await page.reload()
  await page.waitForFunction(() => document.documentElement.lang === 'de')
}
