import { BufferAttribute, type BufferGeometry } from 'three'

/** A name for the column of half a unit in which a place lies. */
const columnOf = (x: number, z: number) => 100_000 * Math.round(2 * x) + Math.round(2 * z)

/**
 * Tells every vertex how high the building is that it belongs to: as high as the highest vertex above or below it. Walls
 * stand upright, so that holds for all of them.
 */
export function assignBuildingTops(geometry: BufferGeometry): void {
  const { position } = geometry.attributes
  const columns = Float64Array.from({ length: position.count }, (_, i) => columnOf(position.getX(i), position.getZ(i)))
  const tops = new Map<number, number>()
  for (const [i, column] of columns.entries()) {
    const y = position.getY(i)
    if (y > (tops.get(column) ?? Number.NEGATIVE_INFINITY)) tops.set(column, y)
  }
  const buildingTop = Float32Array.from(columns, (column) => tops.get(column) as number)
  geometry.setAttribute('buildingTop', new BufferAttribute(buildingTop, 1))
}
