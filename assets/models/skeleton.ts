import { Euler, Matrix4, Quaternion, Vector3 } from 'three'

export interface Bone {
  readonly name: string
  readonly node: string // name of its node in the file, by which the game finds it
  readonly parent: string | null
  readonly at: Vector3 // in the bird's own space: +x left, +y up, +z ahead
  readonly axes: Quaternion // the bone's own axes in the bird's space
}

const X = new Vector3(1, 0, 0)
const Y = new Vector3(0, 1, 0)
const Z = new Vector3(0, 0, 1)
const minus = (v: Vector3) => v.clone().negate()
const axes = (x: Vector3, y: Vector3, z: Vector3) =>
  new Quaternion().setFromRotationMatrix(new Matrix4().makeBasis(x, y, z))

/**
 * Axes of an arm bone. The third one points from the shoulder to where the wing's tip lies in a full fold. So a small
 * turn about it, which raises other bones, presses the wrist to the flank and leaves the tip above the tail.
 */
function armAxes(side: 1 | -1): Quaternion {
  const third = new Vector3(-0.68, 0, 0.73 * side).normalize()
  const second = new Vector3(0, -side, 0)
  return axes(second.clone().cross(third), second, third)
}

/**
 * Axes of the bones on the left and on the right. They mirror each other, so that the same angle folds both wings, or
 * fans both halves of the tail.
 */
const ownAxes = {
  body: [axes(X, Y, Z), axes(X, Y, Z)],
  neck: [axes(Z, X, Y), axes(Z, X, Y)],
  legs: [axes(minus(Z), Y, X), axes(minus(Z), Y, X)],
  wing: [axes(X, minus(Y), minus(Z)), axes(X, Y, Z)],
  arm: [armAxes(1), armAxes(-1)],
  tail: [axes(Z, Y, minus(X)), axes(Z, minus(Y), X)],
}

/** The joints of the left wing. Its feathers and its skin are laid along them. */
export const joints = {
  shoulder: new Vector3(1.5, 3.45, 0.9),
  wrist: new Vector3(6.5, 3.7, 2.3),
  hand: new Vector3(10.4, 3.7, 1.2),
}
export const tailRoot = new Vector3(0, 2.95, -5.7)

/** Bones of the five outermost primaries, each of which turns by itself. */
export const fingers = [1, 2, 3, 4, 5].map((i) => `finger${i}`)
/** Bones of the six tail feathers on one side, from the middle outward. */
export const tailFeathers = [1, 2, 3, 4, 5, 6].map((i) => `tailFeather${i}`)

type Row = [name: string, node: string, parent: string | null, at: Vector3, axes: keyof typeof ownAxes]

const middle: Row[] = [
  ['body', 'Bone001', null, new Vector3(0, 2.4, -0.5), 'body'],
  ['neck', 'Bone130', 'body', new Vector3(0, 2.9, 1.7), 'neck'],
  ['head', 'Bone131', 'neck', new Vector3(0, 3.1, 3.1), 'neck'],
  ['legs', 'Bone134', 'body', new Vector3(0, 0.95, -2.1), 'legs'],
  ['tail', 'Bone014', 'body', tailRoot, 'body'],
]

const left: Row[] = [
  ['wing', 'Bone002', 'body', joints.shoulder, 'wing'], // turns when the wing beats
  ['arm', 'Bone003', 'wing', joints.shoulder, 'arm'], // turns back when the wing folds
  ['hand', 'Bone004', 'arm', joints.wrist, 'wing'], // turns the outer half back when the wing folds
  ...fingers.map((name, i): Row => {
    const at = joints.wrist.clone().lerp(joints.hand, 0.5 + i / 8)
    return [name, `Bone${String(i + 6).padStart(3, '0')}`, 'hand', at, 'wing']
  }),
  ...tailFeathers.map((name, i): Row => {
    const at = tailRoot.clone().add(new Vector3(0.06 + i * 0.1, 0, 0))
    return [name, `Bone${String(4 * i + 15).padStart(3, '0')}`, 'tail', at, 'tail']
  }),
]

const mark = '(mirrored)'

/** Name of a bone's counterpart on the other side. Bones in the middle are their own. */
export function mirrored(bone: string): string {
  if (bone.endsWith(mark)) return bone.slice(0, -mark.length)
  return middle.some(([name]) => name === bone) ? bone : bone + mark
}

/** All bones, parents before their children. At rest the wings are spread flat and the tail is closed. */
export const skeleton: readonly Bone[] = [
  ...[...middle, ...left].map(([name, node, parent, at, axes]) => ({ name, node, parent, at, axes: ownAxes[axes][0] })),
  ...left.map(([name, node, parent, at, axes]) => ({
    name: mirrored(name),
    node: node + mark,
    parent: parent && mirrored(parent),
    at: at.clone().setX(-at.x),
    axes: ownAxes[axes][1],
  })),
]

/** Degrees by which bones turn about their own axes. Bones that aren't listed are at rest. */
export type Turns = Readonly<Record<string, readonly [x: number, y: number, z: number]>>

/** Position and rotation of a bone relative to its parent. */
export function localTransform(bone: Bone, turns: Turns = {}): { at: Vector3; turn: Quaternion } {
  const parent = skeleton.find(({ name }) => name === bone.parent)
  const seen = parent ? parent.axes.clone().invert() : new Quaternion()
  const at = bone.at.clone()
  if (parent) at.sub(parent.at).applyQuaternion(seen)
  const [x, y, z] = (turns[bone.name] ?? [0, 0, 0]).map((degrees) => (degrees * Math.PI) / 180)
  const own = new Quaternion().setFromEuler(new Euler(x, y, z, 'ZYX'))
  return { at, turn: seen.multiply(bone.axes).multiply(own) }
}
