import { type Material, Mesh, type Object3D, type ShaderMaterial } from 'three'
import { expect, it, vi } from 'vitest'
import { testCity } from '../testCity'

const valuesOf = (material?: Material) => (material as ShaderMaterial).uniforms
const uniformsOf = (object?: Object3D | null) => valuesOf((object as Mesh).material as Material)

async function cityWithTile() {
  const { city, draw } = await testCity()
  city.createGridSection(5, 5)
  await draw()
  const section = city.gridSections.get('5,5')
  const named = (name: string) => {
    let found: Object3D | null = null
    section?.container.traverse((mesh) => {
      if (mesh instanceof Mesh && mesh.userData.cityMaterialType === name) found = mesh
    })
    return uniformsOf(found)
  }
  return { city, draw, section, named }
}

it('tunes existing and new surfaces', async () => {
  const { city, named } = await cityWithTile()
  const values = { color: '#336699', fresnelStrength: 0, fresnelPower: '7' }
  city.setShaderOverrides({ water: values, tree: { barkColor: '#abc' }, terrain: { coolGreen: '#ff0000' } })
  values.color = '#000000' // the city has its own copy

  const { waterColor, fresnelStrength, fresnelPower } = named('water')
  expect(waterColor.value.toArray()).toEqual([0.2, 0.4, 0.6])
  expect(fresnelStrength.value).toBe(0)
  expect(fresnelPower.value).toBe(2.5) // text is ignored
  expect(valuesOf(city.trees?.trunkMaterial).barkColor.value.toArray()).toEqual([0, 10 / 255, 188 / 255])

  city.applyShaderOverrideForCategory('road', { headlightSpacing: 99 })
  expect(named('road').headlightSpacing.value).toBe(99)
  expect(uniformsOf(city.ground?.mesh).terrainCoolGreen.value.toArray()).toEqual([1, 0, 0])

  city.setShaderOverrides(null)
  expect(named('road').headlightSpacing.value).toBe(99)
  expect(valuesOf(city.shaderManager?.createTerrainShader()).terrainCoolGreen.value.r).toBeLessThan(1)
  vi.unstubAllGlobals()
})

it('changes the distance at which everything fades into the fog, or switches the fade off', async () => {
  const { city, named } = await cityWithTile()
  const all = () =>
    [named('building'), named('road'), uniformsOf(city.ground?.mesh), valuesOf(city.trees?.canopyMaterial)].map(
      ({ farFadeStart, farFadeEnd }) => [farFadeStart.value, farFadeEnd.value],
    )
  city.setFarFade(false, 100, 200)
  expect(all()).toEqual(Array(4).fill([99_999, 99_999]))
  city.setFarFade(true, 100, 200)
  expect(all()).toEqual(Array(4).fill([100, 200]))
  vi.unstubAllGlobals()
})
