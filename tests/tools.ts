import type { Browser, Page } from 'playwright-core'
import type App from '@/App.vue'
import type { GameContext } from '@/game/context'

declare global {
  interface Window {
    app: InstanceType<typeof App>
    game: GameContext | null
  }
}

export const CITY = '/?seed=7'

/** `prepare` gets the page while it is still empty. */
export async function open(
  browser: Browser,
  url: string,
  options = {},
  prepare?: (page: Page) => Promise<unknown>,
): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 }, ...options })
  await prepare?.(page)
  page.on('pageerror', (error) => console.error(error))
  await page.goto(url)
  return page
}

/** A page with nothing but one module of `pages/`, as `window[name]`. */
export async function openModule(browser: Browser, address: string, name: 'studio' | 'signs'): Promise<Page> {
  const page = await open(browser, 'about:blank')
  await page.route(`${address}/empty`, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
  await page.goto(`${address}/empty`)
  const content = `window.${name} = await import('/tests/browser/pages/${name}.ts')`
  await page.addScriptTag({ type: 'module', content })
  await page.waitForFunction((name) => window[name], name)
  return page
}

/** It goes by itself too, on a busy machine before anybody sees it. */
export async function skipSplash(page: Page): Promise<void> {
  await page.click('.splash-screen', { timeout: 10_000 }).catch(() => {})
  await page.waitForSelector('.splash-screen', { state: 'detached' })
}

/** Also notices what goes again before a busy machine looks for it. */
export const appears = (page: Page, selector: string) =>
  page.evaluate(
    (selector) =>
      new Promise<void>((resolve) => {
        const observer = new MutationObserver(() => {
          if (!document.querySelector(selector)) return
          observer.disconnect()
          resolve()
        })
        observer.observe(document.body, { childList: true, subtree: true })
      }),
    selector,
  )

/** Whatever the machine has: the game takes four cores for a weak phone and shows less on it. */
export const pretendStrongPhone = (page: Page) =>
  page.addInitScript(() => {
    for (const name of ['hardwareConcurrency', 'deviceMemory']) Object.defineProperty(navigator, name, { value: 8 })
  })

/** The start menu stands before a painting: the title scene, which costs more than most tests, is not built. */
export const paintMenu = (page: Page) => page.route('**/14_4825_6157.glb', (route) => route.abort())

/** Resolves when the bird flies. */
export const play = (page: Page) => page.waitForFunction(() => window.game?.view.gameplayActive)

/** Where nobody looks at the city, it need not be drawn: everything else goes on, and sooner. */
export const drawCity = (page: Page, isDrawn: boolean) =>
  page.evaluate((isDrawn) => {
    if (window.game) window.game.loop.contextLost = !isDrawn
  }, isDrawn)

/** Resolves when the bird flies, over a city that is not drawn. */
export async function flyUnseen(page: Page): Promise<void> {
  await page.waitForFunction(() => window.game?.world)
  await drawCity(page, false)
  await play(page)
}

export async function leave(page: Page): Promise<void> {
  await page.evaluate(() => window.game?.options.goToMainMenu())
  await page.waitForFunction(() => window.game === null)
}

/** It happens to live where the bird is. */
export const meetSoulmate = (page: Page) =>
  page.evaluate(() => {
    const { store, world } = window.game ?? {}
    const { gridSectionManager: sections, pigeonManager } = world ?? {}
    if (!store || !sections || !pigeonManager) return
    const home = { x: sections.currentPigeonGridX, z: sections.currentPigeonGridZ }
    store.setSoulmateGridSection(home)
    sections.spawnSoulmateIfLoaded(home.x, home.z)
    const soulmate = sections.chosenPigeon
    if (soulmate) pigeonManager.handlePigeonHit(soulmate, soulmate.userData.gridKey)
  })

/** What the page holds between two games, after the garbage is gone. */
export async function countLeftovers(page: Page) {
  const inspector = await page.context().newCDPSession(page)
  await inspector.send('HeapProfiler.collectGarbage')
  await inspector.send('Performance.enable')
  const { metrics } = await inspector.send('Performance.getMetrics')
  await inspector.detach()
  const metric = (wanted: string) => metrics.find(({ name }) => name === wanted)?.value ?? 0
  return { listeners: metric('JSEventListeners'), nodes: metric('Nodes'), heap: metric('JSHeapUsedSize') / 2 ** 20 }
}
