import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { CITY, open, play } from '../tools'

/**
 * Rain, clouds, snow, stars, contrails and the walls at the world's edge can be seen, and those with a setting vanish
 * when it is off.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address + CITY)
  await play(page)
  const changes = await page.evaluate(() => {
    const { game } = window
    const { world } = game ?? {}
    const bird = world?.playerManager.playerObject
    if (!game || !world || !bird) throw new Error('no game')
    const { scene, camera, renderer, fogManager, volumetricClouds, planeTrails, stars, edgeBarrier, ambientParticles } =
      world
    game.loop.stop()
    const programs = renderer.info.programs?.length
    fogManager.forceRainVisible(true)
    planeTrails.setActive(true)
    bird.visible = false // it is around the camera
    fogManager.setNebulaEnabled(false) // its brightest parts are as bright as contrails
    stars.setEnabled(true)
    ambientParticles.setAmbient({ type: 'snow' })
    const moveAir = () => {
      bird.position.set(game.store.worldConfig.world.min_x + 100, 100, 5000)
      camera.position.copy(bird.position)
      fogManager.update(camera, 0.05)
      volumetricClouds.update(bird.position, 0.05, null, 0)
      planeTrails.update(0.05)
      edgeBarrier.update(camera.position, 0.05, 0)
    }
    for (let i = 0; i < 100; i++) moveAir()

    const gl = renderer.getContext()
    const picture = () => {
      renderer.setRenderTarget(null)
      renderer.render(scene, camera)
      const pixels = new Uint8Array(4 * gl.drawingBufferWidth * gl.drawingBufferHeight)
      gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, pixels)
      return pixels
    }
    /**
     * Counts the colour values of the picture that change when `thing` is hidden. x, y and z are the direction of the
     * camera.
     */
    const seen = (thing: { visible: boolean } | null, x: number, y: number, z: number) => {
      if (!thing?.visible) return 0
      camera.lookAt(camera.position.x + x, camera.position.y + y, camera.position.z + z)
      const all = picture()
      thing.visible = false
      const rest = picture()
      thing.visible = true
      return all.filter((value, i) => Math.abs(value - rest[i]) > 3).length
    }
    const look = () => ({
      rain: seen(fogManager.rain.mesh, 0, 0, 1),
      clouds: seen(volumetricClouds.mesh, 0, -1, 3),
      snow: seen(ambientParticles.mesh, 0, 0, 1),
      stars: seen(stars.points, 0, 1, 3),
      contrails: Math.max(
        ...planeTrails.planes.map(({ points }) => seen(planeTrails.mesh, ...points[points.length >> 1].toArray())),
      ),
      walls: seen(edgeBarrier.mesh, -1, 0, 0),
    })
    const on = look()
    game.toggles.set({ enableRain: false, enableVolumetricClouds: false, enableEdgeBarrier: false })
    game.graphics.apply() // applies the stored settings, which have no stars
    moveAir()
    return { on, off: look(), programs: [programs, renderer.info.programs?.length] }
  })
  for (const [name, pixels] of Object.entries(changes.on)) assert.ok(pixels > 20, `${name}: ${pixels} pixels`)
  assert.equal(changes.programs[1], changes.programs[0], 'all shaders were ready when the game began')
  const { rain, clouds, stars, walls } = changes.off
  assert.deepEqual({ rain, clouds, stars, walls }, { rain: 0, clouds: 0, stars: 0, walls: 0 })
}
