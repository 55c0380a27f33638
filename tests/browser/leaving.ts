/*
 * Plays, saves and leaves games on one page, and checks what remains after each way out. The steps
 * build on each other: `save` needs the running game, `leavesNothing` then leaves it, and
 * `resumes` loads the save by its id in a freshly opened page. `findsNoWebGL` comes last because
 * it breaks canvases for every later navigation of this page.
 */
import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { CITY, countLeftovers, leave, open, paintMenu, play } from '../tools'

/** A player can leave a game at any time, and continue a saved one. Games that have ended leave nothing in memory. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address + CITY)
  await play(page)
  const saved = await save(page)
  await leavesNothing(page)
  await leavesWhileLoading(page)
  await resumes(page, address, saved)
  await findsNoWebGL(page, address)
}

async function leavesNothing(page: Page): Promise<void> {
  await paintMenu(page)
  await leave(page)
  await page.locator('.start-menu.revealed').waitFor() // a locator holds no reference to the element
  // The first game has been played and left by now, so what it loads once and keeps is part of the
  // baseline and does not count as a leak.
  const before = await countLeftovers(page)
  for (let round = 0; round < 2; round++) {
    await page.evaluate(() => window.app.startVoviroRivu())
    await play(page)
    // The handle keeps the counters themselves, not a copy, so they can be read after the game has
    // gone. It is disposed before the heap is compared.
    const memory = await page.evaluateHandle(() => window.game?.world?.renderer.info.memory)
    await leave(page)
    assert.deepEqual(await memory.jsonValue(), { geometries: 0, textures: 0 }, 'left on the graphics card')
    await memory.dispose()
  }
  // The allowance is 0 listeners, 5 nodes and 30 MB. With 100 nodes before, 105 pass and 106 are
  // reported. Up to 20 tries, half a second apart, let late cleanup finish.
  let more = ''
  for (let wait = 0; wait < 20; wait++) {
    const after = await countLeftovers(page)
    more = ''
    if (after.listeners > before.listeners) more += ` ${after.listeners - before.listeners} listeners`
    if (after.nodes > before.nodes + 5) more += ` ${after.nodes - before.nodes} nodes`
    if (after.heap > before.heap + 30) more += ` ${after.heap - before.heap} MB`
    if (!more) return
    await page.waitForTimeout(500) // on a busy machine something may still be fading out
  }
  assert.fail(`left behind:${more}`)
}

async function leavesWhileLoading(page: Page): Promise<void> {
  let arrive = () => {}
  const slow = new Promise<void>((resolve) => {
    arrive = resolve
  })
  // Holds the model back until `arrive` is called, so that the player leaves in the middle of
  // loading.
  await page.route('**/skinny-test-2.glb', (route) => slow.then(() => route.continue()))
  await page.evaluate(() => window.app.startVoviroRivu())
  await page.waitForFunction(() => window.game)
  await leave(page)
  // Listening starts before the model is released, or its response could be missed.
  const arrived = page.waitForResponse('**/skinny-test-2.glb')
  arrive()
  await (await arrived).finished()
  await page.waitForTimeout(300)
  assert.equal(await page.locator('.world-canvas').count(), 0, 'nothing is built for a player who has left')
  await page.unroute('**/skinny-test-2.glb')
}

async function save(page: Page) {
  const saved = await page.evaluate(async () => {
    const { game } = window
    if (!game) return null
    game.store.pauseGame()
    // An easily recognised time: `resumes` expects the clock to go on from 500 s.
    game.clock.elapsedTime = 500
    await game.saves.save()
    const [{ id }] = await game.store.getSavedGames()
    return { id, ...game.store.player.position }
  })
  assert.ok(saved)
  return saved
}

/** A saved game continues at the same place. Until the city is loaded, the bird is shown on a white background. */
async function resumes(page: Page, address: string, saved: Awaited<ReturnType<typeof save>>): Promise<void> {
  await page.goto(address)
  await page.evaluate(() => window.app.startVoviroRivu())
  await page.waitForFunction(() => window.game)
  // `void` drops the promise, so this returns before the city is loaded and the intro can still be
  // seen.
  await page.evaluate((id) => void window.game?.saves.load(id, 'procedural'), saved.id)
  await page.waitForSelector('.intro-canvas')
  await play(page)
  const { x, z, time } = await page.evaluate(() => {
    const { x, z } = window.game?.world?.playerManager.playerObject?.position ?? { x: 0, z: 0 }
    return { x, z, time: window.game?.clock.elapsedTime ?? 0 }
  })
  // The bird may have flown on a little: 30 m by 40 m is a distance of 50 and passes, 60 by 80 is
  // 100 and fails.
  assert.ok(Math.hypot(x - saved.x, z - saved.z) < 100, 'the bird is where it was')
  assert.ok(time >= 500 && time < 510, `it has flown for ${time} s`)
  await page.waitForSelector('.intro-canvas', { state: 'detached' })
}

async function findsNoWebGL(page: Page, address: string): Promise<void> {
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null
  })
  // Set up before the navigation, which may already bring up the dialog. The page stands still
  // until the dialog is accepted.
  const told = new Promise<string>((resolve) => {
    page.on('dialog', (dialog) => {
      resolve(dialog.message())
      void dialog.accept()
    })
  })
  await page.goto(address + CITY)
  assert.match(await told, /could not be opened/)
  await page.waitForFunction(() => window.game === null)
}
