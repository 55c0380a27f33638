import { gzipSync } from 'node:zlib'
import { openBrowser } from './browser'
import { preview } from 'vite'
export default async function main(words: string[]) {
  const server = await preview({ root: process.cwd(), logLevel: 'error', build: { outDir: words[0] }, preview: { port: 0 } })
  const address = server.resolvedUrls!.local[0]
  const browser = await openBrowser()
  const page = await browser.newPage({ viewport: { width: 1280, height: 720 } })
  const list: [string, number, number][] = []
  const t0 = Date.now()
  page.on('response', async (r) => {
    const at = Date.now() - t0
    const b = await r.body().catch(() => Buffer.alloc(0))
    const text = /\.(js|css|html|json|wasm|svg)|\/$/.test(r.url())
    list.push([r.url().replace(address, ''), text ? gzipSync(b).length : b.length, at])
  })
  await page.goto(address)
  await page.waitForSelector('.splash-screen, button')
  console.log('first element', Date.now() - t0)
  await page.getByRole('button', { name: 'Single Player' }).waitFor()
  console.log('button', Date.now() - t0)
  await page.waitForTimeout(4000)
  for (const [u, s, a] of list.sort((a, b) => a[2] - b[2])) console.log(a, (s / 1000).toFixed(0) + ' kB', u)
  await browser.close()
  await server.close()
  return 0
}
