import { tileAt } from '@/core/tileMaths'
import type { CityPlan } from '@/procgen/CityPlan'
import { emitBuilding } from '@/procgen/meshes/buildingFaces'
import { GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { buildTileMeshes } from '@/procgen/meshes/tileMeshes'
import type { BuildingRecord } from '@/procgen/records'
import { runSteps } from '@/procgen/steps'
import type { SketchGround } from '../ground/SketchGround'
import type { PlacedLandmark, Sketch } from '../ground/sketch'
import { buildLandmark } from '../landmarkShapes'
import { bridgesUnder, pavementsOn } from './roadside'
import type { TilePart } from './writeTile'

/** Buildings lower than this are not solid, since birds never fly so low. Metres. */
const SOLID_FROM = 140

/**
 * Everything on a tile of a real city: the generated meshes, with high buildings in a mesh of their own, and the
 * landmarks.
 */
export function buildTileScene(plan: CityPlan, ground: SketchGround, gx: number, gz: number): TilePart[] {
  const all = plan.getTileBuildings(gx, gz)
  const towers = new Set(all.filter(({ yTop }) => yTop >= SOLID_FROM).map(({ seedFract }) => seedFract))
  const isHigh = ({ seedFract }: BuildingRecord) => towers.has(seedFract) // the same for all parts of a building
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
  const tile = plan.realizeTile(gx, gz)
  return [...parts, ...pavementsOn(tile, ground), ...bridgesUnder(tile, ground), ...landmarksOn(ground.sketch, gx, gz)]
}

/** The buildings of a tile without roads and bridges, none of them solid. Posters show them. */
export const housesOf = (parts: readonly TilePart[]): TilePart[] =>
  parts
    .filter(({ name, material }) => material === 'generic' && name !== 'proc_bridges')
    .map((part) => ({ ...part, solid: false }))

/** Name of a landmark's node in the tile's file, by which the game finds it. */
export const landmarkNode = (key: string) => `landmark_${key.replace('/', '_')}`

function landmarksOn({ frame, landmarks }: Sketch, gx: number, gz: number): TilePart[] {
  const isHere = (place: PlacedLandmark) => {
    const tile = tileAt(frame.zoom, place)
    return tile.x === frame.baseTileX + gx && tile.y === frame.baseTileY + gz && place.model !== 'alone'
  }
  return landmarks.filter(isHere).map((place) => {
    const [x, z] = [place.x - (gx + 0.5) * frame.tileSize, place.z - (gz + 0.5) * frame.tileSize]
    const solid = place.height >= SOLID_FROM && !place.model
    return { ...buildLandmark(place, x, z), name: landmarkNode(place.key), material: 'generic', solid }
  })
}
