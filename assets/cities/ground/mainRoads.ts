import { distance2D, lerpPoint, type Point } from '@/procgen/geometry2d'
import type { MainRoad } from '@/procgen/ground/CityGround'
import { grow, toPoints } from './region'
import type { Sketch } from './sketch'
import type { Water } from './Water'

/** A main road. Its name is empty if it isn't from the sketch. */
export interface NamedRoad extends MainRoad {
  name: string
}

/** Distance between the points at which a road is tested for water. Metres. */
const STEP = 10
/** How many steps over water a road without a bridge may take, which is enough for canals. */
const CANAL = 9

/** Cuts a road where it meets wide water, unless it is a bridge. Canals don't cut it. */
export function cutRoad({ name, type, points, bridge }: Sketch['roads'][number], water: Water): NamedRoad[] {
  if (bridge) return [{ name, type, points, bridge }]
  const track = points.slice(1).flatMap((b, i) => {
    const steps = Math.max(1, Math.ceil(distance2D(points[i], b) / STEP))
    return Array.from({ length: steps }, (_, step) => lerpPoint(points[i], b, (step + 1) / steps))
  })
  const pieces: Point[][] = [[points[0]]]
  let wet: Point[] = []
  for (const p of track) {
    if (water.holds(p)) {
      wet.push(p)
      continue
    }
    if (wet.length > CANAL) pieces.push([])
    else pieces[pieces.length - 1].push(...wet)
    pieces[pieces.length - 1].push(p)
    wet = []
  }
  return pieces.filter((piece) => piece.length > 1).map((piece) => ({ name, type, points: straighten(piece) }))
}

/** Lays narrow streets along all water. */
export const drawQuays = (water: Water): NamedRoad[] =>
  grow(water.open, 5.5).map((path) => ({ name: '', type: 'service', points: toPoints([...path, path[0]]) }))

/** Removes points that lie on a straight line between their neighbours. */
const straighten = (points: Point[]): Point[] =>
  points.filter((p, i) => {
    const [a, b] = [points[i - 1], points[i + 1]]
    return !a || !b || Math.abs((b.x - a.x) * (p.z - a.z) - (b.z - a.z) * (p.x - a.x)) > 0.05 * distance2D(a, b)
  })
