import type { CDPSession } from 'playwright-core'
import type { Bench } from '../scripts/bench'
import type { GameContext } from '../src/game/context'

declare const game: GameContext
declare const flown: typeof import('../src/state/flightHistory')

const FRAMES = 60

/** Measures the scripts of the large map in the largest city, on a desktop, by the browser's own clock. */
export default async function (bench: Bench): Promise<void> {
  const page = await bench.open('/?city=london')
  await page.setViewportSize({ width: 1440, height: 900 })
  await page.waitForFunction('window.game?.view.gameplayActive', undefined, { timeout: 300_000 })
  const content = "import * as flown from '/src/state/flightHistory.ts'; window.flown = flown"
  await page.addScriptTag({ type: 'module', content })
  await page.evaluate(() => {
    game.loop.stop() // only the map is measured
    game.pause.pause()
  })
  await page.waitForLoadState('networkidle') // the names have been loaded
  const inspector = await page.context().newCDPSession(page)
  await inspector.send('Performance.enable')

  for (const points of [0, 50_000]) {
    await page.evaluate(fly, points)
    const openings: number[] = []
    for (let run = 0; run < 12; run++) {
      await page.evaluate(rest, false)
      const before = await scriptTime(inspector)
      await page.evaluate(rest, true)
      openings.push((await scriptTime(inspector)) - before)
    }
    bench.times(`opening it, ${points} points flown`, openings, 150)
    for (const [place, zoom] of Object.entries({ 'far away': 0, nearby: 15 })) {
      for (const movement of ['push', 'wheel'] as const) {
        const frames: number[] = []
        for (let run = 0; run < 8; run++) {
          const before = await scriptTime(inspector)
          await page.evaluate(move, { movement, zoom: run ? 0 : zoom, frames: FRAMES })
          if (run) frames.push(((await scriptTime(inspector)) - before) / FRAMES)
        }
        bench.times(`a frame of ${movement}, ${place}`, frames, 4)
      }
    }
  }
  await page.close()
}

/** Time that the page has spent in scripts since it was opened, with the layout that they cause. Milliseconds. */
async function scriptTime(inspector: CDPSession): Promise<number> {
  const { metrics } = await inspector.send('Performance.getMetrics')
  return 1000 * (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? 0)
}

/** Pauses the game or goes on, and waits until all is drawn. */
async function rest(isPaused: boolean): Promise<void> {
  if (isPaused) game.pause.pause()
  else game.pause.resume()
  await new Promise((resolve) => setTimeout(resolve, 400))
}

/** Replaces the flown path with a spiral over the whole city. */
function fly(points: number): void {
  const { store } = game
  const { max_x, max_z } = store.worldConfig.world
  const pts = Array.from({ length: points }, (_, i) => {
    const radius = 0.48 * (i / points) ** 0.5
    const angle = 2 * (Math.PI * i * 0.5) ** 0.5
    return [max_x * (0.5 + radius * Math.cos(angle)), max_z * (0.5 + radius * Math.sin(angle))].map(Math.round)
  })
  flown.restoreFlightHistory(store.currentCity, { cell: 25, pts: pts.flat() })
}

/** Moves the map to and fro, a step a frame, after `zoom` turns of the wheel. */
async function move({ movement, zoom, frames }: { movement: 'push' | 'wheel'; zoom: number; frames: number }) {
  const surface = document.querySelector('.big-map .surface') as HTMLElement
  const { left, top, width, height } = surface.getBoundingClientRect()
  const place = { clientX: left + width / 2, clientY: top + height / 2, bubbles: true, cancelable: true, pointerId: 1 }
  const wheel = (deltaY: number) => surface.dispatchEvent(new WheelEvent('wheel', { ...place, deltaY }))
  const pointer = (type: string) => surface.dispatchEvent(new PointerEvent(type, place))
  for (let step = 0; step < zoom; step++) wheel(-1)
  pointer('pointerdown')
  for (let frame = 0; frame < frames; frame++) {
    await new Promise(requestAnimationFrame)
    const isForth = frame % 20 < 10
    if (movement === 'wheel') wheel(isForth ? -1 : 1)
    else {
      place.clientX += isForth ? 12 : -12
      pointer('pointermove')
    }
  }
  pointer('pointerup')
}
