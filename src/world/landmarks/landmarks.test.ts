import {
  Bone,
  BoxGeometry,
  type BufferGeometry,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  type ShaderMaterial,
  Skeleton,
  SkinnedMesh,
  Uint16BufferAttribute,
} from 'three'
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { cityManager } from '@/core/CityManager'
import type { StaticModel } from '@/core/cities/types'
import { bakeForcefields } from '../collision/bakeForcefields'
import type { LandmarkMetrics } from '../labels/LabelledPlaces'
import { settle, testCity } from '../testCity'
import { loadLandmarkWalls } from './bakedWalls'
import { bakeSkinned } from './bakeSkinned'
import { LandmarkCatalogue } from './Catalogue'
import type { LandmarkMeshes } from './LandmarkMeshes'

beforeEach(() => void vi.spyOn(console, 'info').mockImplementation(() => {}))
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  cityManager.setCurrentCity('london-abridged')
})

const box = (name: string, width: number, height: number) => {
  const mesh = new Mesh(new BoxGeometry(width, height, width).translate(0, height / 2, 0), new MeshBasicMaterial())
  mesh.name = name
  return mesh
}

async function open(cityId: string, model: () => Group | Promise<Group> = () => new Group().add(box('a', 1, 10))) {
  cityManager.setCurrentCity(cityId)
  const { city } = await testCity()
  const signs = new Map<string, Partial<LandmarkMetrics>>()
  const setLandmarkMeshMetrics = (key: string, metrics: object) => signs.set(key, metrics)
  const labels = { labelContainer: new Group(), setLandmarkMeshMetrics, dispose() {} }
  city.streetLabels = labels as unknown as typeof city.streetLabels
  vi.spyOn(city.loader, 'loadAsync').mockImplementation(async () => ({ scene: await model() }) as unknown as GLTF)
  const landmarks = city.landmarks as LandmarkMeshes
  const show = (tileKey: string, landmark: Object3D) => {
    city.container?.add(new Group().add(landmark).translateX(500))
    city.applyTileShaders(landmark, null, tileKey)
  }
  /** Adds a tile with one landmark. */
  const arrive = (tileKey: string, name: string, height = 90) => {
    const mesh = box(name, 20, height)
    show(tileKey, mesh)
    return mesh
  }
  /** Adds a tile with a landmark of two meshes, and returns these. */
  const arriveInParts = (tileKey: string, name: string) => {
    const landmark = new Group().add(box('nave', 20, 30), box('spire', 5, 90))
    landmark.name = name
    show(tileKey, landmark)
    return landmark.children
  }
  return { city, signs, landmarks, arrive, arriveInParts }
}

it.each([
  ['landmark_way_5013364', 'way/5013364'],
  ['Landmark_Way_5013364_2', 'way/5013364'],
  ['landmark_way_1', null],
  ['building landmark_Sacré-Cœur', 'way/7'],
  ['sacrecur', null],
  ['landmark_東京タワー', null],
])('recognises landmarks by the names of their meshes: %s', (name, reference) => {
  const catalogue = new LandmarkCatalogue({ 'way/5013364': 'Tour Eiffel', 'way/7': 'Sacré-Cœur', 'way/8': '東京' })
  expect(catalogue.referenceOf(name)).toBe(reference)
})

it('shows one golden copy of a landmark that several tiles contain, and another when its tile is removed', async () => {
  const { city, signs, landmarks, arrive } = await open('london')
  city.setSwoopOffset(70)
  const copies = ['a', 'b', 'c'].map((tile) => arrive(tile, 'landmark_relation_1567699'))
  const shown = () => copies.map(({ visible }) => visible)
  expect(shown()).toEqual([true, false, false])
  expect((copies[0].material as unknown as ShaderMaterial).uniforms.landmarkBoost.value).toBe(1)
  expect(signs.get('relation/1567699')).toEqual({ topY: -60, bottomY: -150, anchorX: 500, anchorZ: 0 })
  landmarks.remove('b')
  expect(shown()).toEqual([true, false, false])
  landmarks.remove('a')
  expect(shown()).toEqual([true, false, true])
})

it('shows and hides a landmark with all its parts', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { landmarks, arriveInParts } = await open('paris', () => Promise.reject(new Error('404')))
  const parts = ['a', 'b', 'c'].map((tile) => arriveInParts(tile, 'landmark_way_99300000001'))
  const shown = () => parts.map((copy) => copy.map(({ visible }) => visible))
  const [all, none] = [
    [true, true],
    [false, false],
  ]
  expect(shown()).toEqual([all, none, none])
  landmarks.remove('a')
  expect(shown().slice(1)).toEqual([all, none])

  const tower = arriveInParts('d', 'landmark_way_5013364') // a landmark with a custom model
  expect(tower.map(({ visible }) => visible)).toEqual(none)
  await settle()
  expect(tower.map(({ visible }) => visible)).toEqual(all) // since the model is missing
})

it('replaces a landmark by a single model, and keeps it when the tile is removed', async () => {
  const { city, signs, landmarks, arrive } = await open('paris')
  const tower = arrive('a', 'landmark_way_5013364', 300)
  arrive('b', 'landmark_way_5013364', 300)
  await settle()
  const models = city.container?.children.filter(({ scale }) => scale.x === 20.7) ?? []
  expect(models).toHaveLength(1)
  expect(models[0].position.toArray()).toEqual([500, -150, 0])
  expect(baseColorOf(models[0])).toEqual([0.88, 0.72, 0.45])
  expect(signs.get('way/5013364')).toMatchObject({ topY: -300 + 207, anchorSnug: true })
  landmarks.remove('a')
  const again = arrive('a', 'landmark_way_5013364', 300)
  expect([tower.visible, again.visible]).toEqual([false, false])
  city.dispose()
  expect(models[0].parent).toBeNull()
})

it('shows the landmark itself when its model is missing, and tries again with the next tile', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { landmarks, arrive } = await open('paris', () => Promise.reject(new Error('404')))
  const tower = arrive('a', 'landmark_way_5013364')
  expect(tower.visible).toBe(false)
  await settle()
  expect(tower.visible).toBe(true)
  expect(landmarks.models.replaces('way/5013364')).toBe(false)
})

const GOLD = [0.96, 0.62, 0.06]

function baseColorOf(model: Object3D): number[] {
  const [mesh] = model.children as Mesh<BufferGeometry, ShaderMaterial>[]
  return mesh.material.uniforms.baseColor.value.toArray()
}

it('places statues on the ground at the right height, golden and solid', async () => {
  const { city, landmarks, signs } = await open('london', () => new Group().add(box('bird', 4, 10).translateY(-3)))
  const statue: StaticModel = {
    model: 'bird.glb',
    lat: 51.5,
    lon: -0.1,
    targetHeight: 150,
    liftY: 20,
    brilliantGold: true,
  }
  const solid = {
    ...statue,
    name: 'Bird',
    osmRef: 'custom/Bird',
    collision: { radiusScale: 0.5 },
    signLineDropFrac: 0.1,
  }
  vi.spyOn(cityManager, 'getCurrentConfig').mockReturnValue({
    ...cityManager.getCurrentConfig(),
    staticModels: [statue, solid],
  })
  city.setSwoopOffset(30)
  landmarks.models.loadStaticModels()
  await settle()
  expect(landmarks.models.staticModelGroups.map(baseColorOf)).toEqual([GOLD, GOLD])
  const [[field]] = [...city.forcefields.sections.values()]
  expect(field.yMin).toBeCloseTo(-280)
  expect(field.yMax).toBeCloseTo(-130)
  expect(field.r).toBeCloseTo(15)
  expect([...signs.keys()]).toEqual(['custom/Bird'])
  expect(signs.get('custom/Bird')?.lineMaxDrop).toBeCloseTo(15)
})

it('frees a model that is loaded after the game has ended', async () => {
  let arrive = (_: Group) => {}
  const { city, arrive: tile } = await open('paris', () => new Promise((resolve) => (arrive = resolve)))
  tile('a', 'landmark_way_5013364')
  city.dispose()
  const late = box('late', 1, 1)
  const freed = vi.spyOn(late.geometry, 'dispose')
  arrive(new Group().add(late))
  await settle()
  expect(freed).toHaveBeenCalled()
})

it('freezes a skinned model in its pose', () => {
  const geometry = new BoxGeometry(2, 2, 2)
  const count = geometry.getAttribute('position').count
  geometry.setAttribute('skinIndex', new Uint16BufferAttribute(new Array(4 * count).fill(0), 4))
  geometry.setAttribute('skinWeight', new Float32BufferAttribute(new Array(count).fill([1, 0, 0, 0]).flat(), 4))
  const parts = [0, 1].map(() => {
    const bone = new Bone()
    const mesh = new SkinnedMesh(geometry.clone(), new MeshBasicMaterial())
    mesh.add(bone)
    mesh.bind(new Skeleton([bone]))
    bone.position.y = 7
    return mesh
  })
  const root = new Group().add(...parts)
  root.name = 'statue'
  bakeSkinned(root)
  expect(root.children.map(({ name }) => name)).toEqual(['statue_baked'])
  const baked = (root.children[0] as Mesh).geometry
  baked.computeBoundingBox()
  expect([baked.boundingBox?.min.y, baked.boundingBox?.max.y]).toEqual([6, 8])
  expect(baked.getAttribute('position').count).toBe(2 * count)
})

it('loads the walls of models from the files in an index, and none if the index is invalid', async () => {
  cityManager.setCurrentCity('paris')
  const { city } = await testCity()
  const position = box('', 100, 300).geometry.toNonIndexed().getAttribute('position').array as Float32Array
  const file = await bakeForcefields([{ position }], { x: 5000, z: 5000 }, city.forcefieldConfig)
  const folder = './tiles/paris/optimized/'
  const load = async (keys: string[]) => {
    const files: Record<string, unknown> = {
      [`${folder}landmark_forcefields_index.json`]: { configHash: 'b95ee3c0', keys },
      [`${folder}landmark_tower_forcefields.json`]: file,
    }
    vi.stubGlobal('fetch', async (url: string) =>
      url in files ? Response.json(files[url]) : new Response(null, { status: 404 }),
    )
    await loadLandmarkWalls(city)
    return city.getNearbyBuildingForcefields(5000, 5000, 100).length
  }
  expect(await load(['landmark_tower', 'landmark_missing'])).toBe(4)
  expect(await load(['landmark_tower', '../secret'])).toBe(0)
})
