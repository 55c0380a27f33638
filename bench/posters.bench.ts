/*
 * Opens a poster on an otherwise empty page and times the script of its frames. A long run then
 * switches path tracing on and waits for the first complete sample. Both parts work on the same
 * page, so the second finds the poster that the first has opened.
 */
import type { Bench } from '../scripts/bench'

const FORMAT = { name: 'Main', width: 160, height: 90 }

/**
 * Measures a frame of a poster, and with `--long` also the first path-traced one. Without a graphics card that takes
 * minutes.
 */
export default async function (bench: Bench): Promise<void> {
  const page = await bench.open('/landmark.html')
  page.setDefaultTimeout(1_200_000)
  // The route has to exist before the page goes there. The empty page keeps the origin of the
  // first one, so the import below still reaches the same server.
  await page.route('**/poster', (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
  await page.goto(new URL('/poster', page.url()).href) // an empty page, on which nothing else is drawn
  // The module awaits its import, so window.studio may appear after the tag has been added. The
  // next line waits for it.
  await page.addScriptTag({ type: 'module', content: `window.studio = await import('/tests/browser/pages/studio.ts')` })
  await page.waitForFunction(() => window.studio)
  const { times, calls } = await page.evaluate(async (format) => {
    const stage = window.studio.open(format)
    await stage.resources.whenLoaded()
    const { info } = stage.renderer
    // Adds up the calls of all passes in a draw. Since each round resets first, the count read at
    // the end is that of the last frame.
    info.autoReset = false
    const times = Array.from({ length: 40 }, () => {
      const from = performance.now()
      info.reset()
      stage.draw()
      return performance.now() - from
    })
    info.autoReset = true
    return { times: times.slice(10), calls: info.render.calls }
  }, FORMAT)
  bench.count('poster: draw calls of a frame', calls)
  bench.times('poster: script of a frame', times)
  if (!bench.long) return

  const first = await page.evaluate(async () => {
    const { poster } = window
    const from = performance.now()
    poster.params.pathtracingEnabled = true
    await poster.pathTracing.enablePathtracing()
    // Without this check the loop below could wait without end for a sample.
    if (!poster.pathTracing.isRunning) throw new Error('There is no path tracing')
    while (poster.pathTracing.pathtracingSamples < 1) await new Promise(requestAnimationFrame)
    return performance.now() - from
  })
  bench.times('poster: until the first path-traced picture', [first])
}
