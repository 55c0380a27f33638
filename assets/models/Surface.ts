import type { Vector3 } from 'three'

/** The bones that move a vertex, each with its share. The shares add up to 1. */
export type Bones = Readonly<Record<string, number>>

export interface Vertex {
  at: Vector3
  bones: Bones
  /** Position in the texture, 0 to 1: to the right, and down. */
  uv?: readonly [number, number]
  /** Position along the bird's spine, by which a stance bends it. */
  section?: number
}

/** A mesh while it is being built. It consists of grids of vertices that share none with each other. */
export class Surface {
  readonly vertices: Vertex[] = []
  readonly triangles: number[] = []

  /**
   * Adds rows of vertices, each of which is a ring. Seen from outside, rows run up and a ring runs to the right.
   * Neighbouring faces share their vertices, so that the surface looks round however normals are computed.
   */
  rings(rows: number, around: number, vertex: (row: number, step: number) => Vertex): void {
    this.net(rows, around, around, vertex)
  }

  /** Adds rows of vertices that are open at both sides: a single layer, whose face is seen from above. */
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

  /** Adds the mirror image of another surface, with left and right exchanged. `twin` names a bone's counterpart. */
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
