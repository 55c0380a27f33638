import { Group, Mesh, MeshBasicMaterial, PlaneGeometry } from 'three'
import { expect, it } from 'vitest'
import { divideHouses } from './divideHouses'

it('draws pavements before the roads that lie on them', async () => {
  const strip = (height: number, renderOrder: number) => {
    const mesh = new Mesh(new PlaneGeometry().rotateX(-Math.PI / 2).translate(0, height, 0), new MeshBasicMaterial())
    Object.assign(mesh.material.userData, { isSharedCityShader: true, sharedShaderType: 'road' })
    return Object.assign(mesh, { renderOrder })
  }
  const tile = new Group().add(strip(0.25, 100), strip(0.18, 190))
  expect(await divideHouses(tile, async () => true)).toBe(true)
  const [{ geometry }] = tile.children as [Mesh]
  const heights = Array.from(geometry.index?.array ?? [], (corner) => geometry.attributes.position.getY(corner))
  expect(heights.map((height) => Math.round(100 * height))).toEqual([...Array(6).fill(18), ...Array(6).fill(25)])
})
