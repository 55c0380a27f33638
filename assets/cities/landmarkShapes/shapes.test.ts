/*
 * Builds shapes into real triangles and measures those: the sign of the volume tells whether faces
 * look outwards, and the largest and smallest coordinates tell the size. General forms are tried
 * with one made-up size, famous shapes with the landmark that has the same key.
 */
import { expect, test } from 'vitest'
import { GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { Facade, Roof } from '@/procgen/records'
import { mapCityIds, sketchLandmarks } from '../landmarks'
import { famous, forms } from './index'
import { Sculptor } from './Sculptor'

function build(heading: number, draw: (s: Sculptor) => void) {
  const out = new GeometryAccumulator()
  draw(new Sculptor(out, 0, 0, heading).paint(Facade.stone, Roof.metal))
  const geometry = out.build()
  if (!geometry) throw new Error('nothing was built')
  return geometry
}

/** The volume of a shape, which is negative if its faces look inwards. */
function volume({ position, index }: { position: Float32Array; index: Uint32Array }): number {
  // Each triangle forms a tetrahedron with the origin, whose signed volume is a · (b × c) / 6.
  // What lies outside a closed shape cancels out in the sum.
  let sum = 0
  for (let i = 0; i < index.length; i += 3) {
    const [[ax, ay, az], [bx, by, bz], [cx, cy, cz]] = [0, 1, 2].map((k) =>
      position.subarray(3 * index[i + k], 3 * index[i + k] + 3),
    )
    sum += ax * (by * cz - bz * cy) + ay * (bz * cx - bx * cz) + az * (bx * cy - by * cx)
  }
  return sum / 6
}

// The house is 6 * 8 * 7.5 = 360 of walls and 6 * 8 * 5 / 2 = 120 of roof. A precision of -1
// allows a difference of less than 5.
test.each<[string, number, (s: Sculptor) => void]>([
  ['box', 480, (s) => s.box(0, 0, 6, 8, 0, 10)],
  ['pyramid', 160, (s) => s.pyramid(0, 0, 6, 8, 0, 10)],
  ['beam', 40, (s) => s.beam([1, 2, 3], [1, 2, 13], 2)],
  ['upright beam', 40, (s) => s.beam([1, 0, 3], [1, 10, 3], 2)],
  ['house', 480, (s) => s.gabled(0, 0, 6, 8, 0, 7.5, 12.5)],
])('a %s is closed and looks outwards', (_, expected, draw) => {
  // Shapes have no floors. They stand on the ground, at height 0, where a floor adds nothing to the volume.
  expect(volume(build(30, draw))).toBeCloseTo(expected, -1)
})

test.each(Object.entries(forms))('a %s is as large as its landmark', (form, shape) => {
  const size = { width: 60, depth: 50, height: 40 }
  const { position } = build(180, (s) => shape(s, size))
  // Reach counts from the middle, so an exact fit gives 0.5 of the width; 0.75 leaves room for
  // parts that jut out.
  const reach = [0, 1, 2].map((axis) => Math.max(...position.filter((_, i) => i % 3 === axis)))
  expect(reach[1]).toBeCloseTo(size.height, -0.5)
  expect([reach[0] < 0.75 * size.width, reach[2] < 0.75 * size.depth], form).toEqual([true, true])
})

test('the front looks where the landmark says', () => {
  // The box covers z 18 to 22 before the turn. Heading 90 must bring its front to positive x, so
  // the smallest x is 18.
  const { position } = build(90, (s) => s.box(0, 20, 4, 4, 0, 5))
  expect(Math.min(...position.filter((_, i) => i % 3 === 0))).toBeCloseTo(18)
})

test.each<[string, (s: Sculptor) => void]>([
  ['to the front', (s) => s.gabled(0, 0, 12, 8, 0, 5, 8)],
  ['to the side', (s) => s.gabled(0, 0, 8, 12, 0, 5, 8, 'z')],
])('the seams of a metal roof run down slopes %s', (_, draw) => {
  const { normal, uv } = build(30, draw)
  // There are two uv values but three normal values per corner, so u at i belongs to the normal's
  // y at 1.5 * i + 1. These slopes rise 3 over 4, which gives a y of 0.8.
  const acrossSeams = uv.filter((__, i) => i % 2 === 0 && normal[1.5 * i + 1] > 0.7 && normal[1.5 * i + 1] < 0.9)
  expect(Array.from(acrossSeams, (u) => Math.abs(u).toFixed(2))).toEqual(Array(8).fill('0.60'))
})

const known = new Map(mapCityIds.flatMap(sketchLandmarks).map((landmark) => [landmark.key, landmark]))
test.each(Object.entries(famous))('%s has the size that its table says, and looks outwards', (key, shape) => {
  const landmark = known.get(key)
  if (!landmark) throw new Error('no landmark has this key')
  const { width, depth, height, names } = landmark
  const geometry = build(180, (s) => shape(s, landmark))
  const size = [0, 1, 2].map((axis) => {
    const values = geometry.position.filter((_, i) => i % 3 === axis)
    return axis === 1 ? Math.max(...values) : Math.max(...values) - Math.min(...values)
  })
  const parts = size.map((metres, axis) => Math.round((10 * metres) / [width, height, depth][axis]) / 10)
  const fits = parts[0] < 1.25 && Math.abs(parts[1] - 1) < 0.15 && parts[2] < 1.45
  // The ratios are compared with themselves only to show them when a test fails.
  expect([names.en, parts, fits, volume(geometry) > 0]).toEqual([names.en, parts, true, true])
})
