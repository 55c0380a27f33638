import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { serve } from '../../server/serve'
import { flyUnseen, open, paintMenu, skipSplash } from '../tools'
import { passLandmark } from './discoveries'

/** Three players meet by a room code, share what one of them finds, and fly on when the host closes the window. */
export default async function (browser: Browser, address: string): Promise<void> {
  const server = await serve({ port: 0 })
  try {
    const url = `${address}/?server=ws://localhost:${server.port}/game` // with a path, as behind a proxy
    const host = await openLobby(browser, url)
    const [socket, code] = await Promise.all([host.waitForEvent('websocket'), createRoom(host)])
    assert.match(socket.url(), /\/game\/peer\//)
    const wrong = await openLobby(browser, url)
    await join(wrong, 'NOPE22')
    assert.equal(await wrong.innerText('.error'), 'Room not found. Check the code and try again.')
    await join(wrong, 'ABCDE')
    await wrong.waitForSelector('text=Only phones can join it.')
    await join(wrong, code.toLowerCase())
    const guests = [wrong, await openLobby(browser, url)]
    await join(guests[1], code)
    await host.waitForSelector('text=3 player')
    await host.keyboard.press('Enter') // the main button is "Start Game"
    for (const page of [host, ...guests]) await flyUnseen(page)

    await seesOthers(guests[0], 2)
    await hit(guests[0], 'a:1', 1)
    await hit(guests[1], 'b:1', 2)
    for (const page of [host, ...guests]) await page.waitForFunction(hasHits, 2)

    const landmark = await passLandmark(guests[0])
    for (const page of [host, ...guests]) await page.waitForFunction(hasDiscovered, landmark)

    await guests[0].evaluate(() => window.game?.pause.pause())
    await host.close({ runBeforeUnload: true })
    for (const page of guests) await page.waitForFunction(isConnectedTo, `${code}-M1`)
    await guests[0].waitForSelector(`.players >> text=${code}-M1`) // the map was open all the time
    await guests[0].evaluate(() => window.game?.pause.resume())
    await hit(guests[0], 'a:1', 2) // the first host has counted this one already
    await hit(guests[0], 'a:2', 3)
    for (const page of guests) {
      await page.waitForFunction(hasHits, 3)
      await seesOthers(page, 1)
    }
    assert.deepEqual(await Promise.all(guests.map(scoreOf)), [2, 1])
  } finally {
    await server.close()
  }
}

/** Lets two pages of the same machine connect: otherwise Chromium hides local addresses from them. */
export const flags = [
  '--allow-loopback-in-peer-connection',
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
]

export async function openLobby(browser: Browser, url: string): Promise<Page> {
  const page = await open(browser, url, {}, paintMenu)
  await skipSplash(page)
  await page.evaluate(async () => void (await navigator.mediaDevices.getUserMedia({ audio: true })))
  await page.getByRole('button', { name: 'Multiplayer' }).dispatchEvent('click') // the title scene may cover the button
  return page
}

export async function createRoom(page: Page, mode = 'Find the Soulmate'): Promise<string> {
  await page.click('text=Create Game')
  await page.click(`text=${mode}`)
  await page.click('text=Amsterdam')
  await page.click('text=Create Game')
  return (await page.innerText('.code')).slice(0, 6)
}

export async function join(page: Page, code: string): Promise<void> {
  if (!(await page.isVisible('input'))) await page.click('text=Join Game')
  await page.keyboard.press('ControlOrMeta+A') // replaces the last code: the field has the focus
  await page.keyboard.type(code)
  await page.keyboard.press('Enter')
  await page.waitForSelector('.error, .waiting')
}

const seesOthers = (page: Page, count: number) =>
  page.waitForFunction((count) => {
    const others = [...(window.game?.world?.remotePlayerManager?.remotePlayers.values() ?? [])]
    return others.filter(({ target }) => target.seq > 0).length === count
  }, count)

/** Whether a landmark is discovered in the store, and has a tick on its sign. */
const hasDiscovered = (key = '') => {
  const { store, world } = window.game ?? {}
  return store?.discoveredLandmarks.has(key) && world?.cityGrid.streetLabels?.discoveredLandmarkNames.has(key)
}

const hasHits = (count: number) => window.game?.store.gridHitData.get('5,5')?.pigeonsHit === count

/** Reports a hit until `count` hits are counted: on a busy machine a page may still be reconnecting. */
async function hit(page: Page, hitId: string, count: number): Promise<void> {
  const report = (hitId: string) => {
    const place = { x: 550, y: 100, z: 550 }
    window.game?.options.networkManager?.sendPigeonHit(hitId, '5,5', place)
  }
  do {
    await page.evaluate(report, hitId)
    await page.waitForTimeout(500)
  } while (!(await page.evaluate(hasHits, count)))
}

const isConnectedTo = (room: string) => {
  const session = window.game?.options.networkManager
  return session?.isConnected && session.roomId === room && !window.game?.view.isReconnecting
}

const scoreOf = (page: Page) => page.evaluate(() => window.game?.store.currentScore)
