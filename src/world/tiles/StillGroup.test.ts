import { Group, Object3D } from 'three'
import { expect, it, vi } from 'vitest'
import { StillGroup } from './StillGroup'

it('follows its parent, and costs nothing while the parent doesn’t move', () => {
  const house = new Object3D()
  house.position.x = 5
  const tile = new StillGroup()
  const city = new Group().add(tile.add(new Group().add(house)))
  city.matrixAutoUpdate = false
  tile.standStill()
  city.updateMatrixWorld()
  expect(house.matrixWorld.elements[12]).toBe(5)
  const update = vi.spyOn(house, 'updateMatrixWorld')
  city.updateMatrixWorld()
  expect(update).not.toHaveBeenCalled()
  city.position.x = 100
  city.updateMatrix()
  city.updateMatrixWorld()
  expect(house.matrixWorld.elements[12]).toBe(105)
})
