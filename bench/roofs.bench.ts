import type { Bench } from '../scripts/bench'
import { startFlight } from '../src/flight/testFlight'
import { Rooftops } from '../src/world/roofs/Rooftops'
import type { Tile } from '../src/world/tenants/Tenants'
import { play } from '../tests/tools'

/** How many roofs are searched: more than the largest city has, though a game knows only those of the tiles around. */
const ROOFS = 10_000
const SEARCHES = 10_000
const CITIES = ['london', 'paris', 'tokyo']
/** Places around which a roof is looked for, in metres from the start. */
const PLACES = [
  [0, 0],
  [300, 0],
  [0, 300],
  [-300, 0],
  [0, -300],
]

export default async function (bench: Bench): Promise<void> {
  await searchForRoofs(bench)
  for (const city of CITIES)
    bench.count(`draw calls from roofs, ${city}`, await drawFromRoofs(bench, city), '(aim: 300)')
}

/** Measures the search for a roof in a dive. Each sample is the mean of 10,000 searches. */
async function searchForRoofs(bench: Bench): Promise<void> {
  const { fetch } = globalThis
  globalThis.fetch = async () =>
    Response.json(Array.from({ length: ROOFS }, (_, i) => ({ id: `${i}`, x: 100 * (i % 100), z: i, ry: 0 })))
  const rooftops = new Rooftops()
  const turn = async () => true
  const tile = { section: { tileKey: '14_0_0' }, center: { x: 5000, z: 5000 }, turn } as unknown as Tile
  await rooftops.onTileLoaded(tile, 10_000)
  globalThis.fetch = fetch

  const cityGrid = { getNearestRoofAnchor: rooftops.nearest.bind(rooftops), getBuildingForcefieldYOffset: () => 0 }
  const { flight, bird } = await startFlight({ cityGrid: cityGrid as never })
  flight._swoopPitch = 1
  flight.setDeltaTime(0.1) // after a step this long each call searches anew
  const search = () => {
    const from = performance.now()
    for (let i = 0; i < SEARCHES; i++) {
      bird.position.x = i
      flight.getLandingCandidate()
    }
    return (performance.now() - from) / SEARCHES
  }
  search()
  bench.times('search for a roof', Array.from({ length: 15 }, search), 0.05)
  const before = process.memoryUsage().heapUsed
  for (let round = 0; round < 10; round++) search()
  const taken = (process.memoryUsage().heapUsed - before) / (10 * SEARCHES)
  bench.count('heap taken by a search', taken.toFixed(1), 'bytes')
}

/** The most draw calls of a frame, seen from roofs around the start in four directions each. */
async function drawFromRoofs(bench: Bench, city: string): Promise<string> {
  const page = await bench.open(`/?city=${city}`)
  page.setDefaultTimeout(300_000) // the city is made the first time
  await play(page)
  await page.waitForFunction(() => window.game?.store.totalRoofs)
  const calls = await page.evaluate((places) => {
    const { game } = window
    const { world } = game ?? {}
    const flight = world?.playerManager
    const [bird, view] = [flight?.playerObject, flight?.cameraController]
    if (!game || !world || !flight || !bird || !view) return []
    game.loop.stop()
    const { info } = world.renderer
    info.autoReset = false
    const start = bird.position.clone()
    const calls: number[] = []
    for (const [x, z] of places) {
      for (let frame = 0; frame < 30; frame++) {
        flight._swoopPitch = 1 // lets the bird dive
        bird.position.set(start.x + x, start.y, start.z + z)
        game.flight.update(world, 0.05)
      }
      game.perch.handleLandAction()
      if (!game.view.isPerched) continue
      for (let turn = 0; turn < 4; turn++) {
        view._perchYaw += Math.PI / 2
        for (let frame = 0; frame < 40; frame++) game.flight.updateCamera(world, 0.05)
        info.reset()
        game.loop.draw(world)
        calls.push(info.render.calls)
      }
      game.perch.handleLandAction()
    }
    return calls
  }, PLACES)
  await page.close()
  return `${Math.max(...calls)} (${calls.length / 4} roofs)`
}
