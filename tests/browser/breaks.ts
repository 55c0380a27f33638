import type { Browser, Page } from 'playwright-core'
import type { readAutosave } from '@/state/saves/SaveDatabase'
import { CITY, flyUnseen, leave, paintMenu } from '../tools'

declare global {
  interface Window {
    readAutosave?: typeof readAutosave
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
  const reader = await context.newPage()
  await paintMenu(reader)
  await reader.goto(address)
  await reader.addScriptTag({
    type: 'module',
    content: "import * as saves from '/src/state/saves/SaveDatabase.ts'; Object.assign(window, saves)",
  })
  const isSaved = (score: number) =>
    reader.waitForFunction(
      (score) => window.readAutosave?.('procedural').then((game) => game?.payload.currentScore === score),
      score,
    )

  const closed = await play(50)
  await closed.close({ runBeforeUnload: true })
  await isSaved(50)

  const old = await play(60)
  await old.evaluate(() => window.game?.pause.pause())
  await isSaved(60)
  const newer = await play(70)
  await newer.evaluate(() => window.game?.pause.pause())
  await isSaved(70)
  await leave(old)
  await newer.waitForTimeout(1000)
  await isSaved(70)
}
