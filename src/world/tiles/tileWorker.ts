import type { TypedArray } from 'three'
import { readBytes } from '@/core/readText'
import { type DividedTriangles, divideTriangles, type Triangles } from '@/render/divideTriangles'

/**
 * Work for the worker: to read a file, or to divide triangles into blocks, `edge` wide. `lent` lists the arrays of the
 * triangles, which the worker returns. An empty task only shows whether the worker has started.
 */
export type TileTask =
  { url: string } | { triangles: Triangles; edge: number; lent: TypedArray[] } | Record<string, never>

/** The answer to the task with the same id. If the task failed, it contains no result, but the lent arrays. */
export interface TileAnswer {
  id: number
  file?: { ok: boolean; status: number; bytes: ArrayBuffer }
  divided?: DividedTriangles
  lent?: TypedArray[]
}

self.onmessage = async ({ data }: MessageEvent<TileTask & { id: number }>) => {
  const { id } = data
  try {
    if ('url' in data) {
      const answer = await fetch(data.url)
      const bytes = await readBytes(answer)
      send({ id, file: { ok: answer.ok, status: answer.status, bytes } }, [bytes])
    } else if ('triangles' in data) {
      const { triangles, edge, lent } = data
      const divided = divideTriangles(triangles, edge)
      const arrays = [...lent, divided.index, ...(divided.normals ? [divided.normals] : [])]
      send(
        { id, divided, lent },
        arrays.map(({ buffer }) => buffer),
      )
    } else send({ id })
  } catch {
    const lent = 'lent' in data ? data.lent : []
    send(
      { id, lent },
      lent.map(({ buffer }) => buffer),
    )
  }
}

function send(answer: TileAnswer, transfer: Transferable[] = []): void {
  postMessage(answer, { transfer })
}
