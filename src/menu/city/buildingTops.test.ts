/*
 * Checks how `assignBuildingTops` groups vertices into columns.
 */
import { BufferGeometry, Float32BufferAttribute } from 'three'
import { expect, test } from 'vitest'
import { assignBuildingTops } from './buildingTops'

test('every vertex gets the height of its own wall', () => {
  // 0.1 rounds to the column of 0, but 0.25 doubles to 0.5 and rounds up to 1, so the last vertex
  // keeps its own 7.
  const corners = [0, 0, 0, 0, 40, 0, 0.1, 20, 0.1, 5, 0, 5, 5, 90, 5, 0.25, 7, 0]
  const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3))
  assignBuildingTops(geometry)
  expect([...geometry.attributes.buildingTop.array]).toEqual([40, 40, 40, 90, 90, 7])
})
