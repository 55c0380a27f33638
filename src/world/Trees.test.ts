import { gzipSync } from 'node:zlib'
import { type InstancedMesh, Matrix4, MeshBasicMaterial, PerspectiveCamera, Quaternion, Vector3 } from 'three'
import { afterEach, expect, it, vi } from 'vitest'
import type { InSight } from './InSight'
import { type TreeSpot, Trees } from './Trees'

afterEach(() => vi.unstubAllGlobals())

const makeTrees = (limit = 4) => new Trees(new MeshBasicMaterial(), new MeshBasicMaterial(), limit)

const middle = { x: 3000, z: 4500 }

/** Trees on a grid that covers a whole tile, `step` metres apart. */
const forest = (step: number): TreeSpot[] =>
  Array.from({ length: (1500 / step) ** 2 }, (_, i) => ({
    x: step * (i % (1500 / step)) - 740,
    y: 2,
    z: step * Math.floor(i / (1500 / step)) - 740,
    scale: 1,
  }))

it('plants the same trees each time a tile is loaded', () => {
  const placeholder = { x: 0, y: 0, z: 0, scale: 5000 }
  const [first, second] = [makeTrees(), makeTrees()].map((trees) =>
    trees.plant([placeholder, ...forest(100)], middle, -150),
  )
  expect(first).toEqual(second)
  expect(first.singles.reduce((sum, { matrices }) => sum + matrices.length / 16, 0)).toBe(225)

  const [matrix, at, turn, size] = [new Matrix4(), new Vector3(), new Quaternion(), new Vector3()]
  for (const { bounds, matrices } of first.singles) {
    for (let i = 0; i < matrices.length; i += 16) {
      matrix.fromArray(matrices, i).decompose(at, turn, size)
      const [dx, dz] = [at.x - middle.x + 740, at.z - middle.z + 740].map(
        (along) => along - 100 * Math.round(along / 100),
      )
      expect(Math.max(Math.abs(dx), Math.abs(dz))).toBeLessThan(0.801)
      expect(at.y).toBe(-148)
      expect(size.y).toBeGreaterThan(0.2624)
      expect(size.y).toBeLessThan(0.6563)
      expect(bounds.containsPoint(at.setY(at.y + 24 * size.y))).toBe(true) // the tip of the tallest crown
    }
  }
  expect(makeTrees().plant([placeholder], middle, 0)).toEqual({ singles: [], clumps: [] })
})

it('draws only the trees that the camera sees, and trunks only nearby', () => {
  const trees = makeTrees()
  const grove = trees.plant(forest(20), middle, 0)
  const [singles] = trees.container.children as InSight[]
  const [trunks, canopies, , ...distant] = singles.children as InstancedMesh[]
  const shown = (meshes: InstancedMesh[]) => meshes.reduce((sum, mesh) => sum + (mesh.visible ? mesh.count : 0), 0)
  const look = (x: number, z: number, towards: number) => {
    const camera = new PerspectiveCamera(60, 1, 1, 5000)
    camera.position.set(x, 50, z)
    camera.lookAt(x, 50, towards)
    camera.updateMatrixWorld()
    singles.update(camera)
    expect(canopies.count).toBe(trunks.count)
    return [shown([canopies]), shown(distant)]
  }
  expect(look(middle.x, middle.z + 800, 9000)).toEqual([0, 0]) // the trees are behind the camera
  expect(singles.children.some(({ visible }) => visible)).toBe(false) // empty meshes would cost time in each frame
  const [near, far] = look(middle.x, middle.z + 800, 0)
  expect(near).toBeGreaterThan(500)
  expect(far).toBeGreaterThan(500)
  expect(near + far).toBeLessThan(4500) // of 5625
  expect(look(middle.x, middle.z + 3000, 0)).toEqual([0, 5625])

  trees.remove(grove)
  expect(look(middle.x, middle.z + 3000, 0)).toEqual([0, 0])
})

it('loads each file once while it is cached, and treats an invalid file as a tile without trees', async () => {
  const answers: Record<string, () => Response> = {
    missing: () => new Response('', { status: 404 }),
    page: () => new Response('<!doctype html>'),
    record: () => Response.json({ trees: 3 }),
  }
  const read = vi.fn(async (url: string) => {
    if (url === 'offline') throw new TypeError('Failed to fetch')
    return answers[url]?.() ?? Response.json([{ x: 1, y: 0, z: 1, scale: 1 }])
  })
  vi.stubGlobal('fetch', read)
  const bad = makeTrees()
  for (const url of [...Object.keys(answers), 'offline']) expect(await bad.load(url)).toEqual([])
  answers.packed = () => new Response(gzipSync('[{ "x": 5, "y": 0.5, "z": -3, "scale": 2 }]'))
  expect(await bad.load('packed')).toEqual([{ x: 5, y: 0.5, z: -3, scale: 2, clump: 0 }])

  const trees = makeTrees()
  read.mockClear()
  for (const url of ['a', 'b', 'c', 'd', 'a', 'e', 'a', 'b']) await trees.load(url)
  expect(read.mock.calls.map(([url]) => url)).toEqual(['a', 'b', 'c', 'd', 'e', 'b']) // `b` was the least recently used
})
