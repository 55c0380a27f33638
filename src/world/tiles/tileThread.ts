import type { BufferAttribute, BufferGeometry, InterleavedBufferAttribute } from 'three'
import { VIRTUAL_FOLDER } from '@/core/proceduralTiles'
import { WorkerClient } from '@/core/WorkerClient'
import { trianglesOf } from '@/render/BlockMesh'
import { type DividedTriangles, divideTriangles } from '@/render/divideTriangles'
import type { TileAnswer, TileTask } from './tileWorker'

type TileClient = WorkerClient<TileTask, TileAnswer>

let client: TileClient | null = null
let isRequested = false

/**
 * The worker that serves all games, or null until it has started, and after it has failed. The first call starts it. Old
 * browsers can't run it, and there is none outside a browser.
 */
function getClient(): TileClient | null {
  if (!isRequested && typeof Worker !== 'undefined') {
    isRequested = true
    const worker = new Worker(new URL('./tileWorker.ts', import.meta.url), { type: 'module' })
    const starting: TileClient = new WorkerClient(worker)
    void starting.run({}).then((answer) => {
      if (answer) client = starting
    })
  }
  return client?.isStopped ? null : client
}

/** What is needed of a `Response` to read a file. */
export type FileAnswer = Pick<Response, 'ok' | 'status' | 'url' | 'arrayBuffer'>

/**
 * Requests a file like `fetch`, but in a worker. In the page a file takes up to 2 ms, since it arrives in dozens of
 * pieces.
 */
export async function fetchFile(path: string): Promise<FileAnswer> {
  const thread = getClient()
  if (!thread || path.includes(VIRTUAL_FOLDER)) return fetch(path)
  const url = new URL(path, document.baseURI).href // the worker has another base address
  const file = (await thread.run({ url }))?.file
  return file ? { ...file, url, arrayBuffer: async () => file.bytes } : fetch(path)
}

/** The page divides geometries up to this size itself, in half a millisecond: an answer may take until the next frame. */
const FEW_VERTICES = 20_000

/**
 * Does the work of `divideTriangles` in a worker. The geometry lends its arrays to the worker, since copying them would
 * take a millisecond: until the promise resolves, the geometry is empty.
 */
export async function divideInWorker(geometry: BufferGeometry, edge: number): Promise<DividedTriangles> {
  const triangles = trianglesOf(geometry)
  const { position, normal } = geometry.attributes
  const lists = [position, normal, geometry.index].filter((list) => list != null)
  const thread = triangles.count > FEW_VERTICES && lists.every(canBeLent) ? getClient() : null
  if (!thread) return divideTriangles(triangles, edge)
  const lent = lists.map(({ array }) => array)
  const answer = await thread.run(
    { triangles, edge, lent },
    lent.map(({ buffer }) => buffer),
  )
  if (!answer?.lent) throw new Error('The worker failed. The tile has to be loaded again.')
  answer.lent.forEach((array, i) => {
    Object.assign(lists[i], { array })
  })
  return answer.divided ?? divideTriangles(trianglesOf(geometry), edge)
}

/** Whether no other data lies in the memory of an attribute. */
const canBeLent = (list: BufferAttribute | InterleavedBufferAttribute): list is BufferAttribute =>
  !('data' in list) && list.array.byteLength === list.array.buffer.byteLength
