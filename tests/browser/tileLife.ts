import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import type { InstancedMesh, Object3D } from 'three'
import type { FreeCamera } from '../../src/tools/freeCamera/FreeCamera'
import type { InSight } from '../../src/world/InSight'

declare const game: FreeCamera

/**
 * Cars, lamps, smoke, buoys and windsocks can be seen: without each of them the picture of its place is another one.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  await page.goto(`${address}/?seed=6&free`) // this city has one tile, by the sea
  await page.waitForFunction('window.game')
  await page.evaluate(() => game.still(800, 100, 800))
  await page.waitForFunction(
    () => (game.cityGrid.container?.getObjectByName('lamps') as InSight | undefined)?.groups.size,
  )
  const changes = await page.evaluate(() => {
    const { cityGrid, renderer, scene, camera } = game
    for (let i = 0; i < 20; i++) cityGrid.updateShaderTime(0.1) // the cars' lights come on
    const kind = (name: string) => cityGrid.container?.getObjectByName(name) as Object3D
    const firstOf = (things: Object3D) => Array.from((things as InstancedMesh).instanceMatrix.array.slice(12, 15))
    const car = cityGrid.roadTraffic?.carData.find(({ t }) => Math.abs(t - 0.5) < 0.25)
    const [plumes] = cityGrid.chimneySmoke?.tilePlumes.values() ?? []
    const places = {
      traffic: [car?.x ?? 0, -148, car?.z ?? 0],
      lamps: Array.from([...(kind('lamps') as InSight).groups.keys()][0][0].matrices.slice(12, 15)),
      chimneySmoke: plumes[0].foot.toArray(),
      buoys: firstOf(kind('buoys')),
      windsocks: firstOf(kind('windsocks')),
    }
    const gl = renderer.getContext()
    const reds = () => {
      renderer.render(scene, camera)
      const pixels = new Uint8Array(4 * gl.drawingBufferWidth * gl.drawingBufferHeight)
      gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, pixels)
      return pixels.filter((_, i) => i % 4 === 0)
    }
    return Object.entries(places).map(([name, [x, y, z]]) => {
      const height = y + (cityGrid.container?.position.y ?? 0)
      camera.position.set(x, height + 130, z + 30) // looks from above, where nothing is in the way
      camera.lookAt(x, height, z)
      const all = reds()
      kind(name).visible = false
      const without = reds()
      kind(name).visible = true
      return { name, pixels: all.filter((red, i) => Math.abs(red - without[i]) > 20).length }
    })
  })
  for (const { name, pixels } of changes) assert.ok(pixels > 15, `${name}: ${pixels} pixels`)
}
