import { BoxGeometry, BufferGeometry, Float32BufferAttribute, Mesh, ShaderMaterial, Texture } from 'three'
import { expect, it } from 'vitest'
import { groundFogFor } from '../groundFog'
import { normalizeLandmarkName } from '../landmarkNames'
import { applyBuildingSeed, generateSimpleUVs, getMeshSeed, ownCopy } from './meshLook'

it('gives each building a look that depends on its position, and shares the textures', () => {
  const shared = new ShaderMaterial({
    uniforms: { buildingSeed: { value: 0 }, noise: { value: new Texture() } },
    defines: { USE_UV2_SEED: '' },
  })
  const place = (x: number) => {
    const mesh = new Mesh(new BoxGeometry(), ownCopy(shared) as ShaderMaterial)
    mesh.position.set(x, 0, -3)
    mesh.updateWorldMatrix(true, true)
    applyBuildingSeed(mesh, mesh.material)
    return mesh
  }
  const seeds = [0, 1, 2, 3, 0].map((x) => place(x).material.uniforms.buildingSeed.value)
  expect(new Set(seeds).size).toBe(4)
  for (const seed of seeds) expect(seed >= 0 && seed < 1).toBe(true)
  const { material } = place(9)
  expect(material.uniforms.noise.value).toBe(shared.uniforms.noise.value)
  expect(material.defines).toEqual({})
  const compiled = material.version
  applyBuildingSeed(place(9), material)
  expect(material.version).toBe(compiled)
  expect(getMeshSeed(place(4))).toBe(getMeshSeed(place(4)))
})

it('creates texture coordinates where a file has none', () => {
  const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute([250, 10, -40], 3))
  generateSimpleUVs(geometry)
  expect([...geometry.getAttribute('uv').array].map((value) => Math.round(100 * value) / 100)).toEqual([2.5, -0.4])
})

it.each([
  ['Sacré-Cœur', 'sacrecur'],
  ['St Paul’s  Cathedral', 'st_pauls_cathedral'],
  [' Big Ben ', '_big_ben_'],
  ['東京タワー', ''],
  [undefined, ''],
])('normalizes the names of landmarks: %s', (name, plain) => expect(normalizeLandmarkName(name)).toBe(plain))

it('uses the fog settings of high-rises where buildings are tall', () => {
  const look = { topHeightsSample: 2, highRise: { groundFogStrength: 1, groundLevel: -100 } }
  expect(groundFogFor([5, 200, Number.NaN, 180, 10], look)).toEqual({
    representativeHeight: 190,
    blend: 1,
    strength: 1,
    height: 30,
    level: -100,
  })
  expect(groundFogFor([], look)).toMatchObject({ representativeHeight: 0, blend: 0, strength: 0, level: -150 })
  expect(groundFogFor([24.5], { maxProfileHeight: 20 }).blend).toBe(0.5)
})
