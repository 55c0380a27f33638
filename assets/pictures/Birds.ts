import { Euler, Matrix4, Quaternion, Vector3 } from 'three'
import { pigeon } from '../models/playerBird'
import { posed } from '../models/posed'
import type { Surface } from '../models/Surface'
import type { Turns } from '../models/skeleton'
import { vertexNormals } from '../models/vertexNormals'
import { beatPose } from '../models/wingBeat'

/** Where a bird flies, and how. */
export interface Perch {
  at: Vector3
  /** Degrees by which the bird flies to the right. */
  turn: number
  /** Degrees by which the bird climbs. */
  climb: number
  /** Degrees by which the bird's right wing points down. */
  bank: number
  size: number
  /** Moment of the bird's wing beat, 0 to 1. */
  moment: number
  /** Turns of bones that replace those of the wing beat. */
  turns?: Turns
}

/** Flying pigeons as triangles, with what is needed to paint them. */
export class Birds {
  readonly corners: number[] = []
  /** Normals of the corners. */
  readonly normals: number[] = []
  readonly #body = pigeon()
  /**
   * Positions of the triangles' corners on a bird at rest, by which it is coloured. All birds have the same triangles
   * in the same order.
   */
  readonly places = this.#body.triangles.flatMap((vertex) => this.#body.vertices[vertex].at.toArray())
  readonly #poses = new Map<number, Surface>()

  add({ at, turn, climb, bank, size, moment, turns }: Perch): void {
    let pose = this.#poses.get(moment)
    if (!pose || turns) pose = posed(this.#body, { ...beatPose(moment).turns, ...turns })
    if (!turns) this.#poses.set(moment, pose)
    const rad = Math.PI / 180
    const direction = new Quaternion().setFromEuler(new Euler(-climb * rad, turn * rad, bank * rad, 'YXZ'))
    const place = new Matrix4().compose(at, direction, new Vector3(size, size, size))
    const positions = new Float32Array(pose.vertices.length * 3)
    const spot = new Vector3()
    for (const [i, vertex] of pose.vertices.entries())
      spot
        .copy(vertex.at)
        .applyMatrix4(place)
        .toArray(positions, 3 * i)
    const normals = vertexNormals(positions, pose.triangles)
    for (const vertex of pose.triangles) {
      for (let i = 0; i < 3; i++) {
        this.corners.push(positions[vertex * 3 + i])
        this.normals.push(normals[vertex * 3 + i])
      }
    }
  }
}
