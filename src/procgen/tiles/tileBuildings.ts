import type { CityCells } from '../CityCells'
import { polygonCentroid } from '../geometry2d'
import type { BuildingRecord } from '../records'
import { hashList, hashPair01 } from '../seededRandom'
import { type TileFrame, tileFrame, toTile } from './tileFrame'

/** Most building records on one tile, unless the ground has a `buildingBudget`. */
export const BUILDING_BUDGET = 1250
/** Most records of roof features on one tile, unless the ground has a `roofFeatureBudget`. */
export const ROOF_FEATURE_BUDGET = 420

/** Height from which buildings count as tall and are kept first, metres. */
const TALL = 52
/** Height from which buildings count as middle-sized and are kept before low ones, metres. */
const MIDDLE = 28

/**
 * Gathers the buildings that stand on a tile, roof features last. Drops some when there are too many. Works in steps,
 * which can be spread over frames.
 */
export function* gatherBuildings(gx: number, gz: number, cells: CityCells): Generator<void, BuildingRecord[]> {
  const frame = tileFrame(gx, gz, cells.ground.frame.tileSize)
  const buildings: BuildingRecord[] = []
  const roofFeatures: BuildingRecord[] = []
  for (const place of cells.ground.cellsIn(frame)) {
    for (const record of cells.buildings(place)) {
      if (standsOn(frame, record)) (record.roofFeature ? roofFeatures : buildings).push(record)
    }
  }
  yield
  const kept = applyBuildingBudget(buildings, cells.seed, cells.ground.buildingBudget)
  kept.push(...applyRoofFeatureBudget(kept, roofFeatures, cells.seed, cells.ground.roofFeatureBudget))
  const list: BuildingRecord[] = []
  for (const record of kept) {
    if (list.length % 400 === 0) yield
    list.push({ ...record, poly: toTile(record.poly, frame) })
  }
  return list
}

/** Whether the average of a record's corners lies on a tile, so that every record belongs to one tile only. */
function standsOn({ minX, minZ, maxX, maxZ }: TileFrame, { poly }: BuildingRecord): boolean {
  const { x, z } = polygonCentroid(poly)
  return x >= minX && x < maxX && z >= minZ && z < maxZ
}

/** The records of one building, which share a `seedFract` and are kept or dropped together. */
interface Group {
  records: BuildingRecord[]
  /** Height of the tallest record, metres. */
  height: number
  priority: number
  isTaken: boolean
}

function groupRecords(records: readonly BuildingRecord[], word: number): Group[] {
  const groups = new Map<number, Group>()
  for (const record of records) {
    const group = groups.get(record.seedFract)
    if (group) {
      group.records.push(record)
      group.height = Math.max(group.height, record.yTop)
      continue
    }
    const { x, z } = polygonCentroid(record.poly)
    const priority = hashPair01(word, Math.round(x), Math.round(z))
    groups.set(record.seedFract, { records: [record], height: record.yTop, priority, isTaken: false })
  }
  return [...groups.values()]
}

const byPriority = (a: Group, b: Group): number => b.priority - a.priority

/** Adds groups in their order to `kept`, each as a whole, and skips those that would exceed `cap` records. */
function fill(kept: BuildingRecord[], groups: Group[], cap: number): void {
  for (const group of groups) {
    if (group.isTaken || kept.length + group.records.length > cap) continue
    group.isTaken = true
    kept.push(...group.records)
  }
}

export function applyBuildingBudget(
  buildings: BuildingRecord[],
  seed: number,
  budget = BUILDING_BUDGET,
): BuildingRecord[] {
  if (buildings.length <= budget) return buildings
  const groups = groupRecords(buildings, hashList(seed, 'buildingBudget'))
  const tall = groups.filter(({ height }) => height >= TALL)
  const middle = groups.filter(({ height }) => height >= MIDDLE && height < TALL)
  const low = groups.filter(({ height }) => height < MIDDLE)
  tall.sort((a, b) => b.height / 290 + b.priority - (a.height / 290 + a.priority))

  const kept: BuildingRecord[] = []
  fill(kept, tall, 0.62 * budget)
  fill(kept, middle.sort(byPriority), 0.78 * budget)
  fill(kept, low.sort(byPriority), budget)
  fill(kept, groups.sort(byPriority), budget)
  return kept
}

/** Chooses the roof features that a tile keeps. Those of dropped buildings go first. */
export function applyRoofFeatureBudget(
  buildings: readonly BuildingRecord[],
  roofFeatures: readonly BuildingRecord[],
  seed: number,
  budget = ROOF_FEATURE_BUDGET,
): BuildingRecord[] {
  const standing = new Set(buildings.map((building) => building.seedFract))
  const features = roofFeatures.filter((feature) => standing.has(feature.seedFract))
  if (features.length <= budget) return features
  const kept: BuildingRecord[] = []
  fill(kept, groupRecords(features, hashList(seed, 'roofBudget')).sort(byPriority), budget)
  return kept
}
