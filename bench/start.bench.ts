/*
 * Opens the built site in a new page and adds up the files that were requested until the first
 * button appeared. The browser only supplies the addresses. Each file is then fetched again from
 * here and measured, with text packed by gzip.
 */
import { gzipSync } from 'node:zlib'
import type { Bench } from '../scripts/bench'
import { openBrowser } from '../scripts/browser'
import { serveBuild } from '../scripts/site'

/** Measures how much a player's page downloads before its menu can be used, packed as servers send it. */
export default async function (bench: Bench): Promise<void> {
  const [site, browser] = await Promise.all([serveBuild(), openBrowser()])
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 720 } })
    // Runs before the page's own scripts, so the first button can't be missed. Disconnecting keeps
    // the mark single.
    await page.addInitScript(() => {
      new MutationObserver((_, observer) => {
        if (!document.querySelector('button')) return
        performance.mark('menu')
        observer.disconnect()
      }).observe(document, { childList: true, subtree: true })
    })
    await page.goto(`${site.address}/`)
    await page.waitForFunction(() => performance.getEntriesByName('menu').length > 0)
    const files = await page.evaluate(() => {
      const [menu] = performance.getEntriesByName('menu')
      const asked = performance.getEntriesByType('resource').filter(({ startTime }) => startTime <= menu.startTime)
      // Resource entries don't include the page itself, so its address is added, as are all images
      // in the document.
      return [location.href, ...asked.map(({ name }) => name), ...[...document.images].map(({ src }) => src)]
    })
    let bytes = 0
    // The set counts a file once, even if it is both a resource and an image.
    for (const url of new Set(files)) {
      const body = Buffer.from(await (await fetch(url)).arrayBuffer())
      bytes += /\.(js|css|json|svg)$|\/$/.test(url) ? gzipSync(body).length : body.length
    }
    bench.count('files before the menu', Math.round(bytes / 1000), 'kB  (aim: under 600)')
  } finally {
    await browser.close()
    await site.close()
  }
}
