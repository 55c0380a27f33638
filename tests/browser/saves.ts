/*
 * Opens the game's page in several tabs of one browser context, calls the game's store in them
 * through `window.store`, and checks what a freshly loaded page finds in the storage. The tabs
 * share that storage, so the steps build on each other and their order counts: the first saves
 * Paris with a score of 1, and the next two rely on this score as the older save that has to
 * outlive a failed or interrupted write. The last step looks at completed cities instead, written
 * by two tabs that are open together.
 */
import assert from 'node:assert/strict'
import type { Browser, BrowserContext, Page } from 'playwright-core'
import type { GameStore } from '@/state/store'

declare global {
  interface Window {
    store: GameStore
  }
}

/** Settings and saved games in the browser survive a reload, a full disk, a closed tab and a second tab. */
export default async function (browser: Browser, address: string): Promise<void> {
  const context = await browser.newContext({ viewport: { width: 320, height: 180 } })
  const page = await openStore(context, address)
  const id = await outlastsReload(page, address)
  await outlastsFullDisk(page, address, id)
  await outlastsClosing(context, address)
  await outlastsSecondTab(context, address)
}

async function openStore(context: BrowserContext, address: string): Promise<Page> {
  const page = await context.newPage()
  page.on('pageerror', (error) => console.error(error))
  await load(page, address)
  return page
}

/** Loads the game's page, and offers its store as `window.store`. */
async function load(page: Page, address: string): Promise<void> {
  await page.goto(address)
  const content = "import { useGameStore } from '/src/state/store.ts'; window.store = useGameStore()"
  await page.addScriptTag({ type: 'module', content })
  // A module script may run only after its tag has been added, so the store is awaited before its
  // first use.
  await page.waitForFunction(() => window.store)
  await page.evaluate(() => {
    window.store.loadControlSettings()
    // Returning the promise makes `evaluate` wait until the store is initialised.
    return window.store.initializeStore()
  })
}

const autosavedScore = (page: Page) =>
  page.evaluate(async () => (await window.store.getAutosave('paris'))?.payload.currentScore)

async function outlastsReload(page: Page, address: string): Promise<string> {
  const id = await page.evaluate(async () => {
    await window.store.switchCity('paris')
    window.store.setCurrentScore(1)
    window.store.setCameraDistance(150)
    return (await window.store.saveGame({ elapsedTime: 60 })).id
  })
  // Loading again discards the store in memory, so what is found below comes from the browser's
  // storage.
  await load(page, address)
  const found = await page.evaluate(async (id) => {
    const { store } = window
    await store.loadGame(id)
    const { cameraDistance, currentCity, currentScore, totalPlayTime } = store
    return { cameraDistance, currentCity, currentScore, totalPlayTime, autosave: store.hasAutosaveForCity('paris') }
  }, id)
  const saved = { cameraDistance: 150, currentCity: 'paris', currentScore: 1, totalPlayTime: 60, autosave: true }
  assert.deepEqual(found, saved)
  return id
}

/** On a full disk the browser accepts a write, and its transaction fails later. The older save stays. */
async function outlastsFullDisk(page: Page, address: string, id: string): Promise<void> {
  const answers = await page.evaluate(async () => {
    IDBTransaction.prototype.commit = () => {} // a committed transaction can't be made to fail
    const { put } = IDBObjectStore.prototype
    // The request succeeds first, and the abort in its success event then undoes the whole
    // transaction. The transaction can't complete before this event has been dispatched, so the
    // abort is never too late.
    IDBObjectStore.prototype.put = function (...entry) {
      const request = put.apply(this, entry)
      request.addEventListener('success', () => this.transaction.abort())
      return request
    }
    window.store.setCurrentScore(2)
    const manual = await window.store.saveGame().catch(() => 'failed')
    return [manual, await window.store.saveAutosave()]
  })
  // A manual save rejects, which `catch` turns into 'failed', while an autosave resolves with
  // null.
  assert.deepEqual(answers, ['failed', null])
  // A new load also brings back the original `commit` and `put`.
  await load(page, address)
  const ids = await page.evaluate(async () => (await window.store.getSavedGames()).map((save) => save.id))
  assert.deepEqual([ids, await autosavedScore(page)], [[id], 1])
}

async function outlastsClosing(context: BrowserContext, address: string): Promise<void> {
  const closing = await openStore(context, address)
  await closing.evaluate(async () => {
    await window.store.switchCity('paris')
    // Starts twenty autosaves, with the scores 100 to 119, and awaits none, so the tab can close
    // in the middle of a write.
    for (window.store.setCurrentScore(100); window.store.currentScore < 120; window.store.currentScore++) {
      void window.store.saveAutosave()
    }
  })
  await closing.close()
  const score = await autosavedScore(await openStore(context, address))
  // A score of 1 means that no autosave from the closed tab was kept, and 100 to 119 that one was.
  // A missing autosave fails.
  assert.ok(score === 1 || (score && score >= 100 && score < 120), `a whole game, not ${score}`)
}

async function outlastsSecondTab(context: BrowserContext, address: string): Promise<void> {
  // Both stores are initialised before either tab completes a city. The second tab thus writes
  // Tokyo without having loaded London, and must not overwrite it.
  const tabs = [await openStore(context, address), await openStore(context, address)]
  for (const [i, cityKey] of (['london', 'tokyo'] as const).entries()) {
    await tabs[i].evaluate((cityKey) => {
      window.store.setCityCompleted({ cityKey, playTime: 300, noClues: false, halfClues: false })
      return window.store.getLastPlayedCity() // is stored beside the completions, and so read after they are written
    }, cityKey)
  }
  await load(tabs[0], address)
  const completed = await tabs[0].evaluate(() => Object.keys(window.store.completedCities).sort())
  assert.deepEqual(completed, ['london', 'tokyo'])
}
