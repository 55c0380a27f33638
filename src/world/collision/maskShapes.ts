import type { BuildingForcefield } from './BuildingForcefield'

/** Whether a cell of the mask is built on. False outside the 8 × 8 cells. */
export function isMaskCellSet(
  { maskLo, maskHi }: Pick<BuildingForcefield, 'maskLo' | 'maskHi'>,
  column: number,
  row: number,
): boolean {
  if (column < 0 || column > 7 || row < 0 || row > 7) return false
  const bit = 8 * row + column
  return (((bit < 32 ? maskLo : maskHi) ?? 0) & (1 << (bit & 31))) !== 0
}

/**
 * Computes `maskRects`, a few rectangles that cover the built-on cells, and `maskEdges`, the outline of these cells.
 */
export function buildForcefieldMaskShapes(
  field: Pick<BuildingForcefield, 'x' | 'z' | 'maskLo' | 'maskHi' | 'maskRects' | 'maskEdges'>,
  cell: number,
): void {
  const [left, top] = [field.x - 4 * cell, field.z - 4 * cell]
  const rects: number[] = []
  const edges: number[] = []
  const taken = new Set<number>()
  const isFree = (column: number, row: number) => isMaskCellSet(field, column, row) && !taken.has(8 * row + column)

  for (let row = 0; row < 8; row++) {
    for (let column = 0; column < 8; column++) {
      if (!isMaskCellSet(field, column, row)) continue
      const [x0, z0] = [left + column * cell, top + row * cell]
      const [x1, z1] = [x0 + cell, z0 + cell]
      if (!isMaskCellSet(field, column - 1, row)) edges.push(x0, z0, x0, z1, -1, 0)
      if (!isMaskCellSet(field, column + 1, row)) edges.push(x1, z0, x1, z1, 1, 0)
      if (!isMaskCellSet(field, column, row - 1)) edges.push(x0, z0, x1, z0, 0, -1)
      if (!isMaskCellSet(field, column, row + 1)) edges.push(x0, z1, x1, z1, 0, 1)
      if (taken.has(8 * row + column)) continue

      let width = 1
      while (isFree(column + width, row)) width++
      const isRowFree = (at: number) => {
        for (let i = 0; i < width; i++) if (!isFree(column + i, at)) return false
        return true
      }
      let depth = 1
      while (isRowFree(row + depth)) depth++
      for (let i = 0; i < width * depth; i++) taken.add(8 * (row + Math.floor(i / width)) + column + (i % width))
      const [halfX, halfZ] = [(width * cell) / 2, (depth * cell) / 2]
      rects.push(x0 + halfX, z0 + halfZ, halfX, halfZ)
    }
  }
  field.maskRects = new Float32Array(rects)
  field.maskEdges = new Float32Array(edges)
}
