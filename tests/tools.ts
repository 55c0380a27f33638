import type { Browser, Page } from 'playwright-core'
import type App from '@/App.vue'
import type { GameContext } from '@/game/context'

declare global {
  interface Window {
    app: InstanceType<typeof App>
    game: GameContext | null
  }
}

/** Address on the development page that starts a game over a generated city. */
export const CITY = '/?seed=7'

/** Opens `url` in a new page. `prepare` can set up routes and scripts before anything is loaded. */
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

/** Opens an empty page that runs only one module of `pages/`, as `window[name]`. */
export async function openModule(browser: Browser, address: string, name: 'studio' | 'signs'): Promise<Page> {
  const page = await open(browser, 'about:blank')
  await page.route(`${address}/empty`, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
  await page.goto(`${address}/empty`)
  const content = `window.${name} = await import('/tests/browser/pages/${name}.ts')`
  await page.addScriptTag({ type: 'module', content })
  await page.waitForFunction((name) => window[name], name)
  return page
}

/** Clicks the splash screen away, and waits until it is gone. On a busy machine it may have closed by itself before. */
export async function skipSplash(page: Page): Promise<void> {
  await page.click('.splash-screen', { timeout: 10_000 }).catch(() => {})
  await page.waitForSelector('.splash-screen', { state: 'detached' })
}

/** Resolves when an element appears, even one that is removed again at once. Call it before the element can appear. */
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

/**
 * Makes the browser report eight cores and 8 GB: with four cores the game takes the machine for a weak phone and shows
 * less.
 */
export const pretendStrongPhone = (page: Page) =>
  page.addInitScript(() => {
    for (const name of ['hardwareConcurrency', 'deviceMemory']) Object.defineProperty(navigator, name, { value: 8 })
  })

/** Blocks the title scene, which costs more than most tests: the start menu shows its painting instead. */
export const paintMenu = (page: Page) => page.route('**/14_4825_6157.glb', (route) => route.abort())

/** Resolves when a game has started and the bird flies. */
export const play = (page: Page) => page.waitForFunction(() => window.game?.view.gameplayActive)

/** Switches the drawing of the city on or off. Without it the game goes on, and faster. */
export const drawCity = (page: Page, isDrawn: boolean) =>
  page.evaluate((isDrawn) => {
    if (window.game) window.game.loop.contextLost = !isDrawn
  }, isDrawn)

/** Resolves when a game has started and the bird flies. The city is not drawn. */
export async function flyUnseen(page: Page): Promise<void> {
  await page.waitForFunction(() => window.game?.world)
  await drawCity(page, false)
  await play(page)
}

/** Leaves the game for the start menu. */
export async function leave(page: Page): Promise<void> {
  await page.evaluate(() => window.game?.options.goToMainMenu())
  await page.waitForFunction(() => window.game === null)
}

/** Puts the soulmate where the bird is, and lets the bird find it. */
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

/** Counts event listeners and DOM nodes of the page, and its heap in MB, after a garbage collection. */
export async function countLeftovers(page: Page) {
  const inspector = await page.context().newCDPSession(page)
  await inspector.send('HeapProfiler.collectGarbage')
  await inspector.send('Performance.enable')
  const { metrics } = await inspector.send('Performance.getMetrics')
  await inspector.detach()
  const metric = (wanted: string) => metrics.find(({ name }) => name === wanted)?.value ?? 0
  return { listeners: metric('JSEventListeners'), nodes: metric('Nodes'), heap: metric('JSHeapUsedSize') / 2 ** 20 }
}
