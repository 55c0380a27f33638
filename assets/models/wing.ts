import { Vector2, Vector3 } from 'three'
import { mix, smoothstep } from '@/core/maths'
import { through } from './curve'
import { blade, type Feather } from './feather'
import { fitShares } from './fitShares'
import type { Bones, Surface } from './Surface'
import { fingers } from './skeleton'
import { armMoves, camber, handMoves, lineHeight, lineMoves, onLine } from './wingPlan'

interface WingFeather extends Feather {
  s: number // where its quill leaves the leading line: 1 is the wrist, 2 the end of the hand
  angle: number // degrees from straight out, backward, when spread
  folded: number // degrees from straight out, backward, when folded
  lift: number // height above the flight feathers
  bone?: string // the feather's own bone, if it has one
}

/**
 * Adds a feather to the spread wing. Its vertices are shared out among the bones so that it lies in the right place
 * when they fold the wing.
 */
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
  const bones: Record<string, number> = { wing: still, arm: arm }
  bones[finger ?? 'hand'] = hand
  return bones
}

/** Primaries, from the innermost to the one at the wing's edge. */
const primaries = through([
  // feather, angle, length, half width, finger
  [1, 84, 5.8, 0.72, 1],
  [3, 74, 5.85, 0.78, 1],
  [5, 61, 6.2, 0.78, 0.94],
  [7, 44.5, 6.95, 0.7, 0.74],
  [9, 26, 7.5, 0.6, 0.58],
  [10, 16, 7.2, 0.55, 0.52],
])

/** Secondaries from the wrist (0) to the body (1), where three long tertials close the gap. */
const secondaries = through([
  // place, angle, length, half width
  [0, 86, 5.9, 0.6],
  [0.5, 91, 5.55, 0.6],
  [0.78, 95, 5.3, 0.62],
  [0.9, 99, 5.6, 0.72],
  [1, 102, 5.7, 0.76],
])

/**
 * Layers of coverts over the flight feathers, the shortest on top: length as a share of the flight feather's, width,
 * height.
 */
const covertLayers = [
  { share: 0.62, width: 1, lift: 0.14 },
  { share: 0.43, width: 0.9, lift: 0.25 },
  { share: 0.29, width: 0.85, lift: 0.35 },
  { share: 0.17, width: 0.85, lift: 0.43 },
]

export function addWing(surface: Surface): void {
  for (let i = 10; i >= 1; i--) {
    const [angle, length, width, finger] = primaries(i)
    const bone = fingers[i - 6]
    const place = { s: 1 + (i - 0.6) / 9.6, angle, folded: mix(118, 112, i / 10), bone }
    layFeather(surface, {
      ...place,
      length,
      leading: width * 0.62,
      trailing: width,
      tip: mix(0.14, 0.24, i / 10),
      finger,
      lift: 0,
    })
    for (const { share, lift } of covertLayers.slice(0, i < 4 ? 4 : i < 8 ? 3 : 1)) {
      const reach = length * share * mix(1, 0.7, smoothstep(1, 6, i))
      layFeather(surface, { ...place, length: reach, leading: 0.42, trailing: 0.54, tip: 0.3, lift })
    }
  }
  for (let i = 0; i < 13; i++) {
    const inner = i / 12
    const [angle, length, width] = secondaries(inner)
    const place = { s: 0.96 - 0.94 * inner, angle, folded: mix(124, 116, inner) }
    layFeather(surface, { ...place, length, leading: width * 0.8, trailing: width, tip: 0.14, lift: 0.03 * inner })
    for (const [layer, covert] of covertLayers.entries()) {
      const vane = { leading: 0.48 * covert.width, trailing: 0.58 * covert.width, tip: 0.2 + 0.08 * layer }
      // Every other layer sits in the gaps of the one below.
      const s = place.s - (layer % 2) * 0.036
      layFeather(surface, { ...place, ...vane, s, length: length * covert.share, lift: covert.lift })
    }
  }
  for (let i = 0; i < 3; i++) {
    const alula = { s: 1.06 + i * 0.05, angle: 14 + 9 * i, folded: 108, length: 2.6 - 0.45 * i }
    layFeather(surface, { ...alula, leading: 0.2, trailing: 0.28, lift: 0.3 + 0.04 * i })
  }
  addArm(surface)
}

/** Adds a wing with fewer and broader feathers, for birds seen from far away. */
export function addLowPolyWing(surface: Surface): void {
  for (const i of [10, 8.2, 6.4, 4.6, 2.8, 1]) {
    const [angle, length, width, finger] = primaries(i)
    const place = { s: 1 + (i - 0.6) / 9.6, angle, folded: mix(118, 112, i / 10), lift: 0 }
    layFeather(surface, { ...place, length, leading: width, trailing: 1.3 * width, finger, isLowPoly: true })
  }
  for (const inner of [0, 0.33, 0.67, 1]) {
    const [angle, length, width] = secondaries(inner)
    const place = { s: 0.9 - 0.8 * inner, angle, folded: mix(124, 116, inner), lift: 0.12 * inner }
    layFeather(surface, { ...place, length, leading: 2.2 * width, trailing: 2.2 * width, isLowPoly: true })
  }
  addArm(surface, 7, 5)
}

/**
 * Half the thickness of the wing's rounded leading edge, and how far it reaches back, by place along the leading line.
 */
const pad = through([
  [-0.25, 0.6, 2.7],
  [0.3, 0.56, 2.4],
  [1, 0.46, 1.9],
  [1.5, 0.3, 1.3],
  [2, 0.14, 0.7],
  [2.12, 0.01, 0.1],
])

/** Adds the wing's rounded leading edge: the arm under its small feathers. */
function addArm(surface: Surface, rows = 26, around = 12): void {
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
