import assert from 'node:assert/strict'
import { Document, NodeIO } from '@gltf-transform/core'
import { KHRDracoMeshCompression } from '@gltf-transform/extensions'
import { draco } from '@gltf-transform/functions'
import draco3d from 'draco3dgltf'
import type { Browser } from 'playwright-core'
import { BoxGeometry } from 'three'
import type { FreeCamera } from '../../src/tools/freeCamera/FreeCamera'

declare const game: FreeCamera

/** A city with files shows compressed tiles, requests a damaged tile again, and goes on without a missing one. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 160, height: 90 } })
  const warnings: string[] = []
  page.on('console', (message) => message.type() === 'warning' && warnings.push(message.text()))
  const good = Buffer.from(await writeTile())
  const [damaged, missing] = ['14_8414_5384', '14_8413_5383']
  let asked = 0
  await page.route('**/optimized/*', (route) => {
    const url = route.request().url()
    if (url.endsWith('.json')) return route.fulfill({ contentType: 'text/html', body: '<!doctype html>' })
    if (url.includes(missing)) return route.fulfill({ status: 404 })
    const isDamaged = url.includes(damaged) && asked++ === 0
    return route.fulfill({ body: isDamaged ? good.subarray(0, good.length / 2) : good })
  })
  await page.goto(`${address}/?city=amsterdam&free`)
  await page.waitForFunction('window.game')
  const found = await page.waitForFunction((key) => {
    const sections = [...game.cityGrid.gridSections.values()]
    return (
      game.complete &&
      sections.some(({ tileKey }) => tileKey === key) &&
      sections.map(({ tileKey, container }) => [tileKey, container.getObjectByName('house')?.userData.cityMaterialType])
    )
  }, damaged)
  const tiles = (await found.jsonValue()) || []
  assert.ok(tiles.length >= 11)
  for (const [key, kind] of tiles) assert.equal(kind, 'building', key)
  assert.ok(!tiles.some(([key]) => key === missing))
  for (const key of [damaged, missing]) {
    const warning = `Failed to load tile: ./tiles/amsterdam/optimized/${key}.glb`
    assert.ok(
      warnings.some((text) => text.startsWith(warning)),
      `no "${warning}"`,
    )
  }
}

/** Makes a tile with one house, compressed like the tiles of real cities. */
async function writeTile(): Promise<Uint8Array> {
  const file = new Document()
  const buffer = file.createBuffer()
  const box = new BoxGeometry(40, 200, 40).translate(0, 100, 0)
  const data = (name: string, type: 'VEC3' | 'SCALAR') =>
    file
      .createAccessor()
      .setBuffer(buffer)
      .setType(type)
      .setArray(
        name === 'index' ? new Uint16Array(box.index?.array ?? []) : new Float32Array(box.getAttribute(name).array),
      )
  const walls = file
    .createPrimitive()
    .setAttribute('POSITION', data('position', 'VEC3'))
    .setAttribute('NORMAL', data('normal', 'VEC3'))
    .setIndices(data('index', 'SCALAR'))
    .setMaterial(file.createMaterial('generic'))
  file.createScene().addChild(file.createNode('house').setMesh(file.createMesh('house').addPrimitive(walls)))
  await file.transform(draco())
  const io = new NodeIO()
    .registerExtensions([KHRDracoMeshCompression])
    .registerDependencies({ 'draco3d.encoder': await draco3d.createEncoderModule() })
  return io.writeBinary(file)
}
