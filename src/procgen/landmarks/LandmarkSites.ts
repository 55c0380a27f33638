import type { Point } from '../geometry2d'
import type { GroundCell } from '../ground/CityGround'

type CellName = Pick<GroundCell, 'kV' | 'kH'>

/** A statue of a person's height or five, on a plinth in a park. */
export interface MinorStatue extends CellName, Point {
  /** Which model: 1 to 4. */
  pose: number
  /** Metres. */
  height: number
  /** Whole degrees. */
  rotation: number
  plinthRadius: number
  plinthHeight: number
}

/** Cells that a plan keeps for its own landmarks. A real city has its own, and none of these. */
export class LandmarkSites {
  /** A park around the great statue. */
  statueCell: CellName | null = null
  /** Data-centre campuses, by their cells' keys. */
  dataCenterKeys: ReadonlySet<string> = new Set()
  minorStatues: MinorStatue[] = []

  isStatueCell(cell: CellName): boolean {
    return this.statueCell !== null && isSame(this.statueCell, cell)
  }

  minorStatueAt(cell: CellName): MinorStatue | null {
    return this.minorStatues.find((statue) => isSame(statue, cell)) ?? null
  }
}

const isSame = (a: CellName, b: CellName): boolean => a.kV === b.kV && a.kH === b.kH
