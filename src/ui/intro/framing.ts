import { easeInOutCubic } from '@/core/maths'
import type { MapGrid, MapTile } from './cellRoulette'
import { cellMiddleU, cellMiddleV, projectX, projectY, type SlabView } from './slab'

/** Magnification of the map at the end of the zoom. */
const ZOOM = 3.35

/**
 * Writes into `view` how the slab lies on a canvas of this size. It grows and drifts a little as the seconds pass.
 * `zoom`, from 0 to 1, brings the chosen cell to where the slab's middle was.
 */
export function frameSlab(
  view: SlabView,
  { width, height }: { width: number; height: number },
  seconds: number,
  zoom: number,
  grid: MapGrid,
  chosen: MapTile,
): void {
  const grown = 0.88 + 0.12 * easeInOutCubic(Math.min(1, seconds / 1.2))
  const share = easeInOutCubic(zoom)
  view.scale = 0.48 * Math.min(width, height) * grown * (1 + 0.018 * seconds) * (1 + (ZOOM - 1) * share)
  view.x = view.y = 0
  const u = cellMiddleU(grid, chosen)
  const v = cellMiddleV(grid, chosen)
  const dx = projectX(view, u, v)
  const dy = projectY(view, u, v)
  view.x = width / 2 + 1.5 * Math.sin(0.08 * seconds) - dx * share
  view.y = 0.45 * height + Math.cos(0.06 * seconds) - dy * share
}

/** Opacity of the map: it fades in within one second, and out during the last four fifths of the zoom. */
export const mapOpacity = (seconds: number, zoom: number): number =>
  Math.min(1, seconds) * (1 - Math.max(0, (zoom - 0.2) / 0.8) ** 2)
