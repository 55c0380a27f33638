import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { flyUnseen, leave, open, paintMenu } from '../tools'

/**
 * A city can have several saved games. Playing one keeps the others, and the player can delete one, with the keyboard
 * alone. A damaged one leads back to the briefing.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address, {}, paintMenu)
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }

  await openBriefing(page)
  await press('ArrowLeft')
  await page.waitForSelector('h1:text-is("?")')
  for (const score of [1, 2]) {
    await press('Enter') // a new game each time
    await flyUnseen(page)
    await leaveWith(page, score)
    await openBriefing(page)
  }
  await page.waitForSelector('text=Continue')

  assert.deepEqual(await openList(page), ['2', '1'])
  await press('ArrowDown', 'Enter')
  await flyUnseen(page)
  assert.equal(await page.evaluate(() => window.game?.store.currentScore), 1)
  await leaveWith(page, 3)

  await openBriefing(page)
  assert.deepEqual(await openList(page), ['3', '2', '1'])
  await press('ArrowRight') // the autosave cannot be deleted
  await press('ArrowDown', 'ArrowRight', 'Enter')
  await page.waitForSelector('.armed')
  await press('ArrowLeft')
  assert.equal(await page.locator('.armed').count(), 0, 'the deletion can be cancelled')
  await press('ArrowRight', 'Enter', 'Enter')
  await page.waitForFunction(() => document.querySelectorAll('.save').length === 2)
  assert.deepEqual(await listedScores(page), ['3', '1'])
  await press('Escape')
  await page.waitForSelector('.load-game', { state: 'detached' })
  assert.equal(await page.locator(':focus').innerText(), 'Load Session')

  await page.evaluate(damageAutosave)
  await page.getByRole('button', { name: 'Continue' }).press('Enter')
  await page.waitForSelector('.briefing .shown', { state: 'detached' })
  await page.waitForSelector('.briefing .shown')
}

const damageAutosave = () =>
  new Promise<void>((resolve) => {
    indexedDB.open('dunmerrow_game_db').onsuccess = ({ target }) => {
      const transaction = (target as IDBOpenDBRequest).result.transaction('autosave', 'readwrite')
      transaction.objectStore('autosave').put({ timestamp: 1, payload: { exploredTiles: 5 } }, 'procedural')
      transaction.oncomplete = () => resolve()
    }
  })

async function openBriefing(page: Page) {
  await page.waitForSelector('.start-menu.revealed')
  await page.waitForTimeout(400)
  await page.keyboard.press('Enter')
  await page.waitForSelector('.briefing .shown')
  await page.waitForTimeout(400)
}

/** Leaves the game with this score, by which the saved game can be recognised. */
async function leaveWith(page: Page, score: number) {
  await page.evaluate((score) => window.game?.store.setCurrentScore(score), score)
  await leave(page)
}

async function openList(page: Page): Promise<string[]> {
  await page.getByRole('button', { name: 'Load Session' }).press('Enter')
  await page.waitForSelector('.save')
  await page.waitForTimeout(400)
  return listedScores(page)
}

/** Scores of the listed games, from top to bottom. */
const listedScores = async (page: Page) =>
  (await page.locator('.save').allInnerTexts()).map((text) => text.match(/Score: (\d+)/)?.[1] ?? text)
