import { writeFile } from 'node:fs/promises'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import type { Page } from 'playwright-core'
import { openBrowser } from './browser'
import { serveSource } from './site'

const langs = ['en', 'de', 'fr', 'es', 'pt-BR', 'ru', 'ja', 'ko', 'zh-CN', 'zh-TW']
export default async function main(words: string[]) {
  const phone = words.includes('phone')
  const size = phone ? { width: 390, height: 780 } : { width: 1024, height: 576 }
  const [site, browser] = await Promise.all([serveSource(), openBrowser()])
  const shots: Record<string, Buffer[]> = {}
  const save = async (name: string) => {
    const list = shots[name]
    const cols = phone ? 10 : 3
    const s = phone ? 0.5 : 0.62
    const w = size.width * s
    const h = size.height * s
    const canvas = createCanvas(cols * w, Math.ceil(list.length / cols) * h)
    const ctx = canvas.getContext('2d')
    for (const [i, b] of list.entries()) ctx.drawImage(await loadImage(b), (i % cols) * w, Math.floor(i / cols) * h, w, h)
    await writeFile(`/tmp/words/show/${name}${phone ? '-phone' : ''}.png`, await canvas.encode('png'))
    console.log(name, list.length)
  }
  const shoot = async (page: Page, name: string) => {
    ;(shots[name] ??= []).push(await page.screenshot())
  }
  const setLang = (page: Page, code: string) =>
    page.evaluate(`(async () => { const { setLocale } = await import('/src/i18n/i18n.ts'); await setLocale('${code}'); await document.fonts.ready })()`)
  try {
    const page = await browser.newPage({ viewport: size, hasTouch: phone, isMobile: phone })
    page.setDefaultTimeout(120000)
if (!words.includes('game')) {
    await page.goto(`${site.address}/${phone ? '?mobile=1' : ''}`)
    await page.waitForSelector('.splash-screen')
    await page.click('.splash-screen')
    await page.waitForSelector('.splash-screen', { state: 'detached' })
    for (const l of langs) {
      await setLang(page, l)
      await page.waitForTimeout(250)
      await shoot(page, 'menu')
    }
    await save('menu')
    await setLang(page, 'en')
    await page.getByRole('button', { name: 'Single Player' }).click()
    await page.waitForSelector('.briefing .shown')
    await page.waitForTimeout(1500)
    for (const l of langs) {
      await setLang(page, l)
      await page.waitForTimeout(400)
      await shoot(page, 'briefing')
    }
    await save('briefing')
    }
    if (words.includes('settings')) {
    await page.goto(`${site.address}/${phone ? '?mobile=1' : ''}`)
    await page.waitForSelector('.splash-screen')
    await page.click('.splash-screen')
    await page.waitForSelector('.splash-screen', { state: 'detached' })
    await page.getByRole('button', { name: 'Settings' }).click()
    await page.waitForSelector('.settings-content')
    for (const [i, name] of ['graphics', 'interface', 'controls'].entries()) {
      await page.locator('.header').nth(i).click()
      await page.waitForTimeout(300)
      for (const l of langs) {
        await setLang(page, l)
        await page.waitForTimeout(150)
        await shoot(page, name)
      }
      await save(name)
    }
    }
  } finally {
    await browser.close()
    await site.close()
  }
  return 0
}
