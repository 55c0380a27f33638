import { distance2D, lerpPoint, type Point, type Polyline } from '@/procgen/geometry2d'
import { GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { emitFlatPolygon, emitRoadStrip } from '@/procgen/meshes/groundFaces'
import { Facade, type RealizedTile, Roof, type TileRoad } from '@/procgen/records'
import { tileFrame, toTile } from '@/procgen/tiles/tileFrame'
import type { SketchGround } from '../ground/SketchGround'
import { Sculptor } from '../landmarkShapes/Sculptor'
import type { TilePart } from './writeTile'

/** Height of pavements: above parks and below roads, so that a road that joins another covers its pavement. Metres. */
const PAVEMENT_Y = 0.18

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

/** The beams along the edges of bridges, and their piers, which are wider than the road. */
export function bridgesUnder(roads: readonly TileRoad[]): TilePart[] {
  const out = new GeometryAccumulator()
  const s = new Sculptor(out, 0, 0, 180).paint(Facade.stone, Roof.concrete)
  for (const { points, width, bridge } of roads) {
    if (!bridge) continue
    for (let i = 1; i < points.length; i++) {
      const [a, b] = [points[i - 1], points[i]]
      const length = distance2D(a, b)
      if (length < 1) continue
      const side = { x: (-(b.z - a.z) / length) * (width / 2), z: ((b.x - a.x) / length) * (width / 2) }
      for (const sign of [-1, 1]) {
        const [x, z] = [side.x * sign, side.z * sign]
        s.beam([a.x + x, 0.4, a.z + z], [b.x + x, 0.4, b.z + z], 2.4)
      }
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
