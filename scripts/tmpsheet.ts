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
    await page.goto(`${site.address}/?seed=7${phone ? '&mobile=1' : ''}`)
    await page.waitForFunction(() => (window as any).game?.view.gameplayActive)
    await page.waitForTimeout(3000)
    await page.evaluate(() => (window as any).game.pause.toggle())
    await page.waitForTimeout(500)
    for (const l of langs) {
      await setLang(page, l)
      await page.waitForTimeout(250)
      await shoot(page, 'pause')
    }
    await save('pause')
    await page.evaluate(() => (window as any).game.pause.toggle())
    await page.evaluate(() => {
      const { store, world } = (window as any).game
      const { gridSectionManager: sections, pigeonManager } = world
      const home = { x: sections.currentPigeonGridX, z: sections.currentPigeonGridZ }
      store.setSoulmateGridSection(home)
      sections.spawnSoulmateIfLoaded(home.x, home.z)
      const soulmate = sections.chosenPigeon
      pigeonManager.handlePigeonHit(soulmate, soulmate.userData.gridKey)
    })
    await page.locator('.polaroid img').waitFor()
    await page.waitForTimeout(4000)
    for (const l of langs) {
      await setLang(page, l)
      await page.waitForTimeout(400)
      await shoot(page, 'ending')
    }
    await save('ending')
  } finally {
    await browser.close()
    await site.close()
  }
  return 0
}
