import { BoxGeometry, Mesh, MeshBasicMaterial, ShaderMaterial } from 'three'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { cityManager } from '@/core/CityManager'
import { setupProceduralCity } from '@/procgen/runtime'
import type { Tile } from '../tenants/Tenants'
import { testCity } from '../testCity'
import { fetchRooftops, findRooftops } from './fetchRooftops'
import { Rooftops } from './Rooftops'

afterEach(() => {
  vi.unstubAllGlobals()
  cityManager.setCurrentCity('london-abridged')
})

/** A city of boxes, each given by its west end, its east end and the height of its roof. */
async function cityOf(...houses: [from: number, to: number, height: number][]) {
  const { city } = await testCity()
  for (const [from, to, height] of houses) {
    const house = new Mesh(new BoxGeometry(to - from, 200, 40), new MeshBasicMaterial())
    house.position.set((from + to) / 2, height - 100 - (city.container?.position.y ?? 0), 0)
    house.userData.cityMaterialType = 'building'
    city.container?.add(house)
  }
  return city
}

it('finds the topmost roof near a height, but no slope', async () => {
  const city = await cityOf([-20, 20, 90])
  expect(city.getRoofUnder(0, 0, 100)).toMatchObject({ x: 0, z: 0, roofY: 90, dy: 10, r: 16 })
  expect(city.getRoofUnder(0, 0, 70)).toBeNull() // too far above
  expect(city.getRoofUnder(0, 0, 113)).toBeNull()
  expect(city.getRoofUnder(30, 0, 100)).toBeNull()
  city.setSwoopOffset(50)
  expect(city.getRoofUnder(0, 0, 150)?.roofY).toBe(140)
  const [house] = city.container?.children.filter(({ userData }) => userData.cityMaterialType) ?? []
  house.rotation.z = 1.2
  expect(city.getRoofUnder(0, 0, 150, { topMargin: 200, bandBelow: -300, bandAbove: 300, minNormalY: 0.95 })).toBeNull()
})

it.each([
  ['to its edge', [[-10, 40, 90]], 39],
  [
    'over a small step, but not down a cliff',
    [
      [-10, 40, 90],
      [40, 60, 99],
      [60, 90, 80],
    ],
    60,
  ],
  [
    'up to a tower',
    [
      [-10, 40, 90],
      [40, 80, 120],
    ],
    39,
  ],
  ['nowhere if there is none', [], 0],
] as [string, [number, number, number][], number][])('follows a roof %s', async (_, houses, x) => {
  const city = await cityOf(...houses)
  expect(city.findRoofEdge(0, 0, 90, 1, 0)).toEqual({ x, z: 0, roofY: 90 })
})

it('fades buildings near a perching bird, and restores all of them, including copies', async () => {
  const { city } = await testCity()
  const house = new Mesh(new BoxGeometry(), new ShaderMaterial({ uniforms: { perchFadeActive: { value: 0 } } }))
  const fade = ({ material }: typeof house) => material.uniforms.perchFadeActive.value
  city.container?.add(house)
  city.setPerchFade(1)
  const late = new Mesh(house.geometry, house.material.clone())
  city.container?.add(late)
  expect([fade(house), fade(late)]).toEqual([1, 1])
  city.setPerchFade(0)
  expect([fade(house), fade(late)]).toEqual([0, 0])
})

describe('roofs to land on', () => {
  const roofs = [
    { id: '1_2_0', x: 1200, z: 2300, ry: -280 },
    { id: '1_2_1', x: 1250, z: 2300, ry: -200 },
    { id: '3_2_9', x: 3100, z: 2300, ry: -280 },
  ]
  const tile = (gx: number, turn = async () => true) =>
    ({ section: { tileKey: `14_200${gx}_5682` }, center: { x: (gx + 0.5) * 1000, z: 2500 }, turn }) as unknown as Tile

  it('are those of the loaded tiles, at the height to which a dive has raised them', async () => {
    const { city } = await testCity()
    vi.stubGlobal('fetch', async () => Response.json(roofs))
    const rooftops = new Rooftops()
    city.rooftops = rooftops
    await rooftops.count()
    expect([city.getTotalRoofs(), city.getNearestRoofAnchor(1200, 2300, 9999)]).toEqual([3, null])
    await Promise.all([
      rooftops.onTileLoaded(tile(1), 1000),
      rooftops.onTileLoaded(
        tile(3, async () => false),
        1000,
      ),
    ])
    city.setSwoopOffset(50)
    expect(city.getNearestRoofAnchor(1240, 2300, 130)).toEqual({ ...roofs[1], roofY: -150 })
    expect(city.getNearestRoofAnchor(3100, 2300, 130)).toBeNull()
    rooftops.onTileUnloaded('14_2001_5682')
    expect(city.getNearestRoofAnchor(1240, 2300, 130)).toBeNull()
  })

  it('are loaded tile by tile in a generated city, and are not counted', async () => {
    setupProceduralCity(1)
    cityManager.setCurrentCity('procedural')
    const asked: string[] = []
    vi.stubGlobal('fetch', async (url: string) => {
      asked.push(url.split('/').pop() ?? '')
      return Response.json(roofs.filter(({ x }) => url.includes(`_${2000 + Math.floor(x / 1000)}_`)))
    })
    const rooftops = new Rooftops()
    await rooftops.count()
    await rooftops.onTileLoaded(tile(1), 1000)
    expect([rooftops.total, rooftops.nearest(1200, 2300, 10)?.id]).toEqual([0, '1_2_0'])
    expect(await findRooftops(new Set(['1_2_1', '3_2_9']))).toEqual(roofs.slice(1))
    expect(asked).toEqual([1, 1, 3].map((gx) => `14_200${gx}_5682_rooftops.json`))
  })

  it('are none if the list is missing or invalid', async () => {
    for (const answer of [new Response(null, { status: 404 }), new Response('{'), Response.json({})]) {
      vi.stubGlobal('fetch', async () => answer)
      expect(await fetchRooftops()).toEqual([])
    }
  })
})
