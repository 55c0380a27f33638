/*
 * Renders a stopped game 60 times without glowing windows and 60 times with them, and reports the
 * differences in draw calls and script time.
 */
import type { Bench } from '../scripts/bench'
import { play } from '../tests/tools'

/** Measures what glowing windows cost a frame. They are drawn into a small picture of their own. */
export default async function (bench: Bench): Promise<void> {
  const page = await bench.open('/?seed=7')
  await play(page)
  const { calls, glowCalls, samples } = await page.evaluate(() => {
    const { world, loop } = window.game ?? {}
    if (!world || !loop) throw new Error('No game')
    loop.stop()
    const { postProcessingManager: effects, renderer } = world
    // By default three.js clears its counters at each render call. Cleared by hand, they add up
    // all passes of one frame.
    renderer.info.autoReset = false
    const draw = () => {
      renderer.info.reset()
      const from = performance.now()
      effects.render()
      return { time: performance.now() - from, calls: renderer.info.render.calls }
    }
    const plain = Array.from({ length: 60 }, draw)
    effects.setWindowBloomEnabled(true)
    const glowing = Array.from({ length: 60 }, draw)
    // Pairs frames by index, so 3.0 ms with glow and 2.2 ms without give 0.8 ms. Noise can make a
    // sample negative.
    const samples = glowing.map(({ time }, i) => time - plain[i].time).slice(10)
    return { calls: plain[59].calls, glowCalls: glowing[59].calls - plain[59].calls, samples }
  })
  bench.count('draw calls of a frame, and more for the glow', `${calls}, ${glowCalls}`)
  bench.times('script of the glow', samples)
}
