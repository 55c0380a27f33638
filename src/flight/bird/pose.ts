import { MathUtils, type Object3D, type Quaternion } from 'three'

const { damp, degToRad, smoothstep } = MathUtils

/** Settings of the pose. Angles are radians, speeds units per second. */
export const defaultPose = {
  sweepMax: 0.35, // extra fold of the wings at full sweep
  sweepStart: 46, // speed from which a glide sweeps the wings back
  sweepEnd: 74, // speed of the full sweep; from 6 below it on the wings flutter
  headCounterRoll: 0.5, // share of the body's roll that neck and head undo
  headTurnYaw: 0.3, // turn of the head at full steering
  headLookYaw: 0.15, // turn of the head when the player looks fully to one side
  bankInnerFold: 0.1, // extra fold of the inner wing at full bank
  brakeTailFan: 0.45,
  brakeTailDown: 0.4,
  brakeLegDrop: 0.9,
  flutterAmp: 0.035,
}

/** How strongly each part of the pose shows, 0..1. */
interface PoseBlends {
  _wingSweepBlend: number
  _brakeFlareBlend: number
  _flutterBlend: number
}

interface Glide {
  pose: typeof defaultPose
  _glideAmount: number
  _rollTuckBlend: number
  _swoopPitch: number
}

/**
 * Eases the parts of the pose. Fast glides sweep the wings back and, like dives, make them flutter; braking spreads the
 * tail.
 */
export function easePose(bird: PoseBlends & Glide, speed: number, braking: boolean, dt: number): void {
  const { sweepStart, sweepEnd } = bird.pose
  const gliding = bird._glideAmount > 0.5
  const sweep = smoothstep(speed, sweepStart, sweepEnd) * bird._glideAmount * (1 - bird._rollTuckBlend)
  const flutter = gliding && (bird._swoopPitch > 0.35 || speed > sweepEnd - 6) ? 1 : 0
  bird._wingSweepBlend = damp(bird._wingSweepBlend, sweep, 3, dt)
  bird._brakeFlareBlend = damp(bird._brakeFlareBlend, braking ? 1 : 0, braking ? 5 : 2.5, dt)
  bird._flutterBlend = damp(bird._flutterBlend, flutter, 4, dt)
}

interface PosedBone {
  readonly node: Object3D
  readonly clip: Quaternion // rotation that the wing-beat clip gave the bone
}

/** The bones that the pose turns. A model may lack any of them. */
export interface BirdBones {
  readonly all: readonly PosedBone[]
  readonly left: { readonly shoulder?: Object3D; readonly elbow?: Object3D }
  readonly right: { readonly shoulder?: Object3D; readonly elbow?: Object3D }
  readonly neck?: Object3D
  readonly head?: Object3D
  readonly legs?: Object3D
  readonly leftTail: readonly Object3D[]
  readonly rightTail: readonly Object3D[]
}

const tailBones = ['Bone015', 'Bone019', 'Bone023', 'Bone027', 'Bone031', 'Bone035']

export function findBirdBones(model: Object3D): BirdBones {
  const all: PosedBone[] = []
  const find = (name: string): Object3D | undefined => {
    const node = model.getObjectByName(name)
    if (node) all.push({ node, clip: node.quaternion.clone() })
    return node
  }
  const findAll = (names: string[]) => names.map(find).filter((node) => node !== undefined)
  return {
    all,
    left: { shoulder: find('Bone003'), elbow: find('Bone004') },
    right: { shoulder: find('Bone003(mirrored)'), elbow: find('Bone004(mirrored)') },
    neck: find('Bone130'),
    head: find('Bone131'),
    legs: find('Bone134'),
    leftTail: findAll(tailBones),
    rightTail: findAll(tailBones.map((name) => `${name}(mirrored)`)),
  }
}

/**
 * Takes the pose off the bones again. Call it before every mixer update: the mixer writes only bones whose value in the
 * clip has changed, and on the others the pose would add up.
 */
export function releasePose({ all }: BirdBones): void {
  for (const { node, clip } of all) node.quaternion.copy(clip)
}

interface PosedBird extends PoseBlends, Pick<Glide, 'pose' | '_rollTuckBlend'> {
  bankAmount: number // left wing down is negative
  tiltAmount: number
  rotationMomentum: number // smoothed steering, -1..1
  _flutterTime: number // clock of the flutter, s
  steering: { maxBankAngleDeg: number }
  tricks: { rollFoldAmount: number }
  modelVisual: { tiltScale: number }
}

/**
 * Lays the pose over what the clip has just written. Every turn is about a bone's own axis. `look`: how far the player
 * looks to the right, -1..1.
 */
export function poseBird(bird: PosedBird, bones: BirdBones, look: number, dt: number): void {
  for (const { node, clip } of bones.all) clip.copy(node.quaternion)
  const tuck = bird._rollTuckBlend * bird.tricks.rollFoldAmount
  const loose = 1 - tuck
  foldWings(bird, bones, tuck, dt)
  if (loose > 0.01) turnHead(bird, bones, look, loose)
  const brake = bird._brakeFlareBlend * loose
  if (brake > 0.01) spreadTail(bird, bones, brake)
}

const mostFold = 1.25

function foldWings(bird: PosedBird, { left, right }: BirdBones, tuck: number, dt: number): void {
  const { pose, bankAmount } = bird
  const bank = Math.min(Math.abs(bankAmount) / degToRad(bird.steering.maxBankAngleDeg), 1)
  const innerFold = pose.bankInnerFold * bank * (1 - tuck)
  const shared = Math.min(tuck + bird._wingSweepBlend * pose.sweepMax, mostFold)
  bird._flutterTime += dt
  const beat = 2 * Math.PI * 9 * bird._flutterTime
  const flutter = bird._flutterBlend * pose.flutterAmp
  foldWing(left, shared, bankAmount < 0 ? innerFold : 0, Math.sin(beat) * flutter)
  foldWing(right, shared, bankAmount > 0 ? innerFold : 0, Math.sin(beat + 1.9) * flutter)
}

function foldWing({ shoulder, elbow }: BirdBones['left'], shared: number, inner: number, flutter: number): void {
  const fold = Math.min(shared + inner, mostFold)
  if (fold <= 0.001 && Math.abs(flutter) <= 0.0001) return
  shoulder?.rotateY(-0.9 * fold).rotateZ(-0.3 * shared)
  elbow?.rotateY(-1.2 * fold + flutter)
}

/** Keeps the head level while the body rolls, and turns it where the bird goes. */
function turnHead(bird: PosedBird, { neck, head }: BirdBones, look: number, loose: number): void {
  const { headCounterRoll, headTurnYaw, headLookYaw } = bird.pose
  const roll = -(bird.tiltAmount * bird.modelVisual.tiltScale + bird.bankAmount) * headCounterRoll * loose
  const yaw = (bird.rotationMomentum * headTurnYaw - look * headLookYaw) * loose
  neck?.rotateX(0.6 * roll).rotateZ(0.6 * yaw)
  head?.rotateX(0.4 * roll).rotateZ(0.4 * yaw)
}

function spreadTail({ pose }: PosedBird, { leftTail, rightTail, legs }: BirdBones, brake: number): void {
  for (const feather of leftTail) feather.rotateY(-pose.brakeTailFan * brake).rotateZ(pose.brakeTailDown * brake)
  for (const feather of rightTail) feather.rotateY(-pose.brakeTailFan * brake).rotateZ(-pose.brakeTailDown * brake)
  legs?.rotateZ(-pose.brakeLegDrop * brake)
}
