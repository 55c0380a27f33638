import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'

declare global {
  interface Window {
    procgen: typeof import('@/procgen/registry') & typeof import('@/procgen/runtime')
  }
}

/**
 * A generated city gets a map picture of each tile and an overview, while the page can be used. The pictures are freed
 * when the next city is set up.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  page.on('pageerror', (error) => console.error(error))
  await page.goto(address)
  const content = `import * as registry from '/src/procgen/registry.ts'; import * as runtime from '/src/procgen/runtime.ts'
    window.procgen = { ...registry, ...runtime }`
  await page.addScriptTag({ type: 'module', content })
  await page.waitForFunction(() => window.procgen)

  await page.evaluate(() => window.procgen.setupProceduralCity(0, 2, 3))
  // One change for the new city, then the quick overview, six tiles and the finished overview.
  const drawn = () => window.procgen.proceduralPreviewState.version === 1 + 8
  await page.waitForFunction(drawn, undefined, { timeout: 60_000 })
  const city = await page.evaluate(async () => {
    const { getProceduralOverviewUrl, getProceduralPreviewTileUrl } = window.procgen
    const open = async (url: string | null) => createImageBitmap(await (await fetch(url ?? '')).blob())
    const overview = await open(getProceduralOverviewUrl())
    const tile = await open(getProceduralPreviewTileUrl('14_2001_5682'))
    return { url: getProceduralOverviewUrl() ?? '', sizes: [overview.width, overview.height, tile.width, tile.height] }
  })
  assert.deepEqual(city.sizes, [1365, 2048, 512, 512])

  const next = await page.evaluate(async (url) => {
    const { setupProceduralCity, getProceduralOverviewUrl, getProceduralPreviewTileUrl } = window.procgen
    setupProceduralCity(1)
    const left = [getProceduralOverviewUrl(), getProceduralPreviewTileUrl('14_2001_5682')]
    return {
      left,
      isFreed: await fetch(url).then(
        () => false,
        () => true,
      ),
    }
  }, city.url)
  assert.deepEqual(next, { left: [null, null], isFreed: true })
}
