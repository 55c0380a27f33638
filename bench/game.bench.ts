/*
 * Plays a seeded city in a browser and reports the stages of its start, then the script time of
 * frames and of the HUD. After that it starts and leaves more games and compares what remains in
 * memory with a count taken after the first one. The loop is stopped for the frames and stays
 * stopped, so the HUD is timed without frames between its changes.
 */
import type { Bench } from '../scripts/bench'
import { countLeftovers, leave, play } from '../tests/tools'

/**
 * Measures how long the player waits for a city, what a frame costs without its drawing, and what fifty games leave in
 * memory.
 */
export default async function (bench: Bench): Promise<void> {
  const page = await bench.open('/?seed=7')
  await play(page)
  const stages = await page.evaluate(() => {
    // Takes the latest mark of that name, or 0 if there is none.
    const at = (name: string) => performance.getEntriesByName(name).at(-1)?.startTime ?? 0
    const names = ['game-start', 'game-built', 'game-tiles', 'game-shaders']
    // The slice shifts the index by one, so names[i] is the mark before name: for i = 0 this is
    // game-built minus game-start.
    return names.slice(1).map((name, i) => at(name) - at(names[i]))
  })
  bench.count('world built', stages[0].toFixed(0), 'ms')
  bench.count('first tiles', stages[1].toFixed(0), 'ms')
  bench.count('shaders compiled (in software)', stages[2].toFixed(0), 'ms')

  const frames = await page.evaluate(async () => {
    const { world, loop } = window.game ?? {}
    const samples: number[] = []
    if (!world || !loop) return samples
    loop.stop()
    for (let i = 0; i < 1200; i++) {
      if (i % 10 === 0) await new Promise((done) => setTimeout(done, 16)) // tiles arrive between frames
      const from = performance.now()
      loop.update(world)
      samples.push(performance.now() - from)
    }
    return samples
  })
  // Drops the first 200 of 1,200 frames. The pauses for tiles lie outside the timed stretch.
  bench.times('script of a frame', frames.slice(200), 4)

  const hud = await page.evaluate(async () => {
    const samples: number[] = []
    const { player } = window.game?.store ?? {}
    if (!player) return samples
    for (let round = 0; round < 60; round++) {
      const from = performance.now()
      for (let i = 0; i < 100; i++) {
        player.position.x += 0.01
        player.rotation.y += 0.001
        // The inner microtask is queued only when the outer one runs, so it comes after work that
        // the changes had queued by then.
        await new Promise<void>((done) => queueMicrotask(() => queueMicrotask(done))) // lets watchers of the bird run
      }
      samples.push((performance.now() - from) / 100)
    }
    return samples
  })
  bench.times('HUD and minimap beside it', hud.slice(10), 0.3)

  await leave(page)
  const rounds = bench.long ? 50 : 5
  const before = await countLeftovers(page)
  for (let round = 0; round < rounds; round++) {
    await page.evaluate(() => window.app.startVoviroRivu())
    await play(page)
    await leave(page)
    // Rounds 4, 9, 14 and so on report, which is once in a short run and ten times in a long one.
    if (round % 5 === 4) {
      const { heap, listeners, nodes } = await countLeftovers(page)
      const figures = `${heap.toFixed(1)} MB, ${listeners} listeners, ${nodes} nodes`
      bench.count(`after ${round + 1} more games`, figures, `(before: ${before.heap.toFixed(1)} MB)`)
    }
  }
}
