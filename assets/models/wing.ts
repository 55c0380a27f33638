import { Vector2, Vector3 } from 'three'
import { mix, smoothstep, through } from './curve'
import { blade, type Feather } from './feather'
import { fitShares } from './fitShares'
import type { Bones, Surface } from './Surface'
import { fingers, joints } from './skeleton'

/**
 * The left wing, spread flat as it is bound to its bones. Its plan is drawn from above in (x, z): +x to the tip, +z ahead.
 * Every feather knows where it points when the wing is spread and when it is folded; `fold` 0 to 1 moves between them.
 */
const flat = ({ x, z }: Vector3) => new Vector2(x, z)
const shoulder = flat(joints.shoulder)
const wrist = flat(joints.wrist)
const hand = flat(joints.hand)

/** How far arm and hand turn back in a full fold; the hand's turn includes the arm's. */
const fullFold = { arm: 0.9, hand: 2.1 }

/** Backward about the upright axis. */
const turnBack = (point: Vector2, pivot: Vector2, angle: number) => point.clone().rotateAround(pivot, -angle)

const armMoves = (point: Vector2, fold: number) => turnBack(point, shoulder, fullFold.arm * fold)
const handMoves = (point: Vector2, fold: number) =>
  turnBack(point, wrist, fullFold.hand * fold)
    .add(armMoves(wrist, fold))
    .sub(wrist)

/** A place on the leading line: 0 at the shoulder, 1 at the wrist, 2 at the end of the hand. */
const onLine = (s: number) => (s < 1 ? shoulder.clone().lerp(wrist, s) : wrist.clone().lerp(hand, s - 1))
const lineMoves = (s: number, fold: number) => (s < 1 ? armMoves : handMoves)(onLine(s), fold)

/** Height of the leading line, and how the wing's skin falls behind it: the camber. */
const lineHeight = (s: number) => mix(joints.shoulder.y, joints.wrist.y, smoothstep(0, 1, s))
const camber = (behind: number) => 0.1 * behind - 0.034 * behind * behind

interface WingFeather extends Feather {
  s: number // where its quill leaves the leading line
  angle: number // degrees from straight out, backward, when spread
  folded: number // the same when folded
  lift: number // layer above the flight feathers
  finger?: number
  bone?: string // a bone of its own
}

function layFeather(surface: Surface, feather: WingFeather): void {
  const toTip = (fold: number) => {
    const angle = (mix(feather.angle, feather.folded, fold) * Math.PI) / 180
    return new Vector2(Math.cos(angle), -Math.sin(angle))
  }
  const laid = (along: number, across: number, fold: number) => {
    const quill = toTip(fold)
    const ahead = new Vector2(-quill.y, quill.x)
    return lineMoves(feather.s, fold).addScaledVector(quill, along).addScaledVector(ahead, across)
  }
  const outward = Math.cos((feather.angle * Math.PI) / 180)
  blade(surface, feather, (along, across, height) => {
    const plan = laid(along, across, 0)
    const behind = along * mix(1, 0.55, outward)
    const y = lineHeight(feather.s) + camber(behind) + feather.lift + 0.09 * across + height
    const shares = fitShares(
      [0.35, 1].map((fold) => ({
        byBone: [plan, armMoves(plan, fold), handMoves(plan, fold)],
        wanted: laid(along, across, fold),
      })),
      feather.s < 1 ? [0, 1, 0] : [0, 0, 1],
    )
    return { at: new Vector3(plan.x, y, plan.y), bones: wingBones(shares, feather.bone) }
  })
}

function wingBones([still, arm, hand]: number[], finger?: string): Bones {
  const bones: Record<string, number> = { Bone002: still, Bone003: arm }
  bones[finger ?? 'Bone004'] = hand
  return bones
}

/** From the innermost primary to the one that forms the wing's edge. */
const primaries = through([
  // feather, angle, length, half width, finger
  [1, 84, 5.7, 0.66, 1],
  [3, 73, 5.95, 0.66, 1],
  [5, 60, 6.4, 0.66, 0.95],
  [7, 44, 7.1, 0.64, 0.72],
  [9, 26, 7.5, 0.6, 0.56],
  [10, 16, 7.2, 0.55, 0.5],
])

export function addWing(surface: Surface): void {
  for (let i = 10; i >= 1; i--) {
    const [angle, length, width, finger] = primaries(i)
    const s = 1 + (i - 0.6) / 9.6
    const folded = mix(96, 104, i / 10)
    const bone = fingers[i - 6]
    const place = { s, angle, folded }
    layFeather(surface, { ...place, length, leading: width * 0.62, trailing: width, finger, lift: 0, bone })
    layFeather(surface, { ...place, length: length * 0.42, leading: 0.42, trailing: 0.5, lift: 0.13, bone })
  }
  for (let i = 1; i <= 14; i++) {
    const s = 1 - (i - 0.4) / 13
    const inner = i / 14
    const place = { s, angle: 86 + 10 * inner, folded: 96 }
    const length = 5.75 - 0.5 * Math.sin(Math.PI * inner) + 0.5 * smoothstep(0.7, 1, inner)
    layFeather(surface, { ...place, length, leading: 0.5, trailing: 0.62, tip: 0.14, lift: 0.02 * inner })
    layFeather(surface, { ...place, length: length * 0.6, leading: 0.45, trailing: 0.55, tip: 0.2, lift: 0.14 })
    layFeather(surface, { ...place, length: length * 0.42, leading: 0.42, trailing: 0.5, tip: 0.25, lift: 0.25 })
    layFeather(surface, { ...place, length: length * 0.28, leading: 0.42, trailing: 0.5, tip: 0.3, lift: 0.33 })
  }
  for (let i = 0; i < 3; i++) {
    const alula = { s: 1.05 + i * 0.05, angle: 14 + 9 * i, folded: 60, length: 2.5 - 0.45 * i }
    layFeather(surface, { ...alula, leading: 0.2, trailing: 0.26, lift: 0.24 + 0.04 * i })
  }
  addArm(surface)
}

/** Thickness of the padded leading edge, and how far it reaches back. */
const pad = through([
  [-0.25, 0.5, 2.6],
  [0.3, 0.5, 2.3],
  [1, 0.42, 1.9],
  [1.5, 0.26, 1.4],
  [2, 0.13, 0.8],
  [2.12, 0.01, 0.1],
])

/** Bones and flesh under their lesser coverts: the wing's rounded leading edge. */
function addArm(surface: Surface): void {
  const rows = 26
  const around = 12
  surface.rings(rows, around, (row, step) => {
    const s = mix(-0.25, 2.12, row / (rows - 1))
    const [thick, reach] = pad(s)
    const angle = (2 * Math.PI * step) / around
    const behind = reach * (0.5 - 0.5 * Math.cos(angle)) - 0.3 * smoothstep(0, 0.3, reach)
    const height = Math.sin(angle) * thick * (angle < Math.PI ? 1 : 0.7) * (0.6 + 0.4 * Math.cos(angle))
    const { x, y } = onLine(s)
    const hand = smoothstep(0.75, 1.25, s)
    const still = smoothstep(0.3, -0.1, s)
    return {
      at: new Vector3(x, lineHeight(s) + camber(Math.max(0, behind)) + height + 0.1, y - behind),
      bones: wingBones([still, (1 - still) * (1 - hand), (1 - still) * hand]),
    }
  })
}
