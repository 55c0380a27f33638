import { Euler, Matrix4, Quaternion, Vector3 } from 'three'

export interface Bone {
  readonly name: string
  readonly parent: string | null
  readonly at: Vector3 // in the bird's own space: +x left, +y up, +z ahead
  readonly axes: Quaternion // the bone's own axes there
}

const X = new Vector3(1, 0, 0)
const Y = new Vector3(0, 1, 0)
const Z = new Vector3(0, 0, 1)
const axes = (x: Vector3, y: Vector3, z: Vector3) =>
  new Quaternion().setFromRotationMatrix(new Matrix4().makeBasis(x, y, z))
const minus = (v: Vector3) => v.clone().negate()

/** The same angle about a bone's own axis does the same on both sides: folds a wing, fans the tail, turns the head. */
const ownAxes = {
  body: new Quaternion(),
  neck: axes(Z, X, Y),
  legs: axes(minus(Z), Y, X),
  wing: axes(X, minus(Y), minus(Z)),
  wingMirrored: axes(X, Y, Z),
  arm: axes(minus(X), minus(Y), Z),
  armMirrored: axes(minus(X), Y, minus(Z)),
  tail: axes(Z, Y, minus(X)),
  tailMirrored: axes(Z, minus(Y), X),
}

const mark = '(mirrored)'
const hasTwin = (bone: string) => !middle.some(([name]) => name === bone)

/** The same bone on the other side; those of body, neck and head are their own twins. */
export function mirroredName(bone: string): string {
  if (bone.endsWith(mark)) return bone.slice(0, -mark.length)
  return hasTwin(bone) ? bone + mark : bone
}

/** Where the bones of the left wing sit; its feathers and its skin are laid along them. */
export const joints = {
  shoulder: new Vector3(1.5, 3.45, 0.9),
  wrist: new Vector3(6.5, 3.7, 2.3),
  hand: new Vector3(10.4, 3.7, 1.2),
}

/** The five outermost primaries turn one by one. */
export const fingers = ['Bone006', 'Bone007', 'Bone008', 'Bone009', 'Bone010'] as const

/** Six feathers a side, from the middle outward. */
export const tailFeathers = ['Bone015', 'Bone019', 'Bone023', 'Bone027', 'Bone031', 'Bone035'] as const

export const tailRoot = new Vector3(0, 2.95, -5.7)

const middle: [name: string, parent: string | null, at: Vector3, axes: Quaternion][] = [
  ['Bone001', null, new Vector3(0, 2.4, -0.5), ownAxes.body],
  ['Bone130', 'Bone001', new Vector3(0, 2.9, 1.7), ownAxes.neck],
  ['Bone131', 'Bone130', new Vector3(0, 3.1, 3.1), ownAxes.neck],
  ['Bone134', 'Bone001', new Vector3(0, 0.95, -2.1), ownAxes.legs],
  ['Bone014', 'Bone001', tailRoot, ownAxes.body],
]

const left: [name: string, parent: string, at: Vector3, kind: 'wing' | 'arm' | 'tail'][] = [
  ['Bone002', 'Bone001', joints.shoulder, 'wing'], // beats up and down
  ['Bone003', 'Bone002', joints.shoulder, 'arm'], // folds the arm; what raises other bones presses it to the body
  ['Bone004', 'Bone003', joints.wrist, 'wing'], // folds the hand
  ...fingers.map((name, i): [string, string, Vector3, 'wing'] => [
    name,
    'Bone004',
    joints.wrist.clone().lerp(joints.hand, 0.5 + i / 8),
    'wing',
  ]),
  ...tailFeathers.map((name, i): [string, string, Vector3, 'tail'] => [
    name,
    'Bone014',
    tailRoot.clone().add(new Vector3(0.06 + i * 0.1, 0, 0)),
    'tail',
  ]),
]

/** Parents before children. The rest pose is the bind pose: wings spread flat, tail closed. */
export const skeleton: readonly Bone[] = [
  ...middle.map(([name, parent, at, axes]) => ({ name, parent, at, axes })),
  ...left.map(([name, parent, at, kind]) => ({ name, parent, at, axes: ownAxes[kind] })),
  ...left.map(([name, parent, at, kind]) => ({
    name: mirroredName(name),
    parent: mirroredName(parent),
    at: at.clone().setX(-at.x),
    axes: ownAxes[`${kind}Mirrored`],
  })),
]

export const boneNamed = (name: string): Bone => skeleton.find((bone) => bone.name === name) as Bone

/** Turns about a bone's own axes, in degrees; missing ones are at rest. */
export type Turns = Readonly<Record<string, readonly [x: number, y: number, z: number]>>

/** A bone's place and turn as its parent sees them, at rest or turned about its own axes. */
export function localTransform(
  bone: Bone,
  turn?: readonly [number, number, number],
): { at: Vector3; turn: Quaternion } {
  const parent = bone.parent === null ? null : boneNamed(bone.parent)
  const seen = parent ? parent.axes.clone().invert() : new Quaternion()
  const at = bone.at
    .clone()
    .sub(parent ? parent.at : new Vector3())
    .applyQuaternion(seen)
  const rest = seen.multiply(bone.axes)
  if (turn) {
    const [x, y, z] = turn.map((degrees) => (degrees * Math.PI) / 180)
    rest.multiply(new Quaternion().setFromEuler(new Euler(x, y, z, 'ZYX')))
  }
  return { at, turn: rest }
}
