import { afterEach, expect, it, vi } from 'vitest'
import { tileLocalToLonLat } from '@/core/tileMaths'
import { settle, testCity } from '../testCity'

afterEach(() => vi.unstubAllGlobals())

it('cars drive on the streets of a tile, if it still exists when its street file is loaded', async () => {
  const { city, draw } = await testCity()
  const files: (() => void)[] = []
  const street = {
    type: 'primary',
    coordinates: [0, 400].map((x) => tileLocalToLonLat(x, 0, 14, 8184, 5446)),
    tile_metadata: { tile_x: 8184, tile_y: 5446 },
  }
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.includes('places/')) return Response.json({})
    if (!url.includes('streets/')) return new Response(null, { status: 404 })
    await new Promise<void>((arrive) => files.push(arrive))
    return Response.json([street])
  })
  const alive = () => city.roadTraffic?.tileRoads.size

  city.createGridSection(1, 2)
  await draw()
  city.removeGridSection(1, 2)
  city.createGridSection(1, 2)
  await draw()
  expect(files).toHaveLength(2)
  files[0]()
  await settle()
  await draw()
  expect(alive()).toBe(0)
  files[1]()
  await settle()
  await draw()
  expect(alive()).toBe(1)
  city.camera.position.set(2200, 0, 2200)
  for (let i = 0; i < 3; i++) city.updateShaderTime(0.1)
  expect(city.roadTraffic?.lights.count).toBeGreaterThan(0)

  city.removeGridSection(1, 2)
  city.updateShaderTime(0.1)
  expect([alive(), city.roadTraffic?.lights.count]).toEqual([0, 0])
  city.dispose()
})
