import type { WorldBounds } from '@/core/GridCoverage'
import type { WorldConfig } from '@/state/worldConfig'

/** Bounds of the part of a grid section that lies inside the world, in world units. */
export function sectionBounds({ world, grid }: WorldConfig, gx: number, gz: number): WorldBounds {
  return {
    min_x: Math.max(gx * grid.pointWidth, world.min_x),
    max_x: Math.min((gx + 1) * grid.pointWidth, world.max_x),
    min_z: Math.max(gz * grid.pointHeight, world.min_z),
    max_z: Math.min((gz + 1) * grid.pointHeight, world.max_z),
  }
}
