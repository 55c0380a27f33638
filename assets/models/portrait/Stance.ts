import { MathUtils, Vector3 } from 'three'
import { mix, smoothstep } from '@/core/maths'
import { middle } from './form'

const X = new Vector3(1, 0, 0)
const Y = new Vector3(0, 1, 0)
const Z = new Vector3(0, 0, 1)

/** Turn of a joint in degrees: nose down, to the bird's left, tilted to its right. */
export type Turn = readonly [nod: number, look: number, tilt: number]

export interface Foot {
  /** Position of the foot in centimetres: outward from the bird's middle, above the ground, and ahead. */
  readonly at: readonly [x: number, y: number, z: number]
  /** Degrees by which the toes point outward. */
  readonly turn: number
  /** 0: on the ground, 1: hanging in the air. */
  readonly lifted: number
}

export interface Stance {
  readonly body: number // degrees by which the nose points down
  readonly neck: Turn
  readonly throat: Turn
  readonly head: Turn
  readonly tail: number // degrees by which the tail is raised
  /** How much wider the neck is than that of a calm bird: 0.1 is a tenth. */
  readonly swell: number
  readonly feet: readonly [left: Foot, right: Foot]
}

/** The parts of the spine that bend, by position along the spine. */
const JOINTS = [
  { part: 'head', from: 11.2, to: 13 },
  { part: 'throat', from: 9.6, to: 12 },
  { part: 'neck', from: 7.4, to: 10.6 },
] as const
const TAIL = { from: 5, to: 2 }
const hips = new Vector3(0, 6.5, 0.5)

/** Moves a point of the bird at rest to where it is in a stance. `section`: the point's position along the spine. */
export function take(stance: Stance, at: Vector3, section: number): Vector3 {
  const swell = 1 + stance.swell * smoothstep(6.5, 9.3, section) * smoothstep(12.6, 10.4, section)
  const spine = middle(section)
  at.sub(spine).multiplyScalar(swell).add(spine)
  for (const { part, from, to } of JOINTS) {
    const share = smoothstep(from, to, section)
    if (share === 0) continue
    const [nod, look, tilt] = stance[part]
    const pivot = middle(mix(from, to, 0.5))
    at.sub(pivot)
    turn(at, Z, tilt * share)
    turn(at, X, nod * share)
    turn(at, Y, look * share)
    at.add(pivot)
  }
  const tail = smoothstep(TAIL.from, TAIL.to, section)
  if (tail > 0) {
    const pivot = middle(4)
    turn(at.sub(pivot), X, stance.tail * tail).add(pivot)
  }
  return turn(at.sub(hips), X, stance.body).add(hips)
}

const turn = (at: Vector3, axis: Vector3, degrees: number) => at.applyAxisAngle(axis, MathUtils.degToRad(degrees))
