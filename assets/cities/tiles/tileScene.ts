import { tileAt } from '@/core/tileMaths'
import type { CityPlan } from '@/procgen/CityPlan'
import { emitBuilding } from '@/procgen/meshes/buildingFaces'
import { type Geometry, GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { buildTileMeshes } from '@/procgen/meshes/tileMeshes'
import { type BuildingRecord, Facade, Roof } from '@/procgen/records'
import { runSteps } from '@/procgen/steps'
import type { PlacedLandmark, Sketch } from '../ground/sketch'
import { shapes } from '../landmarkShapes'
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
  const isHigh = ({ yTop }: BuildingRecord) => yTop >= SOLID_FROM
  const all = plan.getTileBuildings(gx, gz)
  const lower = {
    prepareTile: plan.prepareTile.bind(plan),
    realizeTile: plan.realizeTile.bind(plan),
    getTileBuildings: () => all.filter((building) => !isHigh(building)),
  }
  const parts: TilePart[] = runSteps(buildTileMeshes(lower, gx, gz)).map((mesh) => ({ ...mesh, solid: false }))
  const high = new GeometryAccumulator()
  for (const building of all.filter(isHigh)) emitBuilding(high, building)
  const towers = high.build()
  if (towers) parts.push({ ...towers, name: 'proc_towers', material: 'generic', solid: true })
  return [...parts, ...landmarksOn(sketch, gx, gz)]
}

function landmarksOn({ frame, landmarks }: Sketch, gx: number, gz: number): TilePart[] {
  const isHere = (place: PlacedLandmark) => {
    const tile = tileAt(frame.zoom, place)
    return tile.x === frame.baseTileX + gx && tile.y === frame.baseTileY + gz
  }
  return landmarks.filter(isHere).flatMap((place): TilePart[] => {
    const shape = shapes[place.form]
    if (!shape) throw new Error(`${place.key} has a form that nobody builds: ${place.form}`)
    const out = new GeometryAccumulator()
    const [x, z] = [place.x - (gx + 0.5) * frame.tileSize, place.z - (gz + 0.5) * frame.tileSize]
    shape(new Sculptor(out, x, z, place.heading).paint(Facade.stone, Roof.metal), place)
    const geometry = out.build()
    if (!geometry) return []
    const name = `landmark_${place.key.replace('/', '_')}`
    return [{ ...geometry, name, material: 'generic', solid: place.height >= SOLID_FROM }]
  })
}
