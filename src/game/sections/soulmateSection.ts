import { MathUtils } from 'three'
import type { SectionRange } from '@/core/GridCoverage'
import type { GridPoint } from '@/state/state'

/** Sections from the edge of the world. */
const MARGIN = 2

/** Anywhere but at the edge of the world, unless there is nothing else. */
export function chooseSoulmateSection({ minGX, maxGX, minGZ, maxGZ }: SectionRange): GridPoint {
  return { x: randomInside(minGX, maxGX), z: randomInside(minGZ, maxGZ) }
}

function randomInside(min: number, max: number): number {
  return max - min < 2 * MARGIN ? MathUtils.randInt(min, max) : MathUtils.randInt(min + MARGIN, max - MARGIN)
}
