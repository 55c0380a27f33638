import type { Bench } from '../scripts/bench'
import { openBrowser } from '../scripts/browser'
import { serveBuild } from '../scripts/site'

interface TraceEvent {
  name: string
  ts: number
  /** Processor time in microseconds. Unlike the duration, it doesn't grow while other programs are busy. */
  tdur?: number
  pid: number
  tid: number
}

/** Measures how long the page is blocked while the title scene loads, and by each of its frames. */
export default async function (bench: Bench): Promise<void> {
  const [site, browser] = await Promise.all([serveBuild(), openBrowser()])
  try {
    const page = await browser.newPage({ viewport: { width: 640, height: 360 } })
    await browser.startTracing(page, { categories: ['devtools.timeline', 'toplevel', 'blink.user_timing'] })
    await page.goto(site.address)
    await page.waitForSelector('.scene-shown', { timeout: 10_000 }) // slower machines show a painting
    await page.evaluate(() => performance.mark('shown'))
    await page.waitForTimeout(5000)
    const trace: { traceEvents: TraceEvent[] } = JSON.parse((await browser.stopTracing()).toString())
    const events = trace.traceEvents
    const shown = events.find(({ name }) => name === 'shown')
    const main = events.filter(({ pid, tid }) => pid === shown?.pid && tid === shown.tid)
    const times = (wanted: string, isAfter: boolean) =>
      main
        .filter(({ name, ts }) => name === wanted && ts > (shown?.ts ?? 0) === isAfter)
        .map(({ tdur = 0 }) => tdur / 1000)
    const steps = ['TimerFire', 'FunctionCall', 'v8.callFunction'].flatMap((name) => times(name, false))
    bench.times('title scene: longest steps on its way', steps.sort((a, b) => b - a).slice(0, 20), 50)
    bench.times('title scene: a frame', times('FireAnimationFrame', true), 2)
  } finally {
    await browser.close()
    await site.close()
  }
}
