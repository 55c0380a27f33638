import { readFileSync } from 'node:fs'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { Vector3 } from 'three'
import type { Bench } from '../scripts/bench'
import { serveProcFile } from '../src/procgen/virtualFiles'
import type { FreeCamera } from '../src/tools/freeCamera/FreeCamera'
import { createEmptyCity } from './emptyCity'

declare const game: FreeCamera

const SEED = 5
const SPEED = 290 // units a second: five times the bird's top speed
const FRAME = 1 / 60
const ROUNDS = 5

/**
 * Measures frames while a camera flies to and fro over a generated city, without drawing and without pauses. Every
 * round is the same flight over a new city. The frames of each round are sorted by duration, and at each rank the
 * fastest of all rounds counts, since a busy machine only adds time.
 */
export default async function (bench: Bench): Promise<void> {
  const frames: (() => void)[] = []
  const { fetch } = globalThis
  globalThis.requestAnimationFrame = (frame) => frames.push(() => frame(0))
  globalThis.fetch = async (url) => {
    await new Promise((resolve) => setTimeout(resolve))
    return serveProcFile(String(url).replace('__proc__/', ''))
  }
  const flights = [await fly(frames, 12)]
  const heapBefore = heap()
  while (flights.length < ROUNDS) flights.push(await fly(frames, 12))
  const sorted = flights.map(({ times }) => times.toSorted((a, b) => a - b))
  const calm = sorted[0].map((_, rank) => Math.min(...sorted.map((times) => times[rank])))
  bench.times('the first tiles', [Math.min(...flights.map(({ start }) => start))])
  bench.times(`a frame, ${SPEED} units a second over 12 tiles`, calm, 12)
  bench.count(
    'tiles late',
    flights.reduce((sum, { late }) => sum + late, 0),
  )
  bench.count('heap after one flight and after all', `${heapBefore}, ${heap()}`, 'MB')
  if (bench.long) {
    const { times, late, heaps } = await fly(frames, 120)
    bench.times('a frame over 120 tiles', times, 12)
    bench.count('tiles late', late)
    bench.count('heap after every 20 tiles', heaps.join(', '), 'MB')
  }
  globalThis.fetch = fetch

  for (const address of ['/?city=amsterdam&free', `/?seed=${SEED}&free`]) {
    const page = await bench.open(address)
    await page.waitForFunction('window.game?.complete', undefined, { timeout: 300_000 })
    const tasks = await page.evaluate(flyInPage, SPEED * FRAME)
    bench.times(`the page's tasks, ${address}`, tasks, 12)
    await page.close()
  }
}

/**
 * Flies as far as the bird gets in 90 seconds at its top speed. Nothing is drawn, since that would happen in software.
 * Returns the duration of every task of the page, ms.
 */
async function flyInPage(step: number): Promise<number[]> {
  const { renderer, camera, cityGrid } = game
  renderer.setAnimationLoop(null)
  const { tileSize, tilesX, tilesY } = cityGrid.config
  camera.position.set((tilesX * tileSize) / 2, 100, tileSize / 2)
  const facing = { x: 0, z: 1 }
  const tasks: number[] = []
  const { port1, port2 } = new MessageChannel()
  let last = performance.now()
  port1.onmessage = () => {
    const now = performance.now()
    tasks.push(now - last)
    last = now
    port2.postMessage(null)
  }
  port2.postMessage(null)
  for (let frame = 0; frame < 18 * 60; frame++) {
    await new Promise(requestAnimationFrame)
    camera.position.z += facing.z * step
    if (camera.position.z < tileSize / 2 || camera.position.z > (tilesY - 0.5) * tileSize) facing.z *= -1
    if (frame % 10 === 0) cityGrid.updateWithFacingDirection(camera.position, facing)
    cityGrid.updateShaderTime(1 / 60)
  }
  port1.close()
  return tasks.slice(100)
}

interface Flight {
  /** Time until the first tiles are there, ms. */
  start: number
  /** Script time of every frame, ms. */
  times: number[]
  /** How many tiles weren't there yet when the camera reached them. */
  late: number
  /** Memory in use after every 20 tiles, MB. */
  heaps: number[]
}

async function fly(frames: (() => void)[], tiles: number): Promise<Flight> {
  const { city, camera, config } = createEmptyCity(SEED)
  await city.initialize()

  const { position } = camera
  const facing = new Vector3(0, 0, 1)
  position.set(config.world.max_x / 2, 100, config.tileSize / 2)
  const from = clock()
  city.updateWithFacingDirection(position, facing)
  await city.waitForInitialTiles(city.gridSections.size)
  const flight: Flight = { start: clock() - from, times: [], late: 0, heaps: [] }

  for (let crossed = 0; crossed < tiles; ) {
    const start = clock()
    const row = Math.floor(position.z / config.tileSize)
    position.z += facing.z * SPEED * FRAME
    const next = Math.floor(position.z / config.tileSize)
    if (next !== row) {
      crossed++
      if (next === 0 || next === config.tilesY - 1) facing.z *= -1
      if (!city.gridSections.get(`${Math.floor(position.x / config.tileSize)},${next}`)?.loaded) flight.late++
    }
    camera.lookAt(position.x, position.y, position.z + facing.z)
    for (const frame of frames.splice(0)) frame()
    if (flight.times.length % 10 === 0) city.updateWithFacingDirection(position, facing)
    city.updateShaderTime(FRAME)
    for (let i = 0; i < 2; i++) await new Promise(setImmediate) // lets files and timers run
    flight.times.push(clock() - start)
    if (next !== row && crossed % 20 === 0) flight.heaps.push(heap())
  }
  city.dispose()
  return flight
}

/** Memory in use after a garbage collection, MB. */
function heap(): number {
  setFlagsFromString('--expose-gc')
  runInNewContext('gc')()
  return Math.round(process.memoryUsage().heapUsed / 2 ** 20)
}

/** Time in milliseconds, without the time in which this process waited for a processor. */
function clock(): number {
  try {
    return performance.now() - Number(readFileSync('/proc/self/schedstat', 'utf8').split(' ')[1]) / 1e6
  } catch {
    return performance.now() // only Linux says how long it waited
  }
}
