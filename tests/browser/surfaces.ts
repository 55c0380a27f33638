import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import type { InstancedMesh, Mesh } from 'three'
import type { FreeCamera } from '../../src/tools/freeCamera/FreeCamera'
import type { showHouse } from './pages/house'

declare const game: FreeCamera
declare const house: ReturnType<typeof showHouse>

/**
 * The graphics card accepts every material of a city, roofs cast shadows on the ground, the end of the city melts into
 * the fog, and walls and roofs do not flicker when the camera moves.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  await drawsCity(browser, address)
  await holdsStill(browser, address)
}

async function drawsCity(browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 160, height: 90 } })
  const complaints: string[] = []
  page.on('console', (message) => message.type() === 'error' && complaints.push(message.text()))
  await page.goto(`${address}/?seed=6&free`)
  await page.waitForFunction('window.game?.complete')

  await page.evaluate(async () => {
    const { renderer, scene, camera, cityGrid } = game
    renderer.setAnimationLoop(null)
    const { shaderManager, ground } = cityGrid
    const meshes = cityGrid.trees?.container.getObjectsByProperty('isMesh', true)
    const canopy = meshes?.find((mesh): mesh is InstancedMesh => mesh.visible)
    if (!shaderManager || !ground || !canopy) throw new Error('No city')
    for (const useHeightmap of [false, true]) {
      for (const kind of ['building', 'landmark', 'tree', 'water', 'water_open', 'grass', 'road'] as const) {
        const mesh = (kind === 'tree' ? canopy : ground.mesh).clone()
        mesh.material = shaderManager.getSharedShader(kind, 'nyc', useHeightmap)
        mesh.frustumCulled = false
        scene.add(mesh)
      }
    }
    renderer.render(scene, camera)
  })
  assert.deepEqual(complaints, [])

  const [north, south] = await page.evaluate(async () => {
    const { renderer, scene, camera, cityGrid, shadows } = game
    const ground = cityGrid.ground?.mesh
    if (!ground) throw new Error('No ground')
    for (const thing of scene.children) thing.visible = thing === ground
    const roof: Mesh = ground.clone()
    roof.scale.setScalar(0.1)
    roof.position.add({ x: 0, y: 50, z: -100 })
    roof.layers.enable(5)
    scene.add(roof)
    shadows.render(scene, cityGrid.gridSections, cityGrid.config.tileSize)
    roof.visible = false

    camera.position.copy(ground.position).add({ x: 0, y: 600, z: 0 })
    camera.rotation.set(-Math.PI / 2, 0, 0)
    renderer.render(scene, camera)
    const context = renderer.getContext()
    const [width, height] = [context.drawingBufferWidth, context.drawingBufferHeight]
    const brightnessAt = (y: number) => {
      const pixel = new Uint8Array(4)
      context.readPixels(width / 2, y, 1, 1, context.RGBA, context.UNSIGNED_BYTE, pixel)
      return pixel[0] + pixel[1] + pixel[2]
    }
    return [brightnessAt(0.73 * height), brightnessAt(0.27 * height)]
  })
  assert.ok(north < 0.7 * south, `the ground is ${north} under the roof and ${south} elsewhere`)

  // From above the ground alone, which was left visible, towards the western end of the city.
  const [far, near] = await page.evaluate(() => {
    const { renderer, scene, camera, cityGrid } = game
    const context = renderer.getContext()
    const [width, height] = [context.drawingBufferWidth, context.drawingBufferHeight]
    const column = new Uint8Array(4 * height)
    /** Shades of the picture's middle from top to bottom, from a place `inside` the city. */
    const look = (inside: number, above: number, tilt: number) => {
      camera.position.set(inside, (cityGrid.ground?.mesh.position.y ?? 0) + above, cityGrid.config.tileSize / 2)
      camera.rotation.set(tilt, Math.PI / 2, 0)
      renderer.render(scene, camera)
      context.readPixels(width / 2, 0, 1, height, context.RGBA, context.UNSIGNED_BYTE, column)
      return Array.from({ length: height }, (_, y) => column[4 * (height - 1 - y)])
    }
    return [look(600, 200, -0.35), look(20, 30, -1.2)]
  })
  const steps = far.slice(1).map((shade, i) => Math.abs(shade - far[i]))
  assert.ok(far[0] - far[far.length - 1] > 60, 'the sky is brighter than the ground')
  assert.ok(Math.max(...steps) < 30, `the city ends with a step of ${Math.max(...steps)} shades`)
  assert.ok(far[0] - near[near.length - 1] > 60, 'the ground just below the camera has melted, too')
}

async function holdsStill(browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage()
  await page.goto(`${address}/house`)
  const content = "import { showHouse } from '/tests/browser/pages/house.ts'; window.house = showHouse()"
  await page.addScriptTag({ type: 'module', content })
  await page.waitForFunction('window.house')
  const { windows, roof } = await page.evaluate(() => ({
    windows: house.flicker('wall', 12, 0.004),
    roof: house.flicker('roof', 160, 0.108),
  }))
  assert.ok(windows < 0.005, `${(100 * windows).toFixed(1)} % of a wall flickers`)
  assert.ok(roof < 0.01, `${(100 * roof).toFixed(1)} % of a metal roof flickers`)

  const glow = await page.evaluate(() => {
    const { effects } = house
    const lightWithGlow = (on: boolean) => {
      effects.setWindowBloomEnabled(on)
      return house.light()
    }
    effects.setSSAOEnabled(true)
    for (let i = 0; i < 60; i++) house.light() // until the sun's glow no longer changes
    const direct = [false, true, false].map(lightWithGlow)
    const plainFlicker = house.flicker('wall', 80, 0.15)
    effects.setWindowBloomEnabled(true)
    const flicker = house.flicker('wall', 80, 0.15) - plainFlicker
    effects.setSSAOMode('standard')
    return { direct, chain: [false, true, false].map(lightWithGlow), flicker }
  })
  for (const [before, lit, after] of [glow.direct, glow.chain]) {
    assert.ok(
      lit > 1.02 * Math.max(before, after),
      `a front sends ${before}, with glowing windows ${lit}, then ${after}`,
    )
  }
  assert.ok(glow.flicker < 0.003, `${(100 * glow.flicker).toFixed(1)} % more flickers when windows glow`)
}
