import { expect, it } from 'vitest'
import { landSegments, latLonToVector3, type Topology } from './landOutline'

const transform = { scale: [10, 10], translate: [0, 0] }
// A triangle: its first side, and the rest of its way in the other direction.
const arcs = [
  [
    [0, 0],
    [3, 0],
  ],
  [
    [0, 0],
    [0, 3],
    [3, -3],
  ],
]

const corners = (coasts: Float32Array) => {
  const ends: string[] = []
  for (let i = 0; i < coasts.length; i += 3) {
    const [x, y, z] = coasts.slice(i, i + 3)
    ends.push(`${Math.round((Math.asin(y) * 180) / Math.PI)},${Math.round((Math.atan2(-z, x) * 180) / Math.PI)}`)
  }
  return ends
}

it('follows the coasts through arcs that are stored once, in either direction', () => {
  const land = { type: 'GeometryCollection', geometries: [{ type: 'Polygon', arcs: [[0, -2]] }, { type: 'Point' }] }
  const coasts = landSegments({ transform, arcs, objects: { land } } as unknown as Topology, 1)
  // Latitude and longitude; where two arcs meet, the corner stands twice.
  expect(corners(coasts)).toEqual(['0,0', '0,30', '0,30', '0,30', '0,30', '30,0', '30,0', '0,0'])
})

it('has the north up and the east to the left of the viewer at longitude 0', () => {
  expect(latLonToVector3(90, 0).y).toBeCloseTo(1)
  expect(latLonToVector3(0, 0).x).toBeCloseTo(1)
  expect(latLonToVector3(0, 90, 2).z).toBeCloseTo(-2)
})
