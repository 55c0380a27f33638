import assert from 'node:assert/strict'
import { isDeepStrictEqual } from 'node:util'
import type { Browser, Page } from 'playwright-core'
import { CITY, flyUnseen, leave, paintMenu } from '../tools'

declare global {
  interface Window {
    saves: typeof import('@/state/saves/SaveDatabase')
  }
}

/** A closed page loses nothing that was played, and a page that was left open doesn't replace a newer game. */
export default async function (browser: Browser, address: string): Promise<void> {
  const context = await browser.newContext({ viewport: { width: 320, height: 180 } })

  /** Starts a new game with this score, by which its save can be recognised. */
  async function play(score: number): Promise<Page> {
    const page = await context.newPage()
    await paintMenu(page)
    await page.goto(address + CITY)
    await flyUnseen(page)
    await page.waitForTimeout(1500) // the first save is over
    await page.evaluate((score) => window.game?.store.setCurrentScore(score), score)
    return page
  }
  const pause = (page: Page) => page.evaluate(() => window.game?.pause.pause())

  const reader = await context.newPage()
  await paintMenu(reader)
  await reader.goto(address)
  const content = "window.saves = await import('/src/state/saves/SaveDatabase.ts')"
  await reader.addScriptTag({ type: 'module', content })
  await reader.waitForFunction(() => window.saves)
  /** Scores of the autosave and of the manual saves, and the pin on the map of the autosave. */
  const read = () =>
    reader.evaluate(async () => {
      const { currentScore: score, mapPin: pin = null } = (await window.saves.readAutosave('procedural'))?.payload ?? {}
      return { score, pin, kept: (await window.saves.readAllSaves()).map(({ payload }) => payload.currentScore) }
    })
  async function isSaved(score: number, pin: { worldX: number; worldZ: number } | null = null, kept: number[] = []) {
    const wanted = { score, pin, kept }
    for (let wait = 0; wait < 100 && !isDeepStrictEqual(await read(), wanted); wait++) await reader.waitForTimeout(100)
    assert.deepEqual(await read(), wanted)
  }

  const closed = await play(50)
  await closed.close({ runBeforeUnload: true })
  await isSaved(50)

  const old = await play(60)
  await pause(old)
  await isSaved(60)
  const newer = await play(70)
  await setClock(newer, 3600)
  await pause(newer)
  await isSaved(70)

  for (const event of ['blur', 'focus', 'blur', 'focus']) {
    await old.evaluate((event) => window.dispatchEvent(new Event(event)), event)
  }
  await old.waitForTimeout(1000)
  await isSaved(70) // a look at a paused game saves nothing

  const pin = { worldX: 1, worldZ: 2 }
  await old.evaluate((pin) => window.game?.store.setMapPin(pin), pin)
  await isSaved(60, pin, [70])
  await leave(newer)
  await old.waitForTimeout(1000)
  await isSaved(60, pin, [70])

  const flyingOn = await play(80)
  await flyingOn.evaluate(() => {
    if (window.game) window.game.view.isAutoplayEnabled = true // goes on without the focus
    window.dispatchEvent(new Event('blur'))
  })
  await isSaved(80, null, [70])
  const played = await play(90)
  await setClock(played, 90)
  await pause(played)
  await isSaved(90, null, [70])
  /** Lets the first bird enter another section, with which its page saves. */
  const changeSection = async () => {
    await flyingOn.evaluate(
      "import('/src/core/EventBus.ts').then((bus) => bus.gameEvents.emit('gridSectionChanged', {}))",
    )
    await flyingOn.waitForTimeout(2000)
  }
  await setClock(flyingOn, 120)
  await changeSection()
  await isSaved(90, null, [70]) // was played half a minute ago
  await setClock(flyingOn, 180)
  await changeSection()
  await isSaved(80, null, [70, 90])
}

/** Sets the clock of a page some seconds ahead. */
const setClock = (page: Page, seconds: number) =>
  page.evaluate((seconds) => {
    const time = Date.now() + 1000 * seconds
    Date.now = () => time
  }, seconds)
