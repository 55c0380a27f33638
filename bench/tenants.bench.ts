import type { Bench } from '../scripts/bench'
import { serveProcFile } from '../src/procgen/virtualFiles'
import type { FreeCamera } from '../src/tools/freeCamera/FreeCamera'
import type { Step, Tenant } from '../src/world/tenants/Tenants'
import { createEmptyCity } from './emptyCity'

declare const game: FreeCamera

const SEED = 5
const FRAMES = 10_000
const SPEED = 58 / 60 // units a frame: the bird at its fastest

/** Measures what each tenant of the tiles costs in a frame, with nine tiles and 2,000 cars. */
export default async function (bench: Bench): Promise<void> {
  const { fetch } = globalThis
  globalThis.requestAnimationFrame = (frame) => Number(setImmediate(() => frame(0)))
  globalThis.fetch = async (url) => serveProcFile(String(url).replace('__proc__/', ''))
  const { city, camera, config } = createEmptyCity(SEED)
  const tenants: Record<string, Tenant> = {}
  const { moveIn } = city.tenants
  city.tenants.moveIn = (all) => moveIn.call(city.tenants, Object.assign(tenants, all))
  await city.initialize()
  city.roadTraffic?.updateConfig('carsPerKm', 40) // more cars than in a game
  const [gx, gz] = [Math.floor(config.tilesX / 2), Math.floor(config.tilesY / 2)]
  for (let tile = 0; tile < 9; tile++) city.createGridSection(gx - 1 + (tile % 3), gz - 1 + Math.floor(tile / 3))
  await city.waitForInitialTiles(9)
  await new Promise((resolve) => setTimeout(resolve, 500)) // tenants take a while to set up on a tile

  camera.position.set((gx + 0.5) * config.tileSize, 100, (gz + 0.5) * config.tileSize)
  const step: Step = { dt: 1 / 60, time: 0, camera: camera.position, bird: camera.position }
  for (const [name, { tick }] of Object.entries(tenants)) {
    if (!tick) continue
    const fly = (frames: number) => {
      const from = performance.now()
      for (let frame = 0; frame < frames; frame++) {
        step.time += step.dt
        camera.position.x += frame % 1000 < 500 ? SPEED : -SPEED
        tick(step)
      }
      return (performance.now() - from) / frames
    }
    fly(FRAMES / 10)
    bench.times(
      name,
      Array.from({ length: 5 }, () => fly(FRAMES / 5)),
    )
  }
  bench.count('cars', city.roadTraffic?.carData.length ?? 0)
  city.dispose()
  globalThis.fetch = fetch

  const page = await bench.open(`/?seed=${SEED}&free`)
  await page.waitForFunction('window.game')
  const draws = await page.evaluate(async () => {
    const { cityGrid, renderer, scene, camera } = game
    const { tilesX, tilesY, tileSize } = cityGrid.config
    await game.still((tilesX / 2) * tileSize, 100, (tilesY / 2) * tileSize, 0, -15)
    for (let i = 0; i < 20; i++) cityGrid.updateShaderTime(0.1)
    const count = () => {
      renderer.render(scene, camera)
      return renderer.info.render.calls
    }
    const all = count()
    const kinds = ['traffic', 'lamps', 'chimneySmoke', 'buoys', 'windsocks'].map((name) => {
      const things = cityGrid.container?.getObjectByName(name)
      if (!things) return name
      things.visible = false
      const without = count()
      things.visible = true
      return `${name} ${all - without}`
    })
    return [...kinds, `the whole city ${all}`].join(', ')
  })
  bench.count('draw calls', draws)
}
