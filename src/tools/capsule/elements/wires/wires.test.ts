import { BoxGeometry, type InstancedMesh, Matrix4, PerspectiveCamera, Vector3 } from 'three'
import { expect, test, vi } from 'vitest'
import { generateCatenaryPoints, WIRES, wireEnds } from '@/menu/wires/catenary'
import { createParams } from '../../params/applyLook'
import type { Poster } from '../Poster'
import { Resources } from '../Resources'
import { createStreetlights } from '../streetlights/createStreetlights'
import { createWires } from './createWires'

vi.mock('@/render/models', () => ({ readModel: async () => ({}), shapeOf: () => new BoxGeometry() }))

test('birds sit on three wires in turn, and nowhere when there are none', async () => {
  const params = { ...createParams('Main', 'Arctic'), perchedPigeonCount: 7, perchedPigeonOffsetY: 0 }
  const { object, refresh } = createWires(params, new PerspectiveCamera(), { resources: new Resources() } as Poster)
  const birds = () => object.getObjectByProperty('isInstancedMesh', true) as InstancedMesh | undefined
  refresh?.()
  await vi.waitUntil(birds)

  const wires = WIRES.slice(0, 3).map((wire) =>
    generateCatenaryPoints(...wireEnds(wire, params), wire.sag * params.wiresSag, 2000),
  )
  const place = new Matrix4()
  for (let i = 0; i < 7; i++) {
    birds()?.getMatrixAt(i, place)
    const feet = new Vector3().setFromMatrixPosition(place)
    expect(Math.min(...wires[i % 3].map((point) => point.distanceTo(feet)))).toBeLessThan(0.02)
  }
  expect(birds()?.count).toBe(7)

  params.showWires = false
  refresh?.()
  expect(object.children).toHaveLength(0)
})

test.each([
  [1, [-3]],
  [3, [-3, 2.5, 8]],
])('%i lights stand in a row', (streetlightCount, places) => {
  const { object, refresh } = createStreetlights({ ...createParams('Main', 'Arctic'), streetlightCount })
  refresh?.()
  expect(object.children.map(({ position }) => position.x)).toEqual(places)
})
