import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import type { showWall } from './pages/wall'

declare const wall: ReturnType<typeof showWall>

/** Things have the same colours with all graphics settings: only outlines and vignettes differ. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 200, height: 100 } })
  await page.goto(`${address}/picture`)
  const content = "import { showWall } from '/tests/browser/pages/wall.ts'; window.wall = showWall()"
  await page.addScriptTag({ type: 'module', content })
  await page.waitForFunction('window.wall')

  const pictures = await page.evaluate(() => {
    const { effects, picture } = wall
    const bright = picture()
    effects.setSSAOMode('direct-edge')
    const dark = picture()
    effects.setComfortVignette(0.65)
    const comfort = picture()
    effects.setSSAOEnabled(false)
    const plain = picture()
    effects.setEnabled(true)
    const chain = picture()
    effects.setEnabled(false)
    effects.setSSAOEnabled(true)
    const modes = [
      ['standard', 102],
      ['stylized', 102],
      ['highlight', 153],
      ['combined', 153],
      ['edge-2', 51],
      ['edge-8-bright', 153],
      ['contact', 31],
      ['contact-bright', 153],
      ['sao', 102],
    ] as const
    const inMode = modes.map(([mode, edge]) => {
      effects.setSSAOMode(mode)
      return { mode, edge, picture: picture() }
    })
    effects.setSSAOMode('direct-edge')
    return { bright, dark, comfort, plain, chain, inMode }
  })
  const shades = { wall: 102, sky: 128 }
  near(pictures.bright, { ...shades, edge: 153, corner: 109 })
  near(pictures.dark, { ...shades, edge: 51, corner: 109 })
  near(pictures.comfort, { ...shades, edge: 51, corner: 38 })
  for (const picture of [pictures.plain, pictures.chain]) near(picture, { ...shades, edge: 102, corner: 128 })

  for (const { mode, edge, picture } of pictures.inMode) near(picture, { ...shades, edge }, mode)

  const briefing = await page.evaluate(() => {
    wall.effects.setSSAOEnabled(true)
    return wall.briefing()
  })
  near(briefing.world, { wall: 102, bird: 0 })
  near(briefing.bird, { wall: 255, sky: 255, bird: 0 })
  assert.deepEqual([briefing.layers, briefing.sky], [1, 0.5], 'camera and scene are as before')

  await page.setViewportSize({ width: 120, height: 240 })
  await page.waitForFunction(() => wall.size()[0] === 120)
  assert.deepEqual(await page.evaluate(() => wall.size()), [120, 240, 0.5])
  near(await page.evaluate(() => wall.picture()), { wall: 102, edge: 51, sky: 128 })
}

/** Checks shades from 0 to 255, which may differ by one from those wanted. */
function near(shades: Record<string, number>, wanted: Record<string, number>, when = ''): void {
  for (const [place, shade] of Object.entries(wanted)) {
    const found = shades[place] ?? Number.NaN
    assert.ok(Math.abs(found - shade) <= 1, `${when} ${place}: ${found} in place of ${shade}`)
  }
}
