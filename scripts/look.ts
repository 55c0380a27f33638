import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { Page } from 'playwright-core'
import { openBrowser } from './browser'
import { serveSource } from './site'

const help = `Opens the game and takes pictures. Words are steps, done in order:
  "/?seed=7"            open this address of the page
  out.png               take a picture
  --size 1280x720       window size (before the address)
  --phone               a touch screen (before the address)
  --wait 5              seconds, or a CSS selector that must appear
  --until "js"          wait until an expression holds
  --key Space           press a key             --hold KeyW 2   hold it for 2 seconds
  --click "text=Start"  click a selector, or a point "640,360"
  --run "js"            run an expression in the page and print what it gives
Example: npm run look -- "/?seed=7" --wait 5 --hold KeyA 1 turn.png`

/**
 * Console messages of the page that are not printed: failed requests are printed with their status instead, and the
 * warnings of the graphics driver are only about drawing without a graphics card.
 */
const ignoredMessages = /Failed to load resource|GL Driver Message/

export default async function look(words: string[]): Promise<number> {
  if (!words.length || words[0] === '--help') {
    console.log(help)
    return words.length ? 0 : 2
  }
  const [site, browser] = await Promise.all([serveSource(), openBrowser()])
  let viewport = { width: 1280, height: 720 }
  let hasTouch = false
  let page: Page | undefined
  const next = () => words.shift() ?? ''
  const open = async () => {
    page = await browser.newPage({ viewport, hasTouch, isMobile: hasTouch })
    page.on('console', (message) => {
      if (!['error', 'warning'].includes(message.type()) || ignoredMessages.test(message.text())) return
      console.log(`[${message.type()}] ${message.text()}`)
    })
    page.on('response', (response) => {
      if (response.status() >= 400) console.log(`[${response.status()}] ${response.url()}`)
    })
    page.on('pageerror', (error) => console.log(`[page] ${error.stack}`))
    return page
  }
  try {
    for (let word = next(); word; word = next()) {
      if (word === '--size') {
        const [width, height] = next().split('x').map(Number)
        viewport = { width, height }
        await page?.setViewportSize(viewport)
      } else if (word === '--phone') hasTouch = true
      else if (word.startsWith('/') && !word.endsWith('.png')) await (page ?? (await open())).goto(site.address + word)
      else {
        if (!page) await (await open()).goto(site.address)
        if (page) await step(page, word, next)
      }
    }
  } finally {
    await Promise.all([browser.close(), site.close()])
  }
  return 0
}

async function step(page: Page, word: string, next: () => string): Promise<void> {
  if (word === '--wait') {
    const what = next()
    await (Number(what) ? page.waitForTimeout(Number(what) * 1000) : page.waitForSelector(what, { timeout: 60_000 }))
  } else if (word === '--until') await page.waitForFunction(next(), undefined, { timeout: 120_000, polling: 200 })
  else if (word === '--key') await page.keyboard.press(next())
  else if (word === '--hold') {
    const key = next()
    await page.keyboard.down(key)
    await page.waitForTimeout(Number(next()) * 1000)
    await page.keyboard.up(key)
  } else if (word === '--click') {
    const target = next()
    const point = /^(\d+),(\d+)$/.exec(target)
    await (point ? page.mouse.click(Number(point[1]), Number(point[2])) : page.click(target))
  } else if (word === '--run') console.log(await page.evaluate(next()))
  else if (word.endsWith('.png')) {
    await mkdir(dirname(word), { recursive: true })
    await page.screenshot({ path: word, timeout: 120_000 })
    console.log(`saved ${word}`)
  } else throw new Error(`look: what is "${word}"?\n${help}`)
}
