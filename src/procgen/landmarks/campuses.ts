import { type Campus, tryDataCenter } from '../buildings/dataCenter'
import { distance2D, length2D, type Polygon, type Polyline, polygonClearOfSegment } from '../geometry2d'
import type { ArterialCell } from '../ground/Arterials'
import { type SeedGround, TRUNK_CLEARANCE } from '../ground/SeedGround'
import { hashList, hashPair01, rngFor } from '../seededRandom'

/** Number of cells to try. The search only goes on after it when no campus was found yet. */
const MAX_TRIALS = 300

/**
 * Chooses the cells that become data-centre campuses: one to five, far apart and mostly far out. When trunk roads cross
 * every cell, it removes some of these roads from the ground.
 */
export function chooseCampusCells(ground: SeedGround, statueCell: ArterialCell | null): ArterialCell[] {
  const { tilesX, tilesY } = ground.frame
  const wanted = Math.max(1, Math.min(5, Math.round((tilesX * tilesY) / 48)))
  const chosen = pickCampuses(candidates(ground, statueCell, true), wanted, ground)
  if (chosen.length === wanted) return chosen
  const anywhere = candidates(ground, statueCell, false)
  const second = pickCampuses(anywhere, wanted, ground)
  return second.length ? second : clearWayForCampus(anywhere, ground)
}

/** Cells that may become a campus, the best first. With `strict` they keep away from the shore and aren't narrow. */
function candidates(ground: SeedGround, statueCell: ArterialCell | null, strict: boolean): ArterialCell[] {
  const { worldW, worldH } = ground
  const reach = length2D(worldW / 2, worldH / 2) || 1
  const word = hashList(ground.seed, 'dcPick')
  const score = ({ kV, kH, nominal: { x, z } }: ArterialCell) => {
    const district = ground.districtAt(x, z)
    const fit = district === 'industrial' ? 1.4 : district === 'residential' ? 0.5 : 0
    const outwards = (0.8 * length2D(x - worldW / 2, z - worldH / 2)) / reach
    return fit + outwards - 0.6 * ground.parkFieldAt(x, z) + 0.3 * hashPair01(word, kV, kH)
  }
  return ground
    .cellsInCity()
    .filter((cell) => {
      const { x, z, width, depth } = cell.nominal
      if (cell === statueCell || ground.inCentralPark(x, z)) return false
      return ground.waterSignedDist(x, z) >= (strict ? 150 : 50) && (!strict || Math.min(width, depth) >= 240)
    })
    .map((cell) => ({ cell, score: score(cell) }))
    .sort((a, b) => b.score - a.score || a.cell.kV - b.cell.kV || a.cell.kH - b.cell.kH)
    .map(({ cell }) => cell)
}

/** Picks up to `wanted` cells that are far enough apart. Those with room for all their halls come first. */
function pickCampuses(list: readonly ArterialCell[], wanted: number, ground: SeedGround): ArterialCell[] {
  const full: ArterialCell[] = []
  const partial: ArterialCell[] = []
  let trials = 0
  for (const cell of list) {
    const found = [...full, ...partial]
    if (full.length === wanted || (trials >= MAX_TRIALS && found.length)) break
    if (!ground.diagonals.every((trunk) => isClearOf(trunk, cell.quad))) continue
    if (found.some((other) => distance2D(cell.nominal, other.nominal) < 1.25 * ground.frame.tileSize)) continue
    trials++
    const campus = tryCampus(cell, ground)
    if (campus) (campus.mainHalls === campus.requestedRows ? full : partial).push(cell)
  }
  return [...full, ...partial].slice(0, wanted)
}

/** Finds a cell for one campus where trunk roads cross every cell, and removes the roads through it. */
function clearWayForCampus(list: readonly ArterialCell[], ground: SeedGround): ArterialCell[] {
  const trunks = ground.diagonals
  if (!trunks.length) return []
  ground.diagonals = []
  const cell = list.find((candidate) => tryCampus(candidate, ground))
  ground.diagonals = cell ? trunks.filter((trunk) => isClearOf(trunk, cell.quad)) : trunks
  return cell ? [cell] : []
}

/** Builds the halls of a cell on trial, with the random numbers that the city itself uses. Null when no hall fits. */
function tryCampus(cell: ArterialCell, ground: SeedGround): Campus | null {
  const random = rngFor(ground.seed, 'bldg', cell.kV, cell.kH)
  const campus = tryDataCenter(cell.quad, { ground, random, out: [] })
  return campus?.mainHalls ? campus : null
}

const isClearOf = ([a, b]: Polyline, quad: Polygon): boolean =>
  polygonClearOfSegment(quad, a, b, TRUNK_CLEARANCE.building)
