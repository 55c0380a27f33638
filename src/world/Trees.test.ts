import { Matrix4, MeshBasicMaterial, Quaternion, Vector3 } from 'three'
import { afterEach, expect, it, vi } from 'vitest'
import { type TreeSpot, Trees } from './Trees'

afterEach(() => vi.unstubAllGlobals())

const makeTrees = (limit = 4) => new Trees(new MeshBasicMaterial(), new MeshBasicMaterial(), limit)

it('plants the same trees wherever a tile is loaded, each with its trunk under its crown', () => {
  const spots: TreeSpot[] = Array.from({ length: 400 }, (_, i) => ({
    x: 7.3 * i - 800,
    y: 2,
    z: (i * i) % 1500,
    scale: 1,
  }))
  const placeholder = { x: 0, y: 0, z: 0, scale: 5000 }
  const [first, second] = [makeTrees(), makeTrees()].map((trees) => trees.plant([placeholder, ...spots], -150))
  expect(first?.trunk.count).toBe(400)
  expect(first?.canopy.instanceMatrix.array).toEqual(first?.trunk.instanceMatrix.array)
  expect(second?.trunk.instanceMatrix.array).toEqual(first?.trunk.instanceMatrix.array)

  const [matrix, at, turn, size] = [new Matrix4(), new Vector3(), new Quaternion(), new Vector3()]
  for (const [i, spot] of spots.entries()) {
    first?.trunk.getMatrixAt(i, matrix)
    matrix.decompose(at, turn, size)
    expect(Math.max(Math.abs(at.x - spot.x), Math.abs(at.z - spot.z))).toBeLessThan(0.801)
    expect(at.y).toBe(-148)
    expect(size.y).toBeGreaterThan(0.2624)
    expect(size.y).toBeLessThan(0.6563)
  }
  expect(makeTrees().plant([placeholder], 0)).toBeNull()
})

it('reads a tile’s file once while it is remembered, and takes a bad one for a tile without trees', async () => {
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

  const trees = makeTrees()
  read.mockClear()
  for (const url of ['a', 'b', 'c', 'd', 'a', 'e', 'a', 'b']) await trees.load(url)
  expect(read.mock.calls.map(([url]) => url)).toEqual(['a', 'b', 'c', 'd', 'e', 'b']) // `b` was the oldest
})
