import { BoxGeometry, type BufferGeometry, Group, type Material, Mesh, MeshBasicMaterial, Texture } from 'three'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { cityManager } from '@/core/CityManager'
import { testCity } from '../testCity'
import { isTreeElement, removeGLTFDuplicates } from './meshNames'

afterEach(() => {
  vi.unstubAllGlobals()
  cityManager.setCurrentCity('london-abridged')
})

const mesh = (name: string, material: string | Material[], geometry: BufferGeometry = new BoxGeometry(10, 10, 10)) => {
  const part = new Mesh<BufferGeometry, Material | Material[]>(
    geometry,
    typeof material === 'string' ? new MeshBasicMaterial({ name: material }) : material,
  )
  part.name = name
  return part
}

describe('what a tile is made of', () => {
  it.each([
    ['houses', 'generic', 'building'],
    ['Broadway', '', 'road'],
    ['lanes', 'Road_Protected', 'road'],
    ['lanes', 'road', 'building'],
    ['lawn', 'GRASS_protected', 'grass'],
    ['lawn', 'forest', 'building'],
    ['river', 'water_protected', 'water'],
    ['hedge by the river', 'water_protected', 'tree'],
  ])('%s of %s is a %s', async (name, material, kind) => {
    const { city } = await testCity()
    const part = mesh(name, material)
    city.applyTileShaders(new Group().add(part))
    expect(part.userData).toMatchObject({ cityMaterialType: kind, isBuildingMesh: kind === 'building' })
    expect(part.userData.isWater ?? false).toBe(kind === 'water')
    if (kind === 'road') expect([100, 109, 118, 127, 136, 145, 154, 163, 172, 181, 190]).toContain(part.renderOrder)
  })

  it('shares one material among buildings with a seed in their vertices, and frees the materials of the file', async () => {
    const { city } = await testCity()
    const map = new Texture()
    const old = [new MeshBasicMaterial({ map }), new MeshBasicMaterial({ map })]
    let freed = 0
    for (const thing of [map, ...old]) thing.addEventListener('dispose', () => freed++)
    const withLook = new BoxGeometry()
    withLook.setAttribute('uv1', withLook.getAttribute('uv'))
    const [a, b, plain, sign] = [
      mesh('a', old, withLook),
      mesh('b', 'generic', withLook),
      mesh('plain', 'generic', new BoxGeometry().deleteAttribute('uv')),
      mesh('sign', 'neon'),
    ]
    const neon = sign.material
    sign.userData.keepOriginalMaterial = true
    city.applyTileShaders(new Group().add(a, b, plain, sign))
    expect(a.material).toBe(b.material)
    expect((a.material as Material).userData.isSharedCityShader).toBe(true)
    expect((plain.material as Material).userData.isSharedCityShader).toBe(false)
    expect(plain.geometry.hasAttribute('uv')).toBe(true)
    expect(sign.material).toBe(neon)
    expect(sign.userData.cityMaterialType).toBeUndefined()
    expect(freed).toBeGreaterThanOrEqual(3)
  })

  it('gives waves only to large areas of water, in cities that have waves', async () => {
    const asked = async (cityId: string, side: number) => {
      cityManager.setCurrentCity(cityId)
      const { city } = await testCity()
      const ask = vi.spyOn(city.shaderManager as NonNullable<typeof city.shaderManager>, 'getShaderForMaterial')
      city.applyTileShaders(new Group().add(mesh('sea', 'water_protected', new BoxGeometry(side, 1, side))))
      return ask.mock.calls[0][5]
    }
    expect(await asked('nyc', 1000)).toBe(true)
    expect(await asked('nyc', 800)).toBe(false)
    expect(await asked('paris', 5000)).toBe(false)
  })
})

it('recognises the trees in a file by their names or those of their parents', () => {
  const hidden = [mesh('Tree_12', ''), mesh('a', 'tree_protected'), mesh('b', 'Oak leaf')]
  const nested = mesh('crown', 'generic')
  new Group().add(nested).name = 'Vegetation'
  expect([...hidden, nested].map(isTreeElement)).toEqual([true, true, true, true])
  expect(isTreeElement(mesh('houses', 'generic'))).toBe(false)
})

it('keeps one copy of a landmark that its tile contains twice', () => {
  const names = ['landmark_Tower Bridge', 'landmark_tower_bridge', 'Landmark_tower-bridge_2', 'tower_bridge']
  const root = new Group().add(...names.map((name) => mesh(name, 'generic')))
  removeGLTFDuplicates(root)
  expect(root.children.map(({ name }) => name)).toEqual([names[0], names[2], names[3]])
})
