import { Group, Vector3 } from 'three'
import { afterEach, expect, it, vi } from 'vitest'
import { settle, testCity } from '../testCity'
import type { Tenant } from './Tenants'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

it('calls all tenants for a finished and for a removed tile, and disposes of the last tenant first, before the tiles', async () => {
  const { city, draw, holdTiles } = await testCity()
  const heard: string[] = []
  const tenant = (name: string): Tenant => ({
    enter: ({ section, column, row, center: { x, y, z }, water }) =>
      heard.push(`${name} enters ${section.tileKey}, ${column} ${row}, at ${x} ${y} ${z}, by the ${water[0].name}`),
    leave: ({ tileKey, container }) => heard.push(`${name} leaves ${tileKey} after ${container.children[0]?.name}`),
    dispose: () => heard.push(`${name} ends, tiles: ${city.gridSections.size}`),
  })
  city.tenants.moveIn({ moss: tenant('moss'), mice: tenant('mice') })
  city.createGridSection(1, 2)
  expect(heard).toEqual([])
  await draw()
  city.removeGridSection(1, 2)
  expect(heard.splice(0)).toEqual([
    'moss enters 14_101_202, 101 202, at 1500 0 2500, by the pond',
    'mice enters 14_101_202, 101 202, at 1500 0 2500, by the pond',
    'moss leaves 14_101_202 after tile 1,2',
    'mice leaves 14_101_202 after tile 1,2',
  ])

  holdTiles()
  city.createGridSection(1, 2) // its tile is never loaded
  city.removeGridSection(1, 2)
  expect(heard.splice(0)).toHaveLength(2)

  city.createGridSection(1, 2)
  city.dispose()
  city.dispose()
  expect(heard).toEqual(['mice ends, tiles: 1', 'moss ends, tiles: 1'])
})

it('adds what tenants draw to the city, and raises it in a dive', async () => {
  const { city } = await testCity()
  const kite = new Group()
  city.tenants.moveIn({ kites: { container: kite } })
  city.setSwoopOffset(40)
  expect([kite.getWorldPosition(new Vector3()).y, city.scene.getObjectByName('kites')]).toEqual([-110, kite])
  city.dispose()
})

it('gives tenants time for a tile in every frame until it is removed, even if it is created again', async () => {
  const { city, draw } = await testCity()
  let now = 0
  vi.stubGlobal('performance', { now: () => now++ })
  const steps: number[] = []
  const left: number[] = []
  city.tenants.moveIn({
    ants: {
      async enter({ turn }) {
        const visit = steps.push(0) - 1
        while (await turn()) steps[visit]++
        left.push(visit)
      },
    },
  })
  city.createGridSection(1, 2)
  await draw(20)
  const [before] = steps
  await draw(10)
  expect(steps[0] - before).toBeGreaterThanOrEqual(10)
  expect(steps[0] - before).toBeLessThan(50)
  city.removeGridSection(1, 2)
  city.createGridSection(1, 2)
  await draw(20)
  expect(left).toEqual([0])
  city.dispose()
  await settle()
  expect(left).toEqual([0, 1])
})

it('logs the errors of a tenant, immediate or later ones, and goes on with the others', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { city, draw } = await testCity()
  const calls = ['enter', 'tick', 'raise', 'leave', 'dispose'] as const
  const inAll = (answer: (call: string) => unknown) =>
    Object.fromEntries(calls.map((call) => [call, () => answer(call)])) as unknown as Tenant
  const heard: string[] = []
  city.tenants.moveIn({
    clumsy: inAll(() => {
      throw new Error('at once')
    }),
    sleepy: inAll(async () => {
      throw new Error('later')
    }),
    healthy: inAll((call) => heard.push(call)),
  })
  city.createGridSection(1, 2)
  await draw()
  expect(city.gridSections.get('1,2')?.loaded).toBe(true)
  city.updateShaderTime(0.1)
  city.setSwoopOffset(5)
  city.removeGridSection(1, 2)
  city.dispose()
  await settle()
  expect(heard).toEqual([...calls])
  const complaints = calls.flatMap((call) =>
    ['clumsy', 'sleepy'].map((name) => `[CityGrid] "${name}" failed in "${call}":`),
  )
  expect(warn.mock.calls.map(([text]) => text).sort()).toEqual(complaints.sort())
})

it('tells tenants the time and the positions of camera and bird', async () => {
  const { city } = await testCity()
  const heard: unknown[] = []
  city.tenants.moveIn({
    clock: {
      tick: ({ dt, time, camera, bird }) => heard.push([dt, time, camera.x, bird.x]),
    },
  })
  city.camera.position.x = 7
  city.updateShaderTime(0.5, new Vector3(9, 0, 0))
  city.updateShaderTime(0.25)
  expect(heard).toEqual([
    [0.5, 0.5, 7, 9],
    [0.25, 0.75, 7, 7],
  ])
})
