import type { TypedArray } from 'three'

/** Numbers of each vertex, such as its position. Those of a vertex begin at `offset + stride * vertex`. */
export interface VertexNumbers {
  readonly array: TypedArray
  readonly stride: number
  readonly offset: number
}

/** The triangles of a mesh. They can be sent to a worker. */
export interface Triangles {
  readonly positions: VertexNumbers
  readonly normals: VertexNumbers | null
  /** Number of vertices. */
  readonly count: number
  /** The three vertices of each triangle. Null if they simply follow one another. */
  readonly index: TypedArray | null
}

/** Part of an index that contains the triangles of one square of ground, and the box around them. */
export interface TriangleBlock {
  readonly start: number
  readonly count: number
  readonly min: [x: number, y: number, z: number]
  readonly max: [x: number, y: number, z: number]
}

export interface DividedTriangles {
  /** The old index, sorted by block. */
  readonly index: Uint16Array<ArrayBuffer> | Uint32Array<ArrayBuffer>
  /** The normals with eight bits per component, enough for walls and roofs. A fourth byte only fills the word. */
  readonly normals: Int8Array<ArrayBuffer> | null
  readonly blocks: readonly TriangleBlock[]
}

/**
 * Sorts triangles by squares of ground, `edge` wide, in which their first corner lies. A tile has 100,000 vertices, so
 * this takes several milliseconds.
 */
export function divideTriangles({ positions, normals, count, index }: Triangles, edge: number): DividedTriangles {
  const corners = index ?? Uint32Array.from({ length: count }, (_, i) => i)
  const sorted = new (count < 65_536 ? Uint16Array : Uint32Array)(corners.length)
  const blocks = sortByBlock(corners, positions, edge, sorted)
  return {
    index: sorted,
    normals: normals && shrinkNormals(normals, count),
    blocks: blocks.map((block) => ({ ...block, ...measure(sorted, positions, block) })),
  }
}

/** Writes `corners` to `sorted`, block by block, and returns the range of each block. */
function sortByBlock(
  corners: ArrayLike<number>,
  { array, stride, offset }: VertexNumbers,
  edge: number,
  sorted: Uint16Array | Uint32Array,
): { start: number; count: number }[] {
  const squares = new Map<number, number>() // the number of each square, in order of appearance
  const counts: number[] = []
  const squareOf = new Uint16Array(corners.length / 3)
  let place = Number.NaN
  let square = 0
  for (let t = 0; t < squareOf.length; t++) {
    const first = offset + stride * corners[3 * t]
    const own = 4096 * Math.floor(array[first] / edge) + Math.floor(array[first + 2] / edge)
    if (own !== place) {
      place = own
      square = squares.get(place) ?? counts.push(0) - 1
      squares.set(place, square)
    }
    squareOf[t] = square
    counts[square] += 3
  }
  let end = 0
  const blocks = counts.map((count) => {
    end += count
    return { start: end - count, count }
  })
  const next = Uint32Array.from(blocks, ({ start }) => start)
  for (let t = 0, i = 0; t < squareOf.length; t++) {
    const square = squareOf[t]
    for (const end = i + 3; i < end; i++) sorted[next[square]++] = corners[i]
  }
  return blocks
}

function measure(
  corners: ArrayLike<number>,
  { array, stride, offset }: VertexNumbers,
  { start, count }: { start: number; count: number },
): Pick<TriangleBlock, 'min' | 'max'> {
  let [minX, minY, minZ] = [Infinity, Infinity, Infinity]
  let [maxX, maxY, maxZ] = [-Infinity, -Infinity, -Infinity]
  for (let i = start; i < start + count; i++) {
    const at = offset + stride * corners[i]
    const x = array[at]
    const y = array[at + 1]
    const z = array[at + 2]
    if (x < minX) minX = x
    if (y < minY) minY = y
    if (z < minZ) minZ = z
    if (x > maxX) maxX = x
    if (y > maxY) maxY = y
    if (z > maxZ) maxZ = z
  }
  return { min: [minX, minY, minZ], max: [maxX, maxY, maxZ] }
}

function shrinkNormals({ array, stride, offset }: VertexNumbers, count: number): Int8Array<ArrayBuffer> {
  const bytes = new Int8Array(4 * count)
  for (let i = 0, from = offset; i < bytes.length; i += 4, from += stride) {
    bytes[i] = toByte(array[from])
    bytes[i + 1] = toByte(array[from + 1])
    bytes[i + 2] = toByte(array[from + 2])
  }
  return bytes
}

/** Converts a number from -1 to 1 to a signed byte. `Math.round` would take ten times as long. */
const toByte = (share: number) => ((127 * share + 127.5) | 0) - 127
