import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { cityManager } from '@/core/CityManager'
import { settle, testCity } from '../testCity'
import { createHeightmapTexture, HeightmapManager, heightmapManager, sampleHeightmap } from './HeightmapManager'

const file = {
  grid_size: 2,
  heights: [
    [10, 20],
    [30, 40],
  ],
  bounds: { min_x: -100, max_x: 100, min_z: -100, max_z: 100 },
}

let texts: string[] = []
beforeEach(() => {
  texts = []
  for (const level of ['warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((text) => void texts.push(text))
  }
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  heightmapManager.clear()
})

it.each([
  [-100, 100, 10],
  [100, 100, 20],
  [-100, -100, 30],
  [100, -100, 40],
  [0, 0, 25],
  [500, 500, 20],
])('interpolates the height of the ground at %i, %i', (x, z, height) =>
  expect(sampleHeightmap(x, z, file)).toBe(height),
)

it('takes missing samples as 0, and reverses the rows for the texture', () => {
  expect(sampleHeightmap(100, 100, { ...file, heights: [[10], [30, 40]] })).toBe(0)
  expect([...(createHeightmapTexture(file).image.data as Float32Array)]).toEqual([30, 40, 10, 20])
})

describe('the hills of a city', () => {
  const frame = { zoom: 14, baseTileX: 5, baseTileY: 7, tileSize: 200, heightmapNamespace: 'here' }
  const load = (hills: HeightmapManager) => hills.loadHeightmap('tiles/', 14, 6, 7, 'here')

  it('are found by world position, up to the border of their tile', async () => {
    vi.stubGlobal('fetch', async () => Response.json(file))
    const hills = new HeightmapManager()
    expect(hills.sampleHeightmapWorldWithConfig(300, 100, frame)).toBe(0)
    await load(hills)
    expect([200, 300, 400].map((x) => hills.sampleHeightmapWorldWithConfig(x, 100, frame))).toEqual([20, 25, 0])
    expect(hills.hasHeightmap('14_6_7', 'here')).toBe(true)
    expect(hills.hasHeightmap('14_6_7', 'elsewhere')).toBe(false)
  })

  it('stay when an older load of the same tile is released', async () => {
    vi.stubGlobal('fetch', async () => Response.json(file))
    const hills = new HeightmapManager()
    const [late, now] = await Promise.all([load(hills), load(hills)])
    hills.unloadHeightmap('14_6_7', 'here', late?.texture)
    expect((await load(hills))?.texture).toBe(now?.texture)
    hills.unloadHeightmap('14_6_7', 'here', now?.texture)
    expect(hills.hasHeightmap('14_6_7', 'here')).toBe(false)
  })

  it.each([
    ['no file', async () => new Response(null, { status: 404 }), 'Heightmap not found: '],
    ['an invalid file', async () => new Response('<html>'), 'Failed to load heightmap: '],
  ])('are missing when there is %s', async (_, fetch, text) => {
    vi.stubGlobal('fetch', fetch)
    expect(await load(new HeightmapManager())).toBeNull()
    expect(texts).toEqual([`${text}tiles/optimized/14_6_7_heightmap.json`])
  })

  it('raise the ground, trees and windsocks of a tile, and are removed with it', async () => {
    const flat = cityManager.getCurrentConfig()
    vi.spyOn(cityManager, 'getCurrentConfig').mockReturnValue({ ...flat, terrain: { useRuntimeDisplacement: true } })
    const { city, draw } = await testCity()
    const plateau = {
      ...file,
      heights: [
        [50, 50],
        [50, 50],
      ],
    }
    vi.stubGlobal('fetch', async (url: string) =>
      Response.json(url.includes('heightmap') ? plateau : [{ x: 10, y: 0, z: 20, scale: 1 }]),
    )
    city.createGridSection(1, 2)
    await draw()
    const section = city.gridSections.get('1,2')
    const height = (matrices: ArrayLike<number> = []) => matrices[13]
    expect(height(section?.grove?.singles[0].matrices)).toBe(-150 + 50)
    expect(height(city.windsockManager?.container.instanceMatrix.array)).toBe(-155 + 50)
    expect(section?.terrain?.material).toHaveProperty('defines.USE_HEIGHTMAP')
    expect(heightmapManager.hasHeightmap('14_101_202', city.currentCity)).toBe(true)
    city.removeGridSection(1, 2)
    expect(heightmapManager.hasHeightmap('14_101_202', city.currentCity)).toBe(false)
    city.dispose()
    await settle()
  })
})
