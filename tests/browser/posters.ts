import assert from 'node:assert/strict'
import { readFile } from 'node:fs/promises'
import { unzipSync } from 'fflate'
import type { Browser, Page } from 'playwright-core'
import { BoxGeometry } from 'three'
import type { CapsuleStage } from '@/tools/capsule/CapsuleStage'
import { writeTile } from '../../assets/cities/tiles/writeTile'
import { countLeftovers, openModule } from '../tools'

declare global {
  interface Window {
    studio: typeof import('./pages/studio')
    poster: CapsuleStage
  }
}

const FORMAT = { name: 'Main', width: 96, height: 54 }

/** The poster studio opens at its own address, exports pictures in exact sizes, and leaves nothing in memory. */
export default async function (browser: Browser, address: string, built: string): Promise<void> {
  await opensAtItsAddress(browser, built)
  const page = await openModule(browser, address, 'studio')
  const tilesRead = await serveSmallCity(page)
  await leavesNothing(page)
  await page.evaluate((format) => window.studio.open(format), FORMAT)
  await showsCity(page, tilesRead)
  await requestsMissingTiles(page, tilesRead)
  assert.equal(await page.evaluate(() => window.studio.outlinePigeonsOnly(window.poster)), 0)
  await savesPicture(page)
  await savesIcons(page)
  await savesSingleElements(page)
  await tellsOfFailure(page)
}

/** The studio also opens at an address that ends in a slash, though its files do not lie below it. */
async function opensAtItsAddress(browser: Browser, built: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 1000, height: 400 } })
  await page.goto(`${built}/capsule/`)
  await page.click('text="Shortcut Icon"')
  await page.waitForSelector('text="Export Mac Icon (ICNS)"')
  assert.equal(await page.locator('output').innerText(), '512 × 512')
  assert.equal(await page.locator('.splash-screen, .start-menu').count(), 0)
  assert.equal(await page.locator('.transparent').count(), 0)
  await page.click('text="Logo"')
  await page.waitForSelector('.transparent canvas')
  assert.equal(await page.locator('text="Export Mac Icon (ICNS)"').count(), 0)
  await page.close()
}

/** Serves tiles that have one tower and one tree each. Returns a list that gets the path of each tile that is read. */
async function serveSmallCity(page: Page): Promise<string[]> {
  const { attributes, index } = new BoxGeometry(300, 200, 300).translate(0, 100, 0)
  const [position, normal, uv] = [attributes.position, attributes.normal, attributes.uv].map(
    ({ array }) => new Float32Array(array),
  )
  const tower = { name: 'tower', material: 'generic', solid: false, position, normal, uv }
  const tile = await writeTile([{ ...tower, index: new Uint32Array(index?.array ?? []) }], { x: 0, z: 0 })
  const read: string[] = []
  await page.route('**/tiles/*/optimized/*', (route) => {
    const { pathname } = new URL(route.request().url())
    if (pathname.endsWith('.json')) return route.fulfill({ json: [{ x: 200, y: 0, z: 0, scale: 1 }] })
    read.push(pathname)
    return route.fulfill({ body: Buffer.from(tile) })
  })
  return read
}

/** After quick changes only the last city is shown, and its windows glow when they are lit. */
async function showsCity(page: Page, tilesRead: string[]): Promise<void> {
  await page.evaluate(() => window.poster.resources.whenLoaded())
  tilesRead.length = 0
  const { count, width } = await page.evaluate(() => window.studio.changeCity(window.poster))
  assert.equal(count, 9)
  assert.equal(width, 2 * 1852)
  assert.equal(tilesRead.length, 2 * 9) // nine tiles of both cities: the rebuild reads none again
  assert.equal(await page.evaluate(() => window.studio.glowOf(window.poster, 0)), 0)
  assert.ok((await page.evaluate(() => window.studio.glowOf(window.poster, 1))) > 100)
}

/** Only a tile that failed to load is requested again. */
async function requestsMissingTiles(page: Page, tilesRead: string[]): Promise<void> {
  tilesRead.length = 0
  await page.route('**/14_8186_5448.glb', (route) => route.abort(), { times: 1 })
  const [missing, houses] = await page.evaluate(() => window.studio.goToLondon(window.poster))
  assert.deepEqual(missing, ['cityscape'])
  assert.deepEqual([houses, tilesRead.length], [9, 9])
}

async function leavesNothing(page: Page): Promise<void> {
  const visit = () =>
    page.evaluate(async (format) => {
      const stage = window.studio.open(format)
      await stage.resources.whenLoaded()
      stage.draw()
      stage.cleanup()
      return { ...stage.renderer.info.memory }
    }, FORMAT)
  await visit()
  const before = await countLeftovers(page)
  // The browser may free the renderer of a visit, with its canvases, only during the next one. So the least count of
  // several visits matters: what is never freed adds to each of them.
  const counts: (typeof before)[] = []
  for (let round = 0; round < 3; round++) {
    assert.deepEqual(await visit(), { geometries: 0, textures: 0 })
    counts.push(await countLeftovers(page))
  }
  const least = (name: keyof typeof before) => Math.min(...counts.map((count) => count[name]))
  for (const name of ['listeners', 'nodes'] as const) {
    assert.ok(least(name) <= before[name], `${before[name]} ${name} became ${least(name)}`)
  }
  assert.ok(least('heap') < before.heap + 5, `${before.heap} MB became ${least('heap')}`)
}

/** Calls an export of the studio, and resolves with the downloaded file. */
async function download(
  page: Page,
  name: 'exportImage' | 'exportUntraced' | 'exportMacIcon' | 'exportLinuxIcons' | 'exportSign' | 'exportBird',
) {
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.evaluate((name) => window.studio[name](window.poster), name),
  ])
  return { name: file.suggestedFilename(), content: await readFile(await file.path()) }
}

const sizeOfPng = (png: Buffer) => [png.subarray(1, 4).toString(), png.readUInt32BE(16), png.readUInt32BE(20)]

/** Exports a picture with all post-processing effects. */
async function savesPicture(page: Page): Promise<void> {
  const errors: string[] = []
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  await page.evaluate(() => {
    const { params, picture } = window.poster
    Object.assign(params, { ssrEnabled: true, chromaticAberrationEnabled: true, filmGrainEnabled: true })
    picture.updatePostprocessing()
  })
  const sizeOnPage = () => page.evaluate(() => window.poster.renderer.domElement.width)
  const before = await sizeOnPage()
  const { name, content } = await download(page, 'exportImage')
  assert.equal(name, 'capsule_main_96x54.png')
  assert.deepEqual(sizeOfPng(content), ['PNG', 96, 54])
  assert.equal(await sizeOnPage(), before)
  assert.equal((await download(page, 'exportUntraced')).name, name)
  assert.deepEqual(errors, [])
}

async function savesIcons(page: Page): Promise<void> {
  await page.evaluate(() => {
    const { params, scene } = window.poster
    Object.assign(params, { enablePostprocessing: false, showSkySwirls: false })
    scene.visible = false // sixteen icons of the whole scene would take long
  })
  const mac = await download(page, 'exportMacIcon')
  assert.equal(mac.name, 'dunmerrow_icon_main.icns')
  assert.equal(mac.content.readUInt32BE(4), mac.content.length)
  const parts: unknown[] = []
  for (let at = 8; at < mac.content.length; at += mac.content.readUInt32BE(at + 4))
    parts.push([mac.content.toString('latin1', at, at + 4), sizeOfPng(mac.content.subarray(at + 8))[1]])
  assert.deepEqual(parts, [
    ['icp4', 16],
    ['icp5', 32],
    ['icp6', 64],
    ['ic07', 128],
    ['ic08', 256],
    ['ic09', 512],
    ['ic10', 1024],
  ])

  const linux = await download(page, 'exportLinuxIcons')
  assert.equal(linux.name, 'dunmerrow_linux_icons_main.zip')
  const icons = Object.entries(unzipSync(linux.content))
  assert.equal(icons.length, 9)
  for (const [name, png] of icons) {
    const [, width, height] = sizeOfPng(Buffer.from(png))
    assert.equal(name, `icon_${width}x${height}.png`)
  }
}

/**
 * A single sign is exported without a background, a single bird on white. A message says when the graphics card limits
 * the size.
 */
async function savesSingleElements(page: Page): Promise<void> {
  await page.evaluate(() => {
    window.poster.scene.visible = true
  })
  const colors = async (png: Buffer) => page.evaluate((png) => window.studio.colorsOf(png), png.toString('base64'))
  const sign = await download(page, 'exportSign')
  assert.equal(sign.name, 'zoduzu_main_288x162.png')
  assert.deepEqual(await colors(sign.content), { corner: [0, 0, 0, 0], middle: [255, 0, 0, 255] })

  await page.evaluate(() => {
    window.poster.renderer.capabilities.maxTextureSize = 1024
  })
  const message = page.waitForEvent('dialog').then(async (dialog) => {
    await dialog.accept()
    return dialog.message()
  })
  const bird = await download(page, 'exportBird')
  assert.equal(bird.name, 'pigeon_silhouette_hires_main_1024x576.png')
  assert.deepEqual(await colors(bird.content), { corner: [255, 255, 255, 255], middle: [0, 0, 255, 255] })
  assert.match(await message, /hold 4096 × 2304 pixels. The picture has 1024 × 576/)
}

async function tellsOfFailure(page: Page): Promise<void> {
  const failure = await page.evaluate(async () => {
    const { renderer } = window.poster
    renderer.forceContextLoss()
    return window.studio.exportImage(window.poster).catch(String)
  })
  assert.match(String(failure), /graphics card has given up/)
}
