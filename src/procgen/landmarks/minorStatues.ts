import type { CityCells } from '../CityCells'
import { distance2D, type Point, polygonCentroid } from '../geometry2d'
import type { SeedGround } from '../ground/SeedGround'
import { hash01, hashList, hashPair01 } from '../seededRandom'
import type { MinorStatue } from './LandmarkSites'

/** Places small statues in parks, at least 420 m from one another and from the great statue. */
export function placeMinorStatues(ground: SeedGround, cells: CityCells, greatStatue: Point | null): MinorStatue[] {
  const { tilesX, tilesY } = ground.frame
  const wanted = Math.min(36, 3 + Math.floor((tilesX * tilesY) / 8))
  const word = hashList(ground.seed, 'minorPick')
  const parks = ground
    .cellsInCity()
    .filter((cell) => {
      const { x, z } = cell.nominal
      if (cells.sites.isStatueCell(cell) || ground.waterSignedDist(x, z) < 90) return false
      return ground.inCentralPark(x, z) || ground.parkFieldAt(x, z) >= 0.7
    })
    .map((cell) => ({ cell, order: hashPair01(word, cell.kV, cell.kH) }))
    .sort((a, b) => a.order - b.order)

  const taken = greatStatue ? [greatStatue] : []
  const statues: MinorStatue[] = []
  for (const { cell } of parks.slice(0, Math.max(60, 5 * wanted))) {
    if (statues.length === wanted) break
    const { parkPoly } = cells.layout(cell)
    if (!parkPoly) continue
    const spot = polygonCentroid(parkPoly)
    if (ground.waterSignedDist(spot.x, spot.z) < 40 || taken.some((other) => distance2D(other, spot) < 420)) continue
    taken.push(spot)
    statues.push({ kV: cell.kV, kH: cell.kH, ...spot, ...drawStatue(ground.seed, spot) })
  }
  return statues
}

function drawStatue(seed: number, { x, z }: Point) {
  const draw = (word: string) => hash01(seed, word, Math.round(x), Math.round(z))
  return {
    pose: 1 + Math.floor(4 * draw('minorPose')),
    height: 9 + 7 * draw('minorH'),
    rotation: Math.floor(360 * draw('minorRot')),
    plinthRadius: 2.2 + 1.4 * draw('minorPR'),
    plinthHeight: 1.8 + 1.4 * draw('minorPH'),
  }
}
