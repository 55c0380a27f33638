import { MathUtils } from 'three'
import type { SectionRange } from '@/core/GridCoverage'
import type { GridPoint } from '@/state/state'

/** Distance from the edge of the world that the soulmate keeps, in sections. */
const MARGIN = 2

/** Chooses a random section for the soulmate, away from the edge of the world if the world is large enough. */
export function chooseSoulmateSection({ minGX, maxGX, minGZ, maxGZ }: SectionRange): GridPoint {
  return { x: randomInside(minGX, maxGX), z: randomInside(minGZ, maxGZ) }
}

function randomInside(min: number, max: number): number {
  return max - min < 2 * MARGIN ? MathUtils.randInt(min, max) : MathUtils.randInt(min + MARGIN, max - MARGIN)
}
