import { CatmullRomCurve3, TubeGeometry, type Vector3 } from 'three'
import { clamp, mix } from '@/core/maths'
import type { Random } from '@/core/prng'

export const SEGMENTS = 48

/** Points of a wire that hangs through by `dip` in its middle. */
export function generateCatenaryPoints(start: Vector3, end: Vector3, dip: number, segments = SEGMENTS): Vector3[] {
  return Array.from({ length: segments + 1 }, (_, i) => {
    const point = start.clone().lerp(end, i / segments)
    point.y -= Math.sin((Math.PI * i) / segments) * dip
    return point
  })
}

/** Segments by which a wire runs straight on at both ends, which a wide window would show otherwise. */
const RUN_ON = 15

export function wireGeometry(points: readonly Vector3[], radius: number): TubeGeometry {
  const { length } = points
  const start = points[0].clone().lerp(points[1], -RUN_ON)
  const end = points[length - 1].clone().lerp(points[length - 2], -RUN_ON)
  return new TubeGeometry(new CatmullRomCurve3([start, ...points, end]), length + RUN_ON, radius, 8)
}

/** A place on the wire: 0 is its start, 1 its end. */
export function pointOnWire(points: readonly Vector3[], t: number): Vector3 {
  const at = t * (points.length - 1)
  const before = Math.min(Math.floor(at), points.length - 2)
  return points[before].clone().lerp(points[before + 1], at - before)
}

export interface Perching {
  readonly perchedPigeonCount: number
  readonly perchedPigeonTMin: number
  readonly perchedPigeonTMax: number
  readonly perchedPigeonCluster: number
  readonly perchedPigeonClusterGap: number
}

/** Where birds sit down, one wire after the other. Most seek company. */
export function perchingPlaces(how: Perching, wires: number, random: Random): { wire: number; t: number }[] {
  const { perchedPigeonCount: count, perchedPigeonTMin: least, perchedPigeonTMax: most } = how
  const middle = mix(least, most, random())
  return Array.from({ length: count }, (_, i) => {
    const isSocial = random() < how.perchedPigeonCluster
    const place = random()
    const t = isSocial ? middle + 2 * (place - 0.5) * how.perchedPigeonClusterGap * count : mix(least, most, place)
    return { wire: i % wires, t: clamp(t, least, most) }
  })
}
