import { BufferAttribute, type BufferGeometry } from 'three'

/** Key of the column, half a unit wide, in which a point lies. */
const columnOf = (x: number, z: number) => 100_000 * Math.round(2 * x) + Math.round(2 * z)

/**
 * Gives every vertex an attribute `buildingTop`, the height of its building. As walls are vertical, that is the height
 * of the highest vertex on the same vertical line.
 */
export function assignBuildingTops(geometry: BufferGeometry): void {
  const { position } = geometry.attributes
  const columns = new Float64Array(position.count)
  const tops = new Map<number, number>()
  for (let i = 0; i < position.count; i++) {
    const column = columnOf(position.getX(i), position.getZ(i))
    columns[i] = column
    const top = tops.get(column)
    if (top === undefined || position.getY(i) > top) tops.set(column, position.getY(i))
  }
  const buildingTop = new Float32Array(position.count)
  for (let i = 0; i < position.count; i++) buildingTop[i] = tops.get(columns[i]) as number
  geometry.setAttribute('buildingTop', new BufferAttribute(buildingTop, 1))
}
