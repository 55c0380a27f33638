import type { PathD } from 'clipper2-ts'
import type { Random } from '@/core/prng'
import type { Point } from '@/procgen/geometry2d'
import { overlap, partsOf, type Region } from './region'

/** How land between roads is cut into smaller pieces, with a new road at every cut. */
export interface CutRule {
  /** Greatest length of a piece, metres. */
  long: number
  /** Greatest width of a piece, metres. */
  wide: number
  /** Direction of the long sides, degrees clockwise from north. Without it every piece has its own direction. */
  axis?: number
  /** Greatest angle between a cut and the right angle to the piece's side, degrees. */
  skew: number
  /** Metres that every piece keeps from the middle of the new road. */
  setback: number
}

export interface Cut {
  from: Point
  to: Point
  /** How many cuts had divided the same land before. */
  rank: number
}

const MAX_RANK = 14

/** Cuts a connected piece of land until every part fits the rule. */
export function cutLand(land: Region, rule: CutRule, random: Random): { pieces: Region[]; cuts: Cut[] } {
  const pieces: Region[] = []
  const cuts: Cut[] = []
  const open = [{ land, rank: 0 }]
  for (let part = open.pop(); part; part = open.pop()) {
    const { land, rank } = part
    const box = rule.axis === undefined ? tightBox(land[0]) : boxAlong(land[0], rule.axis)
    const hole = land[1] as PathD | undefined
    const isLong = box.length > rule.long
    if (rank >= MAX_RANK || (!hole && !isLong && box.width <= rule.wide)) {
      pieces.push(land)
      continue
    }
    // The cut runs across the longer side, unless only the shorter one is too long. A hole is always cut through.
    const isAcross = isLong || box.width <= rule.wide || hole !== undefined
    const along = isAcross ? box.axis : { x: -box.axis.y, y: box.axis.x }
    const [low, high] = isAcross ? [box.minU, box.maxU] : [box.minV, box.maxV]
    const goal = isAcross ? rule.long : rule.wide
    const parts = Math.max(2, Math.ceil((high - low) / goal))
    const share = Math.floor(parts / 2) / parts + (random() - 0.5) * Math.min(0.2, rule.skew / 50)
    const at = hole ? (hole[0].x + hole[hole.length >> 1].x) / 2 : 0
    const position = hole
      ? at * along.x + ((hole[0].y + hole[hole.length >> 1].y) / 2) * along.y
      : low + (high - low) * share
    const turn = ((random() - 0.5) * 2 * rule.skew * Math.PI) / 180
    const normal = {
      x: along.x * Math.cos(turn) - along.y * Math.sin(turn),
      y: along.x * Math.sin(turn) + along.y * Math.cos(turn),
    }
    const across = isAcross ? (box.minV + box.maxV) / 2 : (box.minU + box.maxU) / 2
    const side = isAcross ? { x: -box.axis.y, y: box.axis.x } : box.axis
    const middle = { x: along.x * position + side.x * across, y: along.y * position + side.y * across }

    for (const [from, to] of crossings(land, middle, { x: -normal.y, y: normal.x })) cuts.push({ from, to, rank })
    for (const sign of [-1, 1]) {
      const half = overlap(land, halfPlane(middle, normal, sign, rule.setback))
      for (const piece of partsOf(half)) open.push({ land: piece, rank: rank + 1 })
    }
  }
  return { pieces, cuts }
}

type Vector = { x: number; y: number }

interface Box {
  /** Unit vector along which the length is measured (U). The width (V) is measured along (-y, x). */
  axis: Vector
  minU: number
  maxU: number
  minV: number
  maxV: number
  length: number
  width: number
}

function measure(outline: PathD, axis: Vector): Box {
  let [minU, maxU, minV, maxV] = [Infinity, -Infinity, Infinity, -Infinity]
  for (const { x, y } of outline) {
    const u = x * axis.x + y * axis.y
    const v = y * axis.x - x * axis.y
    if (u < minU) minU = u
    if (u > maxU) maxU = u
    if (v < minV) minV = v
    if (v > maxV) maxV = v
  }
  return { axis, minU, maxU, minV, maxV, length: maxU - minU, width: maxV - minV }
}

function boxAlong(outline: PathD, heading: number): Box {
  const angle = (heading * Math.PI) / 180
  return measure(outline, { x: Math.sin(angle), y: -Math.cos(angle) })
}

/** The smallest box around an outline that lies along one of its sides. */
function tightBox(outline: PathD): Box {
  let best: Box | undefined
  for (const [i, a] of outline.entries()) {
    const b = outline[(i + 1) % outline.length]
    const size = Math.hypot(b.x - a.x, b.y - a.y)
    if (size < 15 && best) continue
    const box = measure(outline, { x: (b.x - a.x) / size, y: (b.y - a.y) / size })
    if (!best || box.length * box.width < best.length * best.width) best = box
  }
  if (!best) return measure(outline, { x: 1, y: 0 })
  return best.length >= best.width ? best : measure(outline, { x: -best.axis.y, y: best.axis.x })
}

const FAR = 30_000

function halfPlane(middle: Vector, normal: Vector, sign: number, setback: number): Region {
  const side = { x: -normal.y, y: normal.x }
  const near = setback * sign
  const far = FAR * sign
  const corner = (u: number, v: number) => ({
    x: middle.x + normal.x * u + side.x * v,
    y: middle.y + normal.y * u + side.y * v,
  })
  const path = [corner(near, -FAR), corner(far, -FAR), corner(far, FAR), corner(near, FAR)]
  return [sign > 0 ? path : path.toReversed()]
}

/** The stretches of a line that lie on the land. The line runs through `middle` in the direction `along`. */
function crossings(land: Region, middle: Vector, along: Vector): [Point, Point][] {
  const at: number[] = []
  for (const path of land) {
    for (const [i, a] of path.entries()) {
      const b = path[(i + 1) % path.length]
      const sideA = (a.x - middle.x) * along.y - (a.y - middle.y) * along.x
      const sideB = (b.x - middle.x) * along.y - (b.y - middle.y) * along.x
      if (sideA > 0 === sideB > 0) continue
      const t = sideA / (sideA - sideB)
      at.push((a.x + (b.x - a.x) * t - middle.x) * along.x + (a.y + (b.y - a.y) * t - middle.y) * along.y)
    }
  }
  at.sort((p, q) => p - q)
  const point = (t: number): Point => ({ x: middle.x + along.x * t, z: middle.y + along.y * t })
  const pairs: [Point, Point][] = []
  for (let i = 0; i + 1 < at.length; i += 2) pairs.push([point(at[i]), point(at[i + 1])])
  return pairs
}
