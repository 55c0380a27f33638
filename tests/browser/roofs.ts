import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { CITY, countLeftovers, drawCity, leave, open, play } from '../tools'

const LANDINGS = 100

/**
 * In a dive the bird can land on a roof. It stays there through a pause and a lost graphics context, and leaves nothing
 * behind when it takes off.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address + CITY)
  await play(page)
  await divesToRoof(page)
  await staysThroughPauseAndLostContext(page)
  await leavesNothingBehind(page)
  await page.evaluate(() => window.game?.perch.handleLandAction())
  await leave(page)
}

const isPerched = (page: Page) => page.evaluate(() => window.game?.view.isPerched)

async function divesToRoof(page: Page): Promise<void> {
  await drawCity(page, false)
  await page.evaluate(() => {
    // A busy browser may release a locked pointer again, which would pause the game.
    Object.assign(Element.prototype, { requestPointerLock: undefined })
    window.game?.pause.resume()
  })
  await page.keyboard.down('KeyQ')
  await page.waitForFunction(() => {
    const isOffered = window.game?.view.showLandingPrompt
    if (isOffered) window.game?.loop.stop() // the roof would be out of reach before a busy machine presses the key
    return isOffered
  })
  await page.keyboard.up('KeyQ')
  assert.match((await page.textContent('.landing-prompt')) ?? '', /F/)
  await page.keyboard.press('KeyF')
  assert.equal(await isPerched(page), true)
  await page.evaluate(() => window.game?.loop.start())
  await page.waitForFunction(() => window.game?.world?.playerManager.cameraController?._perchEnterT === 1)
  const { eye = 0, slope = 99 } = await page.evaluate(() => {
    const { camera, cityGrid, playerManager } = window.game?.world ?? {}
    const edge = playerManager?.cameraController?._perchRoof
    const roof = edge && cityGrid?.getRoofUnder(edge.x, edge.z, edge.roofY)
    return roof && camera ? { eye: camera.position.y - edge.roofY, slope: edge.roofY - roof.roofY } : {}
  })
  assert.ok(Math.abs(eye - 6) < 0.5, `the eye is ${eye} above the roof`)
  assert.ok(Math.abs(slope) <= 12, `the roof's edge lies ${slope} below its ridge`)
  assert.equal(await page.evaluate(() => window.game?.store.discoveredRoofsCount), 1)
}

async function staysThroughPauseAndLostContext(page: Page): Promise<void> {
  const gaze = () => page.evaluate(() => window.game?.world?.playerManager.cameraController?._perchYaw)
  const before = await gaze()
  await page.evaluate(() => window.game?.pause.pause())
  await page.waitForSelector('.landing-prompt', { state: 'detached' })
  for (const x of [100, 200]) await page.mouse.move(x, 90) // over the menu, which must not turn the gaze
  await page.evaluate(() => window.game?.pause.resume())
  await page.waitForSelector('.landing-prompt')
  await page.evaluate(async () => {
    const lost = window.game?.world?.renderer.getContext().getExtension('WEBGL_lose_context')
    lost?.loseContext()
    await new Promise((resolve) => setTimeout(resolve, 100))
    lost?.restoreContext()
  })
  await page.waitForFunction(() => window.game?.loop.contextLost === false)
  assert.deepEqual([await isPerched(page), await gaze()], [true, before])
}

async function leavesNothingBehind(page: Page): Promise<void> {
  await page.evaluate(() => window.game?.loop.stop()) // otherwise the bird would fly on, out of reach of any roof
  // After a lost context the shadow map is drawn again 100 ms later, which uploads the tiles once more.
  await page.waitForFunction(() => window.game?.world?.buildingShadowMap._pendingRenderArgs === null)
  await page.keyboard.press('KeyF')
  assert.equal(await isPerched(page), false)
  await land(page, 3)
  const [before, listeners] = [await takeStock(page), (await countLeftovers(page)).listeners]
  await land(page, LANDINGS)
  assert.deepEqual(await takeStock(page), before)
  const more = (await countLeftovers(page)).listeners - listeners
  assert.ok(more < LANDINGS / 4, `${more} more listeners`) // the number varies a little even without landings
}

/** Lands on the same roof and takes off again, `times` times, with some frames after each. */
const land = (page: Page, times: number) =>
  page.evaluate((count) => {
    const { game } = window
    const { world } = game ?? {}
    const flight = world?.playerManager
    const bird = flight?.playerObject
    if (!game || !world || !flight || !bird) throw new Error('no game')
    const { lookAhead } = flight.landingConfig
    bird.rotation.y = 0 // along z
    flight.syncLoadedState(0)
    const home = bird.position.clone()
    const roof = world.cityGrid.getNearestRoofAnchor(home.x, home.z + lookAhead, Number.POSITIVE_INFINITY)
    if (!roof) throw new Error('no roof')
    // Moves the bird straight before the roof: it sways, and could lose one that is barely in reach.
    home.set(roof.x, home.y, roof.z - lookAhead)
    const fly = (frames: number) => {
      for (let i = 0; i < frames; i++) {
        flight._swoopPitch = 0.97
        bird.position.copy(home)
        game.clock.deltaTime = 0.05
        game.flight.update(world, 0.05)
        game.flight.updateCamera(world, 0.05)
        world.planeTrails.update(0.05)
        world.gridSectionManager.checkPigeonGridSectionTransition()
      }
    }
    fly(60)
    for (let i = 0; i < count; i++) {
      game.perch.handleLandAction()
      if (!game.view.isPerched) throw new Error(`landing ${i} found no roof`)
      fly(20)
      game.perch.handleLandAction()
      fly(20)
    }
    fly(60)
  }, times)

/** Lists what a landing could leave behind: objects, memory of the graphics card, and states of the game. */
const takeStock = (page: Page) =>
  page.evaluate(() => {
    const { game } = window
    const { world } = game ?? {}
    if (!game || !world) throw new Error('no game')
    const { scene, renderer, playerManager, planeTrails, gridSectionManager, allActivePigeons } = world
    const kinds: Record<string, number> = {}
    const fades = new Set<number>()
    scene.traverse((object) => {
      kinds[object.type] = (kinds[object.type] ?? 0) + 1
      const material = 'material' in object ? [object.material].flat()[0] : null
      const { uniforms } = (material ?? {}) as { uniforms?: Record<string, { value: number }> }
      if (uniforms?.perchFadeActive) fades.add(uniforms.perchFadeActive.value)
    })
    const body = playerManager.playerObject?.children[0]
    const { geometries, textures } = renderer.info.memory
    return {
      kinds,
      memory: { geometries, textures },
      fades: [...fades],
      bird: body?.visible,
      contrails: planeTrails.mesh.visible,
      sections: [...gridSectionManager.gridSections.keys()].sort(),
      pigeons: allActivePigeons.length,
      perched: game.view.isPerched,
      roofs: game.store.discoveredRoofsCount,
    }
  })
