/** Triangles of one mesh, ready for a graphics card or a file. */
export interface Geometry {
  /** 3 numbers for each vertex: metres from the tile's centre, y up. */
  position: Float32Array
  /** 3 numbers for each vertex: a unit vector. */
  normal: Float32Array
  /** 2 numbers for each vertex: texture coordinates. */
  uv: Float32Array
  /**
   * 2 numbers for each vertex of a building: its facade plus its seed, and its roof plus a twentieth of its storeys.
   */
  uv1?: Float32Array
  /** 3 vertex numbers for each triangle, counter-clockwise from the visible side. */
  index: Uint32Array
}

/** Collects triangles. Faces share no vertices, so each has its own normal and texture coordinates. */
export class GeometryAccumulator {
  #position = new Float32Array(3 * 1024)
  #normal = new Float32Array(3 * 1024)
  #uv = new Float32Array(2 * 1024)
  #uv1: Float32Array | null = null
  #index = new Uint32Array(3 * 1024)
  /** Number of vertices so far, which is also the index of the next one. */
  vertexCount = 0
  #indexCount = 0
  #uv1x = 0
  #uv1y = 0

  /** Sets the second texture coordinates of all vertices that are added from now on. */
  setUv1(x: number, y: number): void {
    this.#uv1 ??= new Float32Array(this.#uv.length)
    this.#uv1x = x
    this.#uv1y = y
  }

  addVertex(x: number, y: number, z: number, nx: number, ny: number, nz: number, u: number, v: number): void {
    const i = this.vertexCount++
    if (i * 2 >= this.#uv.length) this.#growVertices()
    const i3 = i * 3
    this.#position[i3] = x
    this.#position[i3 + 1] = y
    this.#position[i3 + 2] = z
    this.#normal[i3] = nx
    this.#normal[i3 + 1] = ny
    this.#normal[i3 + 2] = nz
    this.#uv[i * 2] = u
    this.#uv[i * 2 + 1] = v
    if (this.#uv1) {
      this.#uv1[i * 2] = this.#uv1x
      this.#uv1[i * 2 + 1] = this.#uv1y
    }
  }

  addTriangle(a: number, b: number, c: number): void {
    if (this.#indexCount + 3 > this.#index.length) this.#index = doubled(this.#index)
    this.#index[this.#indexCount++] = a
    this.#index[this.#indexCount++] = b
    this.#index[this.#indexCount++] = c
  }

  /** Returns the collected triangles, or null when there are none. */
  build(): Geometry | null {
    if (!this.#indexCount) return null
    const vertices = this.vertexCount
    return {
      position: this.#position.slice(0, 3 * vertices),
      normal: this.#normal.slice(0, 3 * vertices),
      uv: this.#uv.slice(0, 2 * vertices),
      ...(this.#uv1 && { uv1: this.#uv1.slice(0, 2 * vertices) }),
      index: this.#index.slice(0, this.#indexCount),
    }
  }

  #growVertices(): void {
    this.#position = doubled(this.#position)
    this.#normal = doubled(this.#normal)
    this.#uv = doubled(this.#uv)
    if (this.#uv1) this.#uv1 = doubled(this.#uv1)
  }
}

function doubled<List extends Float32Array | Uint32Array>(list: List): List {
  const larger = new (list.constructor as new (length: number) => List)(2 * list.length)
  larger.set(list)
  return larger
}
