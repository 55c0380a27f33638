import type { CityPlan } from '../CityPlan'
import { type Polygon, pointInPolygon, polygonCentroid } from '../geometry2d'
import type { BuildingRecord, DataCenterSignSite, RealizedTile } from '../records'
import { emitBuilding } from './buildingFaces'
import { cutWater, type WaterPiece, waterNear, waterPieces } from './cutWater'
import { type Geometry, GeometryAccumulator } from './GeometryAccumulator'
import { emitFlatPolygon, emitRoadStrip, emitSkirtQuad, PROC_GRASS_Y, PROC_ROAD_Y, PROC_WATER_Y } from './groundFaces'

/** One of a tile's meshes. The game chooses its look by the name of its material. */
export interface TileMesh extends Geometry {
  name: 'proc_buildings' | 'proc_roads' | 'proc_grass' | 'proc_water'
  material: 'generic' | 'road_protected' | 'grass_protected' | 'water_protected'
}

/** The meshes of a tile, and the roof signs that belong on it. May come from a worker. */
export interface BuiltTile {
  meshes: TileMesh[]
  /** Roof signs of all campuses in the city that have been built so far. */
  signs: DataCenterSignSite[]
}

type TilePlan = Pick<CityPlan, 'prepareTile' | 'realizeTile' | 'getTileBuildings'>

const BUILDINGS_PER_STEP = 150

/**
 * Builds the meshes of a tile, at most four. Each step fits into the spare time of a frame; `runSteps` does them all at
 * once.
 */
export function* buildTileMeshes(plan: TilePlan, gx: number, gz: number): Generator<void, TileMesh[]> {
  yield* plan.prepareTile(gx, gz)
  const tile = plan.realizeTile(gx, gz)
  const buildings = yield* buildBuildings(plan.getTileBuildings(gx, gz))
  yield
  const sea = waterPieces(tile.water)
  const roads = buildRoads(tile, sea)
  yield
  return [
    ...named('proc_buildings', 'generic', buildings),
    ...named('proc_roads', 'road_protected', roads),
    ...named('proc_grass', 'grass_protected', buildGrass(tile, sea)),
    ...named('proc_water', 'water_protected', buildWater(tile)),
  ]
}

const named = (name: TileMesh['name'], material: TileMesh['material'], geometry: Geometry | null): TileMesh[] =>
  geometry ? [{ name, material, ...geometry }] : []

function* buildBuildings(buildings: readonly BuildingRecord[]): Generator<void, Geometry | null> {
  const out = new GeometryAccumulator()
  for (const [i, building] of buildings.entries()) {
    emitBuilding(out, building)
    if (i > 0 && i % BUILDINGS_PER_STEP === 0) yield
  }
  return out.build()
}

function buildRoads({ roads, surfaces, paths }: RealizedTile, sea: readonly WaterPiece[]): Geometry | null {
  const out = new GeometryAccumulator()
  // The list begins with main roads, and names streets before those that branch off them. In reverse order the larger
  // road is drawn last, so that its markings aren't interrupted.
  for (const { points, width } of roads.toReversed()) emitRoadStrip(out, points, width)
  for (const { kind, poly } of surfaces) {
    if (kind === 'paved') emitLand(out, poly, PROC_ROAD_Y, sea, [], 0)
  }
  for (const { points, width } of paths) emitRoadStrip(out, points, width, false)
  return out.build()
}

function buildGrass({ parks, ponds, surfaces, shoreline }: RealizedTile, sea: readonly WaterPiece[]): Geometry | null {
  const out = new GeometryAccumulator()
  const centres = ponds.map(polygonCentroid)
  for (const park of parks) {
    const holes = ponds.filter((_, i) => pointInPolygon(centres[i], park))
    emitLand(out, park, PROC_GRASS_Y, sea, holes)
  }
  for (const { kind, poly } of surfaces) if (kind === 'grass') emitLand(out, poly, PROC_GRASS_Y, sea)
  for (const segment of shoreline) emitSkirtQuad(out, segment)
  for (const pond of ponds) {
    for (const [i, a] of pond.entries()) emitSkirtQuad(out, { a, b: pond[(i + 1) % pond.length] })
  }
  return out.build()
}

/** Adds a park or a court without the parts that lie in the sea, which their layout ignores. */
function emitLand(
  out: GeometryAccumulator,
  poly: Polygon,
  y: number,
  sea: readonly WaterPiece[],
  holes: readonly Polygon[] = [],
  uvScale?: number,
): void {
  const near = waterNear(poly, sea)
  if (!near.length) emitFlatPolygon(out, poly, y, holes, uvScale)
  else for (const piece of cutWater(poly, [...near, ...waterPieces(holes)])) emitFlatPolygon(out, piece, y, [], uvScale)
}

function buildWater({ water, ponds }: RealizedTile): Geometry | null {
  const out = new GeometryAccumulator()
  for (const poly of [...water, ...ponds]) emitFlatPolygon(out, poly, PROC_WATER_Y)
  return out.build()
}
