import { distance2D, lerpPoint, type Point, type Polygon, type Polyline, polylineLength } from '@/procgen/geometry2d'
import { hashPair01 } from '@/procgen/seededRandom'
import { areaOf, cutLines, grow, partsOf, type Region, regionOf, simplify, subtract, toPoints } from './region'

export interface Walk {
  points: Polyline
  /** Whether trees stand on both sides. */
  isAvenue: boolean
}

/** Distance between a park's edge and the walk around it. Metres. */
const MARGIN = 12
/** Lawns smaller than this have no walks. Square metres. */
const LEAST_LAWN = 1500
/** Distance between gates, the points on the walk around a lawn where walks across it begin. Metres. */
const GATE_SPACING = 400
const [FEWEST_GATES, MOST_GATES] = [4, 16]
/** How far a walk may bend aside, as a share of its length. */
const BEND = 0.16
/** Metres between the corners of a bent walk. */
const STEP = 60

/**
 * Lays the footpaths of a park: one around every lawn and every lake, and others across. They end at `taken` areas,
 * such as water and roads. Walks that the sketch has `drawn` replace those across.
 */
export function layWalks(park: Polygon, taken: Region, drawn: readonly Polyline[]): Walk[] {
  const lawns = partsOf(subtract(grow(regionOf([park]), -MARGIN), taken)).filter((lawn) => areaOf(lawn) > LEAST_LAWN)
  return lawns.flatMap((lawn) => {
    const loops = lawn.map((path) => toPoints(simplify(path, 2))).map((loop) => [...loop, loop[0]])
    const across = drawn.length ? drawn : walksAcross(loops[0])
    return [
      ...loops.map((points, i) => ({ points, isAvenue: i === 0 })),
      ...cutLines(across, lawn).map((points, i) => ({ points, isAvenue: drawn.length > 0 || i % 2 === 0 })),
    ].filter(({ points }) => polylineLength(points) > 25)
  })
}

/** Walks from each gate to one on the other side. They pass beside the middle, which stays open. */
function walksAcross(loop: Polyline): Polyline[] {
  const length = polylineLength(loop)
  const count = Math.min(MOST_GATES, Math.max(FEWEST_GATES, Math.round(length / GATE_SPACING)))
  const gates = Array.from({ length: count }, (_, i) => pointAlong(loop, (i / count) * length))
  const next = Math.floor(0.4 * count) + (count < 5 ? 1 : 0)
  return gates.slice(0, 2 * next === count ? next : count).map((gate, i) => bend(gate, gates[(i + next) % count]))
}

function pointAlong(line: Polyline, metres: number): Point {
  let left = metres
  for (let i = 1; i < line.length; i++) {
    const length = distance2D(line[i - 1], line[i])
    if (left <= length) return lerpPoint(line[i - 1], line[i], left / (length || 1))
    left -= length
  }
  return line[line.length - 1]
}

/** A slightly curved walk between two points. Short ones are straight. */
function bend(a: Point, b: Point): Polyline {
  const steps = Math.ceil(distance2D(a, b) / STEP)
  if (steps < 5) return [a, b]
  const aside = BEND * (2 * hashPair01(17, Math.round(a.x), Math.round(a.z)) - 1)
  return Array.from({ length: steps + 1 }, (_, i) => {
    const t = i / steps
    const p = lerpPoint(a, b, t)
    const off = 4 * t * (1 - t) * aside
    return { x: p.x - off * (b.z - a.z), z: p.z + off * (b.x - a.x) }
  })
}
