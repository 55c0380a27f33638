/*
 * Checks that `shapeOf` merges an indexed mesh with a mirrored one that lacks index and normals,
 * and returns null for an empty group.
 */
import { BoxGeometry, Group, Mesh, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { shapeOf } from './models'

test('the meshes of a model are merged, each in its place and with its faces outwards', () => {
  const wing = new BoxGeometry(2, 1, 1).translate(1, 0, 0)
  const bare = wing.clone().toNonIndexed().deleteAttribute('normal').deleteAttribute('uv')
  const mirrored = new Mesh(bare)
  mirrored.scale.x = -1
  const shoulders = new Group().add(new Mesh(wing), mirrored)
  shoulders.position.y = 5
  const shape = shapeOf(new Group().add(shoulders))

  shape?.computeBoundingBox()
  // The wing spans x from 0 to 2 and its mirror image -2 to 0; the raised group shifts y from ±0.5
  // to 4.5 and 5.5.
  expect(shape?.boundingBox).toMatchObject({ min: { x: -2, y: 4.5 }, max: { x: 2, y: 5.5 } })
  const [a, b, c, normal] = Array.from({ length: 4 }, () => new Vector3())
  const { position, normal: normals } = shape?.attributes ?? {}
  const corners = Array.from(shape?.index?.array ?? [])
  expect(corners).toHaveLength(2 * 36)
  for (let i = 0; i < corners.length; i += 3) {
    const [pa, pb, pc] = [a, b, c].map((corner, k) => corner.fromBufferAttribute(position, corners[i + k]))
    // The cross product follows the corner order, so a mirrored triangle that wasn't reversed
    // would give -1 here, not 1.
    const outwards = pb.clone().sub(pa).cross(pc.clone().sub(pa)).normalize()
    expect(outwards.dot(normal.fromBufferAttribute(normals, corners[i]))).toBeCloseTo(1)
  }
  expect(shapeOf(new Group())).toBeNull()
})
