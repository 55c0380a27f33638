import { CatmullRomCurve3, Matrix4, TubeGeometry, Vector3 } from 'three'
import { clamp, mix } from '@/core/maths'
import type { Random } from '@/core/prng'

export const SEGMENTS = 48

type Place = readonly [x: number, y: number, z: number]

export interface Wire {
  /** Start of the wire, relative to (wiresX, wiresY, wiresZ). */
  readonly from: Place
  /** End of the wire, relative to (wiresX, wiresY, wiresZ). */
  readonly to: Place
  readonly sag: number
  readonly radius: number
}

/** The wires across the sky, one behind the other. */
export const WIRES: readonly Wire[] = [
  { from: [-8, 0.5, 0], to: [20, 0, -2], sag: 1, radius: 0.015 },
  { from: [-10, 0, -1], to: [22, -0.5, -3], sag: 1.2, radius: 0.012 },
  { from: [-6, 1, 1], to: [18, 0.5, -1], sag: 0.85, radius: 0.018 },
  { from: [-12, -0.5, -2], to: [24, -1, -4], sag: 1.4, radius: 0.01 },
]

export function wireEnds(
  { from, to }: Wire,
  { wiresX, wiresY, wiresZ }: { wiresX: number; wiresY: number; wiresZ: number },
): [start: Vector3, end: Vector3] {
  const origin = new Vector3(wiresX, wiresY, wiresZ)
  return [new Vector3(...from).add(origin), new Vector3(...to).add(origin)]
}

/** Points of a wire that sags by `dip` in its middle. */
export function generateCatenaryPoints(start: Vector3, end: Vector3, dip: number, segments = SEGMENTS): Vector3[] {
  return Array.from({ length: segments + 1 }, (_, i) => {
    const point = start.clone().lerp(end, i / segments)
    point.y -= Math.sin((Math.PI * i) / segments) * dip
    return point
  })
}

/** How far a wire runs straight on beyond its ends, in segments. A wide window would show the ends otherwise. */
const RUN_ON = 15

export function wireGeometry(points: readonly Vector3[], radius: number): TubeGeometry {
  const { length } = points
  const start = points[0].clone().lerp(points[1], -RUN_ON)
  const end = points[length - 1].clone().lerp(points[length - 2], -RUN_ON)
  return new TubeGeometry(new CatmullRomCurve3([start, ...points, end]), length + RUN_ON, radius, 8)
}

/** A point on the wire. `t`: 0 is its start, 1 its end. */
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

/** Random places for birds on the wires, which take turns. Most birds sit close together. */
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

export interface PerchedBird {
  readonly perchedPigeonScale: number
  readonly perchedPigeonRotY: number
  /** Height of the bird's middle above the wire. */
  readonly perchedPigeonOffsetY: number
}

/** Position, rotation and size of a bird on a wire. `t`: 0 is the start of the wire, 1 its end. */
export function perch(bird: PerchedBird, points: readonly Vector3[], t: number, size = 1, lift = 0): Matrix4 {
  const scale = bird.perchedPigeonScale * size
  const { x, y, z } = pointOnWire(points, t)
  return new Matrix4()
    .makeRotationY(bird.perchedPigeonRotY)
    .scale(new Vector3(scale, scale, scale))
    .setPosition(x, y + bird.perchedPigeonOffsetY + lift, z)
}
