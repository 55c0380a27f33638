import { BoxGeometry, Mesh, MeshBasicMaterial } from 'three'
import { afterEach, expect, it, vi } from 'vitest'
import { testCity, tileScene } from '../testCity'
import type { BuildingForcefield } from './BuildingForcefield'
import { bakeForcefields } from './bakeForcefields'
import { ForcefieldRegistry } from './ForcefieldRegistry'
import { mergeForcefieldConfig } from './forcefieldConfig'

afterEach(() => vi.unstubAllGlobals())

const circle = (x: number, z = 0, r = 10, yMax = 100): BuildingForcefield => ({
  x,
  z,
  r,
  halfX: null,
  halfZ: null,
  broadR: r,
  yMin: 0,
  yMax,
})

it('finds each nearby shape once and in order, and removes a section without affecting its neighbours', () => {
  const fields = new ForcefieldRegistry(mergeForcefieldConfig('london'))
  const found: BuildingForcefield[] = []
  const near = (x: number, z: number, radius: number) => {
    fields.findNear(x, z, radius, found, Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY)
    return found.map((field) => field.x)
  }
  fields.set('0,0', [circle(70), circle(80), circle(30)])
  fields.set('1,0', [circle(90), circle(-5000, -5000)])
  expect(near(80, 0, 5)).toEqual([70, 80, 90])
  expect(near(50, 0, 200)).toEqual([70, 80, 30, 90])
  expect(near(-5015, -5000, 6)).toEqual([-5000])
  expect(near(-5017, -5000, 6)).toEqual([])
  fields.set('0,0', [circle(75)])
  expect(near(80, 0, 5)).toEqual([75, 90])
  fields.clear('1,0')
  expect(near(80, 0, 5)).toEqual([75])
})

const tower = () => {
  const mesh = new Mesh(new BoxGeometry(20, 200, 20).translate(0, 100, 0), new MeshBasicMaterial({ name: 'generic' }))
  const scene = tileScene()
  scene.add(mesh)
  return { mesh, scene }
}

it('adds the walls of a tile at the right height during a dive, and removes them with the tile', async () => {
  const { city, holdTiles, draw } = await testCity()
  const held = holdTiles()
  city.createGridSection(2, 3)
  await draw()
  city.setSwoopOffset(40)
  held[0].arrive(tower().scene)
  await draw()
  const around = (y: number) => city.getNearbyBuildingForcefields(2500, 3500, 30, [], y, 2, 8).length
  expect(city.forcefields.sections.get('2,3')).toHaveLength(4)
  expect(city.forcefields.sections.get('2,3')?.[0]).toMatchObject({ yMin: -300, yMax: -100 })
  expect([-263, -261, -52, -51].map(around)).toEqual([0, 4, 4, 0])
  city.setSwoopOffset(0)
  expect([-92, -91].map(around)).toEqual([4, 0])
  city.removeGridSection(2, 3)
  expect(around(-200)).toBe(0)
})

it('prefers a baked file, and phones have no other walls', async () => {
  const { mesh, scene } = tower()
  const position = mesh.geometry.getAttribute('position').array as Float32Array
  const index = mesh.geometry.index?.array as Uint16Array
  const files = new Map<string, unknown>()
  const wallsOn = async (page: string) => {
    const { city, holdTiles, draw } = await testCity()
    vi.stubGlobal('location', new URL(page))
    vi.stubGlobal('fetch', async (url: string) =>
      files.has(url) ? Response.json(files.get(url)) : new Response(null, { status: 404 }),
    )
    const held = holdTiles()
    city.createGridSection(2, 3)
    await draw()
    held[0].arrive(scene.clone())
    await draw()
    return city.forcefields.sections.get('2,3')?.map(({ yMax }) => yMax) ?? []
  }
  expect(await wallsOn('https://pigeon.example/')).toEqual([-100, -100, -100, -100])
  expect(await wallsOn('https://pigeon.example/?mobile=1')).toEqual([])
  const lower = position.map((value) => (value === 200 ? 180 : value))
  const name = './tiles/london/optimized/14_102_203_forcefields.json'
  files.set(
    name,
    await bakeForcefields([{ position: lower, index }], { x: 2500, z: 3500 }, mergeForcefieldConfig('london')),
  )
  expect(await wallsOn('https://pigeon.example/?mobile=1')).toEqual([-120, -120, -120, -120])
  expect(await wallsOn('https://pigeon.example/')).toEqual([-120, -120, -120, -120])
})

it('stores the heights of roofs if the settings ask for them', async () => {
  const { city, holdTiles, draw } = await testCity()
  const settings = { heightfieldEnabled: true, heightfieldResolution: 100, heightfieldOutlierFilterEnabled: true }
  Object.assign(city.forcefieldConfig, settings)
  const held = holdTiles()
  city.createGridSection(2, 3)
  await draw()
  const { scene } = tower()
  const block = (width: number, height: number) =>
    new Mesh(new BoxGeometry(width, height, width).translate(205, height / 2, 205), new MeshBasicMaterial())
  held[0].arrive(scene.add(block(50, 20), block(10, 250)))
  await draw()
  expect(city.getBuildingCollisionHeightAt(2505, 3505, 0)).toBeCloseTo(-100)
  expect(city.getBuildingCollisionHeightAt(2525, 3505, 0)).toBeNull()
  expect(city.getBuildingCollisionHeightAt(2525, 3505, 2)).toBeCloseTo(-100)
  expect(city.getBuildingCollisionHeightAt(2705, 3705, 0)).toBeCloseTo(-280) // a mast doesn't count as a roof
  city.setSwoopOffset(50)
  expect(city.getBuildingCollisionHeightAt(2505, 3505)).toBeCloseTo(-50)
  city.removeGridSection(2, 3)
  expect(city.getBuildingCollisionHeightAt(2505, 3505)).toBeNull()
})
