import { BoxGeometry } from 'three'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { trianglesOf } from '@/render/BlockMesh'
import { type DividedTriangles, divideTriangles } from '@/render/divideTriangles'

type Listener = (event: { data: unknown }) => unknown

/** Runs the worker's code in the test. As in a browser, both sides get copies, and lose what they transfer. */
const worker = { onmessage: null as Listener | null, tasks: 0, fault: '' }

class TestWorker {
  onmessage: Listener = () => {}
  onerror = (_: { message: string }) => {}
  terminate() {}

  constructor() {
    vi.stubGlobal('self', worker)
    vi.stubGlobal('postMessage', (answer: unknown, options: StructuredSerializeOptions) =>
      this.onmessage({ data: structuredClone(answer, options) }),
    )
  }

  async postMessage(task: unknown, transfer: Transferable[]) {
    worker.tasks++
    const data = structuredClone(task, { transfer })
    await import('./tileWorker')
    if (worker.fault === 'crash') return this.onerror({ message: 'out of memory' })
    if (worker.fault === 'task fails') Object.assign(data as object, { triangles: null })
    worker.onmessage?.({ data })
  }
}

/** The numbers of a list as one text, since arrays of this size take a second to compare. */
const textOf = (list: { array: ArrayLike<number> } | null) => String(list?.array)
const summaryOf = ({ index, normals, blocks }: DividedTriangles) => [String(index), String(normals), blocks]

beforeEach(() => {
  vi.resetModules()
  Object.assign(worker, { tasks: 0, fault: '' })
  vi.stubGlobal('Worker', TestWorker)
  vi.stubGlobal('document', { baseURI: 'https://pigeons.example/game/' })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

it('divides triangles as the page would, and returns the arrays that the geometry has lent', async () => {
  const { divideInWorker } = await import('./tileThread')
  const lent = new BoxGeometry(50, 20, 50, 100, 1, 100)
  const same = lent.clone()
  const expected = summaryOf(divideTriangles(trianglesOf(same), 10))
  expect(summaryOf(await divideInWorker(lent, 10))).toEqual(expected) // in the page, while the worker starts
  await vi.waitFor(async () => {
    await divideInWorker(same.clone(), 10)
    expect(worker.tasks).toBeGreaterThan(1)
  })
  expect(summaryOf(await divideInWorker(lent, 10))).toEqual(expected)
  expect(textOf(lent.attributes.position)).toBe(textOf(same.attributes.position))
  expect(textOf(lent.index)).toBe(textOf(same.index))
})

it('leaves the work to the page when the worker fails', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { divideInWorker } = await import('./tileThread')
  const houses = new BoxGeometry(50, 20, 50, 100, 1, 100)
  const expected = summaryOf(divideTriangles(trianglesOf(houses), 10))
  await vi.waitFor(async () => {
    await divideInWorker(houses.clone(), 10)
    expect(worker.tasks).toBeGreaterThan(1)
  })
  worker.fault = 'task fails'
  expect(summaryOf(await divideInWorker(houses, 10))).toEqual(expected)
  worker.fault = 'crash'
  await expect(divideInWorker(houses.clone(), 10)).rejects.toThrow('The tile has to be loaded again')
  expect(summaryOf(await divideInWorker(houses, 10))).toEqual(expected)
})

it('reads files like fetch, and lets the page try again if the worker can’t reach the server', async () => {
  const { fetchFile } = await import('./tileThread')
  const asked: string[] = []
  vi.stubGlobal('fetch', async (url: string) => {
    asked.push(url)
    if (url.includes('blocked')) throw new TypeError('Failed to fetch')
    return new Response(url.includes('missing') ? 'No such file' : '[1]', {
      status: url.includes('missing') ? 404 : 200,
    })
  })
  await vi.waitFor(async () => {
    const answer = await fetchFile('./tiles/here.json')
    expect(new TextDecoder().decode(await answer.arrayBuffer())).toBe('[1]')
    expect(asked.at(-1)).toBe('https://pigeons.example/game/tiles/here.json')
  })
  expect(await fetchFile('./tiles/missing.json')).toMatchObject({ ok: false, status: 404 })
  await expect(fetchFile('./tiles/blocked.json')).rejects.toThrow('Failed to fetch')
  expect(asked.at(-1)).toBe('./tiles/blocked.json')
  await fetchFile('__proc__/streets/14_2000_5680.json')
  expect(asked.at(-1)).toBe('__proc__/streets/14_2000_5680.json')
})
