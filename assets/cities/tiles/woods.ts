import { distance2D, type Point, pointInPolygon, type Rect, widen } from '@/procgen/geometry2d'
import { ROAD_WIDTHS } from '@/procgen/planFrame'
import { hashPair01 } from '@/procgen/seededRandom'
import { siteOf } from '../ground/landmarkSite'
import { corridor, grow, join, overlap, type Region, rectRegion, regionOf, subtract, toPoints } from '../ground/region'
import type { SketchGround } from '../ground/SketchGround'

/** Several trees that stand close together. */
export interface Clump extends Point {
  /** Metres from its middle to its outermost leaves. */
  clump: number
}

/** Distance between clumps, and the size of the square in which each stands anywhere. Metres. */
const SPACING = 20
const JITTER = 6
/** Radii of clumps, metres. Each is as large as its surroundings allow. */
const RADII = [15, 12, 9]
/** Size of the pieces of a park that are either wooded or lawn, metres. */
const GLADE = 140
/** Largest radius of the copse that may stand in the middle of a lawn, metres. */
const LARGEST_COPSE = 40
/** Distances of woods from the middle of a walk, metres. Avenues have room for their own trees. */
const [BESIDE_WALK, BESIDE_AVENUE] = [5, 10]

/**
 * The woods in an area: clumps that cover the ground without gaps, but keep off water, roads, walks, landmarks, and lawns
 * that a walk surrounds.
 */
export function woodsIn(area: Rect, ground: SketchGround): Clump[] {
  const around = widen(area, 2 * RADII[0])
  const parks = ground.sketch.parks.filter(({ woods }) => woods > 0)
  const land = overlap(regionOf(parks.map(({ polygon }) => polygon)), rectRegion(around))
  if (!land.length) return []
  const free = subtract(land, obstaclesIn(around, ground))
  const places = RADII.map((radius) => ({ radius, outlines: grow(free, -radius).map(toPoints) }))
  const clumps: Clump[] = []
  for (let i = Math.ceil(area.minX / SPACING); i * SPACING < area.maxX; i++) {
    for (let j = Math.ceil(area.minZ / SPACING); j * SPACING < area.maxZ; j++) {
      const p = {
        x: SPACING * i + JITTER * (hashPair01(31, i, j) - 0.5),
        z: SPACING * (i % 2 ? j + 0.5 : j) + JITTER * (hashPair01(37, i, j) - 0.5),
      }
      const place = places.find(({ outlines }) => outlines.filter((outline) => pointInPolygon(p, outline)).length % 2)
      if (!place) continue
      const share = Math.max(...parks.map(({ polygon, woods }) => (pointInPolygon(p, polygon) ? woods : 0)))
      const { chance, away } = gladeAt(p)
      const copse = LARGEST_COPSE * ((7 * chance) % 1)
      if (chance < share || away < copse) clumps.push({ ...p, clump: place.radius })
    }
  }
  return clumps
}

function obstaclesIn(area: Rect, ground: SketchGround): Region {
  const { landmarks, walks } = ground.sketch
  const lawns = walks.filter((walk) => distance2D(walk[0], walk[walk.length - 1]) === 0)
  return join(
    grow(regionOf(ground.waterIn(area).polys), 2),
    regionOf([...landmarks.map((place) => siteOf(place, 4)), ...lawns]),
    ...ground.roadsIn(area).map(({ type, points }) => corridor(points, ROAD_WIDTHS[type] / 2 + 3)),
    ...ground.walksIn(area).map(({ points, isAvenue }) => corridor(points, isAvenue ? BESIDE_AVENUE : BESIDE_WALK)),
  )
}

/** The piece of park around a point: a random number from 0 to 1 that is its own, and the distance to its middle. */
function gladeAt({ x, z }: Point): { chance: number; away: number } {
  const [i, j] = [Math.floor(x / GLADE), Math.floor(z / GLADE)]
  let away = Number.POSITIVE_INFINITY
  let chance = 0
  for (let a = i - 1; a <= i + 1; a++) {
    for (let b = j - 1; b <= j + 1; b++) {
      const middle = { x: GLADE * (a + hashPair01(41, a, b)), z: GLADE * (b + hashPair01(43, a, b)) }
      const metres = distance2D(middle, { x, z })
      if (metres >= away) continue
      away = metres
      chance = hashPair01(47, a, b)
    }
  }
  return { chance, away }
}
