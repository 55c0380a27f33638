import type { CityCells } from '../CityCells'
import { distance2D, type Point, polygonCentroid } from '../geometry2d'
import type { ArterialCell } from '../ground/Arterials'
import type { CityFrame } from '../ground/CityGround'
import type { SeedGround } from '../ground/SeedGround'

/** Where a statue stands, and its tile, counted from the city's north-west corner. */
export interface StatueSite extends Point {
  gx: number
  gz: number
}

/** The cell nearest to the middle of the city that lies at least 120 m from the water, or 40 m if there is none. */
export function chooseStatueCell(ground: SeedGround): ArterialCell | null {
  const middle = { x: ground.worldW / 2, z: ground.worldH / 2 }
  const nearest = (cells: readonly ArterialCell[], fromWater: number) => {
    let best: ArterialCell | null = null
    for (const cell of cells) {
      if (ground.waterSignedDist(cell.nominal.x, cell.nominal.z) < fromWater) continue
      if (!best || distance2D(cell.nominal, middle) < distance2D(best.nominal, middle)) best = cell
    }
    return best
  }
  return nearest(ground.cellsInCity(), 120) ?? nearest(ground.arterials.cells, 40)
}

/**
 * Finds the place of the great statue: the middle of its park or of its cell, whichever is further from the water. Null
 * when that is less than 30 m away.
 */
export function findStatueSite(
  statueCell: ArterialCell | null,
  ground: SeedGround,
  cells: CityCells,
): StatueSite | null {
  if (!statueCell) return null
  const { parkPoly, center } = cells.layout(statueCell)
  const spots = [...(parkPoly ? [polygonCentroid(parkPoly)] : []), center].map((spot) => ({
    x: Math.max(100, Math.min(ground.worldW - 100, spot.x)),
    z: Math.max(100, Math.min(ground.worldH - 100, spot.z)),
  }))
  const fromWater = ({ x, z }: Point) => ground.waterSignedDist(x, z)
  const best = spots.reduce((a, b) => (fromWater(b) > fromWater(a) ? b : a))
  return fromWater(best) < 30 ? null : onTile(best, ground.frame)
}

export function onTile({ x, z }: Point, { tilesX, tilesY, tileSize }: CityFrame): StatueSite {
  const index = (at: number, count: number) => Math.min(count - 1, Math.max(0, Math.floor(at / tileSize)))
  return { x, z, gx: index(x, tilesX), gz: index(z, tilesY) }
}
