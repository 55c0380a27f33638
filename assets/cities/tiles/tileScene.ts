import { tileAt } from '@/core/tileMaths'
import type { CityPlan } from '@/procgen/CityPlan'
import { distance2D, lerpPoint } from '@/procgen/geometry2d'
import { emitBuilding } from '@/procgen/meshes/buildingFaces'
import { type Geometry, GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { buildTileMeshes } from '@/procgen/meshes/tileMeshes'
import { type BuildingRecord, Facade, type RealizedTile, Roof } from '@/procgen/records'
import { runSteps } from '@/procgen/steps'
import type { PlacedLandmark, Sketch } from '../ground/sketch'
import { shapeOf } from '../landmarkShapes'
import { Sculptor } from '../landmarkShapes/Sculptor'

export interface TilePart extends Geometry {
  name: string
  material: string
  /** Birds fly into it: its corners must come back from the file exactly as the game's walls expect them. */
  solid: boolean
}

/** Below this height, in metres, nobody ever flies. */
const SOLID_FROM = 140

/** Everything on a tile of a real city: what the generator builds, its high walls apart, and the landmarks. */
export function buildTileScene(plan: CityPlan, sketch: Sketch, gx: number, gz: number): TilePart[] {
  const all = plan.getTileBuildings(gx, gz)
  const towers = new Set(all.filter(({ yTop }) => yTop >= SOLID_FROM).map(({ seedFract }) => seedFract))
  const isHigh = ({ seedFract }: BuildingRecord) => towers.has(seedFract) // with its lower parts
  const lower = {
    prepareTile: plan.prepareTile.bind(plan),
    realizeTile: plan.realizeTile.bind(plan),
    getTileBuildings: () => all.filter((building) => !isHigh(building)),
  }
  const parts: TilePart[] = runSteps(buildTileMeshes(lower, gx, gz)).map((mesh) => ({ ...mesh, solid: false }))
  const high = new GeometryAccumulator()
  for (const building of all.filter(isHigh)) emitBuilding(high, building)
  const solid = high.build()
  if (solid) parts.push({ ...solid, name: 'proc_towers', material: 'generic', solid: true })
  return [...parts, ...bridgesOn(plan.realizeTile(gx, gz)), ...landmarksOn(sketch, gx, gz)]
}

/** What holds a road above the water: its edges, and piers that stand wider than the road. */
function bridgesOn({ roads }: RealizedTile): TilePart[] {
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

/** The game finds a landmark by this name. */
export const landmarkNode = (key: string) => `landmark_${key.replace('/', '_')}`

function landmarksOn({ frame, landmarks }: Sketch, gx: number, gz: number): TilePart[] {
  const isHere = (place: PlacedLandmark) => {
    const tile = tileAt(frame.zoom, place)
    return tile.x === frame.baseTileX + gx && tile.y === frame.baseTileY + gz && place.model !== 'alone'
  }
  return landmarks.filter(isHere).flatMap((place): TilePart[] => {
    const shape = shapeOf(place)
    if (!shape) throw new Error(`${place.key} has a form that nobody builds: ${place.form}`)
    const out = new GeometryAccumulator()
    const [x, z] = [place.x - (gx + 0.5) * frame.tileSize, place.z - (gz + 0.5) * frame.tileSize]
    shape(new Sculptor(out, x, z, place.heading).paint(Facade.stone, Roof.metal), place)
    const geometry = out.build()
    if (!geometry) return []
    const solid = place.height >= SOLID_FROM && !place.model
    return [{ ...geometry, name: landmarkNode(place.key), material: 'generic', solid }]
  })
}
