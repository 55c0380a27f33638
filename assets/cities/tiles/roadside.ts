import { distance2D, lerpPoint, type Point, type Polyline, polylineLength, widen } from '@/procgen/geometry2d'
import { GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { emitFlatPolygon, emitRoadStrip } from '@/procgen/meshes/groundFaces'
import { Facade, type RealizedTile, Roof } from '@/procgen/records'
import { tileFrame, toTile } from '@/procgen/tiles/tileFrame'
import { cutLines, grow, regionOf } from '../ground/region'
import type { SketchGround } from '../ground/SketchGround'
import { Sculptor } from '../landmarkShapes/Sculptor'
import type { TilePart } from './writeTile'

/** Height of pavements: above parks and below roads, so that a road that joins another covers its pavement. Metres. */
const PAVEMENT_Y = 0.18

/** How far the beams of bridges reach on land, metres. Streets along the water begin behind them. */
const SHORE = 2
/** Least length of a beam, metres. Shorter ones would stand where a canal's tip reaches under a street. */
const LEAST_BEAM = 6

/** The pavements of a tile: those on both sides of its roads, from the kerbs to the houses, and its squares. */
export function pavementsOn({ gx, gz, roads }: RealizedTile, ground: SketchGround): TilePart[] {
  const out = new GeometryAccumulator()
  for (const { points, width, type, bridge } of roads) {
    if (bridge) continue
    const pavement = ground.pavementOf(type) + 0.3 // the pavement reaches under the walls
    for (const side of [-1, 1]) emitRoadStrip(out, beside(points, (side * (width + pavement)) / 2), pavement, false)
  }
  const frame = tileFrame(gx, gz, ground.frame.tileSize)
  for (const square of ground.pavingIn(frame)) emitFlatPolygon(out, toTile(square, frame), PAVEMENT_Y, [], 0)
  const geometry = out.build()
  if (!geometry) return []
  for (let i = 1; i < geometry.position.length; i += 3) geometry.position[i] = PAVEMENT_Y
  return [{ ...geometry, name: 'proc_pavements', material: 'road_protected', solid: false }]
}

/** A line parallel to another one, `metres` to its side. */
const beside = (points: Polyline, metres: number): Point[] =>
  points.map((p, i) => {
    const [a, b] = [points[Math.max(0, i - 1)], points[Math.min(points.length - 1, i + 1)]]
    const length = distance2D(a, b) || 1
    return { x: p.x - ((b.z - a.z) / length) * metres, z: p.z + ((b.x - a.x) / length) * metres }
  })

/**
 * The beams along the edges of bridges, and their piers, which are wider than the road. Beams end at the shore, so that
 * they don't block the streets there.
 */
export function bridgesUnder({ gx, gz, roads }: RealizedTile, ground: SketchGround): TilePart[] {
  const bridges = roads.filter(({ bridge }) => bridge)
  if (!bridges.length) return []
  const out = new GeometryAccumulator()
  const s = new Sculptor(out, 0, 0, 180).paint(Facade.stone, Roof.concrete)
  const frame = tileFrame(gx, gz, ground.frame.tileSize)
  const water = ground.waterIn(widen(frame, 30)).polys.map((poly) => toTile(poly, frame)) // beams cross the tile's border
  const edges = bridges.flatMap(({ points, width }) => [-1, 1].map((side) => beside(points, (side * width) / 2)))
  for (const edge of cutLines(edges, grow(regionOf(water), SHORE))) {
    if (polylineLength(edge) < LEAST_BEAM) continue
    for (let i = 1; i < edge.length; i++) {
      const [a, b] = [edge[i - 1], edge[i]]
      s.beam([a.x, 0.4, a.z], [b.x, 0.4, b.z], 2.4)
    }
  }
  for (const { points, width } of bridges) {
    for (let i = 1; i < points.length; i++) {
      const [a, b] = [points[i - 1], points[i]]
      const length = distance2D(a, b)
      if (length < 1) continue
      const side = { x: (-(b.z - a.z) / length) * (width / 2), z: ((b.x - a.x) / length) * (width / 2) }
      const piers = Math.round(length / 48)
      for (let k = 1; k < piers; k++) {
        const p = lerpPoint(a, b, k / piers)
        s.beam([p.x - side.x * 1.35, -2.6, p.z - side.z * 1.35], [p.x + side.x * 1.35, -2.6, p.z + side.z * 1.35], 5)
      }
    }
  }
  const geometry = out.build()
  return geometry ? [{ ...geometry, name: 'proc_bridges', material: 'generic', solid: false }] : []
}
