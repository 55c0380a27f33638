import { expect, it } from 'vitest'
import { landSegments, latLonToVector3, type Topology } from './landOutline'

const transform = { scale: [10, 10], translate: [0, 0] }
// Two arcs of a triangle: its first side, and the other two in the opposite direction.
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
  // Latitude and longitude of both ends of each segment. Where two arcs meet, there is a segment without length.
  expect(corners(coasts)).toEqual(['0,0', '0,30', '0,30', '0,30', '0,30', '30,0', '30,0', '0,0'])
})

it('puts the north pole on +y, longitude 0 on +x and longitude 90 on -z', () => {
  expect(latLonToVector3(90, 0).y).toBeCloseTo(1)
  expect(latLonToVector3(0, 0).x).toBeCloseTo(1)
  expect(latLonToVector3(0, 90, 2).z).toBeCloseTo(-2)
})
