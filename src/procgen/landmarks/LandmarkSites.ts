import type { Point } from '../geometry2d'
import type { GroundCell } from '../ground/CityGround'

type CellName = Pick<GroundCell, 'kV' | 'kH'>

/** A statue 9 to 16 m tall, on a plinth in a park. */
export interface MinorStatue extends CellName, Point {
  /** Number of the model, 1 to 4. */
  pose: number
  /** Height of the statue without its plinth, metres. */
  height: number
  /** Heading of the statue, whole degrees. */
  rotation: number
  plinthRadius: number
  plinthHeight: number
}

/**
 * Cells that a generated city keeps for its statues and campuses. Empty for a real city, which has landmarks of its
 * own.
 */
export class LandmarkSites {
  /** The cell that is a park around the great statue. */
  statueCell: CellName | null = null
  /** Keys of the cells that are data-centre campuses. */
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
