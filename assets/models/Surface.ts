import type { Vector3 } from 'three'

/** Which bones move a vertex, and by what share. The shares add up to 1. */
export type Bones = Readonly<Record<string, number>>

export interface Vertex {
  at: Vector3
  bones: Bones
  /** Its place in a texture: right, down. */
  uv?: readonly [number, number]
  /** How far along a spine that bends. */
  section?: number
}

/** A mesh while it is being built: nets of vertices, each a part with a skin of its own. */
export class Surface {
  readonly vertices: Vertex[] = []
  readonly triangles: number[] = []

  /**
   * Rows of vertices, each a ring. Seen from outside, rows run up and a ring runs to the right. Neighbours share their
   * vertices, so that the skin looks round however normals are computed.
   */
  rings(rows: number, around: number, vertex: (row: number, step: number) => Vertex): void {
    this.net(rows, around, around, vertex)
  }

  /** The same, open at both sides: one layer, seen from above. */
  sheet(rows: number, across: number, vertex: (row: number, step: number) => Vertex): void {
    this.net(rows, across, across - 1, vertex)
  }

  private net(rows: number, steps: number, quads: number, vertex: (row: number, step: number) => Vertex): void {
    const first = this.vertices.length
    for (let row = 0; row < rows; row++) {
      for (let step = 0; step < steps; step++) this.vertices.push(vertex(row, step))
    }
    for (let row = 0; row < rows - 1; row++) {
      for (let step = 0; step < quads; step++) {
        const [a, b] = [first + row * steps + step, first + row * steps + ((step + 1) % steps)]
        this.triangles.push(a, b, b + steps, a, b + steps, a + steps)
      }
    }
  }

  /** Adds everything of another surface, seen in the mirror: left becomes right. */
  mirror(other: Surface, twin: (bone: string) => string): void {
    const first = this.vertices.length
    for (const vertex of other.vertices) {
      const mirrored = Object.fromEntries(Object.entries(vertex.bones).map(([bone, share]) => [twin(bone), share]))
      this.vertices.push({ ...vertex, at: vertex.at.clone().setX(-vertex.at.x), bones: mirrored })
    }
    for (let i = 0; i < other.triangles.length; i += 3) {
      const [a, b, c] = other.triangles.slice(i, i + 3)
      this.triangles.push(first + a, first + c, first + b)
    }
  }

  add(other: Surface): void {
    const first = this.vertices.length
    this.vertices.push(...other.vertices)
    this.triangles.push(...other.triangles.map((index) => first + index))
  }
}
