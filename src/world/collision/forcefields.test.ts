/*
 * Checks how solid shapes are extracted, masked, baked and decoded, mostly by comparing results
 * with coordinates worked out by hand. Small meshes are built in code and sent through the
 * extraction, once with walls and once with boxes. Mask outlines and the planar tests get plain
 * numbers instead. The tests of baked files encode a tower, alter single properties of the result
 * and decode it again, so they depend on baking and extraction agreeing.
 */
import { BoxGeometry, BufferAttribute, BufferGeometry, Group, Mesh, type Object3D } from 'three'
import { describe, expect, it } from 'vitest'
import { decodeForcefields, encodeForcefields } from './bakedForcefields'
import { bakeForcefields } from './bakeForcefields'
import { computeBuildingForcefields, type Extraction } from './extractForcefields'
import { type ForcefieldConfig, hashForcefieldConfig, mergeForcefieldConfig } from './forcefieldConfig'
import { buildForcefieldMaskShapes } from './maskShapes'
import { pointInTriangle, segmentsIntersect, triangleOverlapsRect } from './planar'

const config = mergeForcefieldConfig('london')
/**
 * Sends the same kinds of meshes down the path with boxes and bins.
 */
const boxes = { ...config, facadeSegments: false }

type Quad = [x: number, y: number, z: number][]

/** A mesh of quads. Each is visible from the side on which its corners run counter-clockwise. */
function walls(...quads: Quad[]): Mesh {
  // Both triangles start at the first corner and keep the order of the quad, so they face the same
  // way.
  const corners = quads.flatMap(([a, b, c, d]) => [a, b, c, a, c, d]).flat()
  return new Mesh(new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(corners), 3)))
}

/** A wall that faces +z. */
const wall = (fromX: number, toX: number, height = 20, z = 5): Quad => [
  [fromX, 0, z],
  [toX, 0, z],
  [toX, height, z],
  [fromX, height, z],
]

const box = (width: number, height: number, depth: number): Mesh => {
  const mesh = new Mesh(new BoxGeometry(width, height, depth))
  // `BoxGeometry` is centred on its origin, so lifting it by half its height puts its base at y =
  // 0.
  mesh.position.y = height / 2
  return mesh
}

/**
 * `options` is spread last and can therefore replace any argument, including the root.
 */
async function extract(part: Object3D, settings: ForcefieldConfig = config, options: Partial<Extraction> = {}) {
  const rootObject = new Group().add(part)
  return computeBuildingForcefields({ rootObject, config: settings, isBuildingMesh: () => true, ...options })
}

it('recognises the settings with which files were baked', () => {
  // Pinned on purpose as a literal: a changed default, a new key or a new version alters it, and
  // decoding then refuses files baked before.
  expect(hashForcefieldConfig(config)).toBe('b95ee3c0')
  // Without settings only "v2" is hashed: 5381 × 33 + 118 = 177691, and 177691 × 33 + 50 =
  // 5863853, which is 5979ad in hexadecimal.
  expect(hashForcefieldConfig({})).toBe('5979ad')
  // Even a value of 0 counts, because the name of the key is part of the hashed text.
  expect(hashForcefieldConfig({ ...config, footprintMaskResolution: 0 })).not.toBe('b95ee3c0')
})

describe('walls of a tile', () => {
  it('makes one wall of two triangles, and keeps its height while the city is raised', async () => {
    const { circles } = await extract(walls(wall(0, 10)))
    // The position is the middle of the wall, and `broadR` is half its length of 10 plus the
    // padding of 0.5.
    expect(circles).toEqual([
      expect.objectContaining({ x: 5, z: 5, r: 0, halfX: null, broadR: 5.5, yMin: 0, yMax: 20 }),
    ])
    expect(circles?.[0]).toMatchObject({ segmentAX: 0, segmentAZ: 5, segmentBX: 10, segmentBZ: 5 })
    expect(circles?.[0]).toMatchObject({ segmentNX: 0, segmentNZ: 1, segmentTwoSided: false, segmentPadding: 0.5 })
    // The mesh itself stays at y = 0 here, so subtracting the raise of 60 moves the wall from 0
    // and 20 to -60 and -40.
    const raised = await extract(walls(wall(0, 10)), config, { forcefieldYOffset: 60 })
    expect(raised.circles?.[0]).toMatchObject({ yMin: -60, yMax: -40 })
  })

  // The numbers lie close to the limits on either side. In the case of walls 1.9 high, the roof at
  // y = 9 makes the whole mesh higher than `minHeight`, so that the mesh isn't dropped before its
  // walls are judged.
  it.each<[string, number, Quad[]]>([
    ['joins walls in line with a gap of 0.15', 1, [wall(0, 10), wall(10.15, 20)]],
    ['leaves a gap of 0.2 open', 2, [wall(0, 10), wall(10.2, 20)]],
    ['keeps walls of different heights apart', 2, [wall(0, 10), wall(10, 20, 30)]],
    [
      'ignores roofs',
      0,
      [
        [
          [0, 9, 0],
          [0, 9, 10],
          [10, 9, 10],
          [10, 9, 0],
        ],
      ],
    ],
    [
      'ignores what is lower than 2',
      0,
      [
        wall(0, 10, 1.9),
        [
          [0, 9, 0],
          [0, 9, 10],
          [10, 9, 10],
          [10, 9, 0],
        ],
      ],
    ],
    ['ignores what is shorter than 2', 0, [wall(0, 1.9)]],
  ])('%s', async (_, count, quads) => {
    expect((await extract(walls(...quads))).circles).toHaveLength(count)
  })

  it('blocks from both sides where neighbours share a wall, also beyond the shorter one', async () => {
    // The second wall runs from 10 back to 0 and so faces -z. The two merge into one, which keeps
    // the normal towards +z.
    const shared = await extract(walls(wall(0, 10), wall(10, 0)))
    expect(shared.circles).toHaveLength(1)
    expect(shared.circles?.[0]).toMatchObject({ segmentTwoSided: true, segmentNX: 0, segmentNZ: 1 })
    // Two houses in a row, and on the other side of the wall a third that extends beyond them.
    const row = await extract(walls(wall(0, 10), wall(10, 20), wall(25, 15)))
    expect(row.circles).toHaveLength(1)
    // The sides overlap only from 15 to 20, yet the whole length from 0 to 25 becomes one wall
    // that blocks both ways.
    expect(row.circles?.[0]).toMatchObject({ segmentAX: 0, segmentBX: 25, segmentTwoSided: true })
  })

  it('leaves out low buildings and those that no bird reaches, but returns all heights', async () => {
    const tops = async (y: number) => {
      const mesh = box(10, 20, 10)
      // The box is 20 high, so its top lies at `y`.
      mesh.position.y = y - 10
      return (await extract(mesh)).circles
    }
    expect(await tops(-150)).toHaveLength(4)
    expect(await tops(-150.5)).toHaveLength(0)
    const heights = { collectHeights: true, minCollectHeight: 5 }
    expect(await extract(box(10, 6.9, 10), config, heights)).toMatchObject({
      circles: [],
      buildingHeights: [expect.closeTo(6.9)],
    })
  })

  it('stops when the tile is removed', async () => {
    // 3000 quads have 18000 vertices, more than one chunk of 16384, so `yieldFn` is asked before
    // the second. With 2730 quads it would never be called.
    const many = walls(...Array.from({ length: 3000 }, (_, i) => wall(0, 10, 20, i)))
    expect(await extract(many, config, { yieldFn: async () => false })).toEqual({
      completed: false,
      circles: null,
      buildingHeights: null,
    })
  })
})

describe('boxes in place of walls', () => {
  it('puts a box around a building, a bin around each part of a wide one, and nothing around a huge one', async () => {
    const [field] = (await extract(box(20, 30, 40), boxes)).circles ?? []
    expect(field).toMatchObject({ halfX: 10.5, halfZ: 20.5, yMin: 0, yMax: 30 })
    // `r` is half the diagonal of 20 by 40 plus 0.5, whereas `broadR` is the diagonal of the
    // padded half sizes.
    expect([field.r, field.broadR].map((value) => value.toFixed(2))).toEqual(['22.86', '23.03'])

    const wide = box(200, 10, 30)
    wide.position.set(100, 5, 15)
    // All vertices lie at x = 0 or x = 200, so only the bins at the ends are filled. Each has no
    // width of its own, which leaves the padding of 0.5 as `halfX`.
    expect((await extract(wide, boxes)).circles).toEqual([
      expect.objectContaining({ x: 200, z: 15, halfX: 0.5, halfZ: 15.5, r: 15.5, yMin: 0, yMax: 10 }),
      expect.objectContaining({ x: 0, z: 15 }),
    ])
    expect((await extract(box(3000, 30, 10), boxes)).circles).toEqual([])
  })

  it('marks the cells that a wide building covers between its corners', async () => {
    const wide = box(200, 10, 30)
    wide.position.set(100, 5, 15)
    const { circles } = await extract(wide, { ...boxes, footprintMaskResolution: 8 })
    // This bin spans x from 40 to 80 and contains no vertex, so it exists only because triangles
    // cross it.
    const middle = circles?.find(({ x, z }) => x === 60 && z === 20)
    // Cells are 5 wide. The building ends at z = 30 and so fills six rows, and the seventh counts
    // because it touches that edge: 7 × 8 = 56 bits, 32 in `maskLo` and 24 in `maskHi`.
    expect(middle).toMatchObject({ halfX: 20.5, maskLo: 0xffffffff, maskHi: 0x00ffffff })
  })

  it('merges small buildings into a circle', async () => {
    const [a, b] = [box(6, 10, 6), box(6, 14, 6)]
    b.position.x = 4
    const { circles } = await extract(new Group().add(a, b), { ...boxes, useBinning: true })
    // Both centres fall in the same cell of 14, so x is the mean of 0 and 4, and the top is that
    // of the higher building.
    expect(circles).toEqual([expect.objectContaining({ x: 2, z: 0, halfX: null, yMin: 0, yMax: 14 })])
  })
})

it('covers built-on cells with few rectangles and one outline', () => {
  const shapes = (maskLo: number, maskHi: number) => {
    const field = { x: 20, z: 20, maskLo, maskHi, maskRects: new Float32Array(), maskEdges: new Float32Array() }
    // The results are stored in the field itself, in place of the empty arrays.
    buildForcefieldMaskShapes(field, 5)
    return field
  }
  const full = shapes(0xffffffff, 0xffffffff)
  // A rectangle is a centre followed by half sizes: 8 cells of 5 around 20 reach from 0 to 40.
  expect([...full.maskRects]).toEqual([20, 20, 20, 20])
  // An edge takes six numbers. Only the outer sides of cells remain, 8 on each of the four sides.
  expect(full.maskEdges.length / 6).toBe(32)
  const single = shapes(0, 0x80000000)
  // The highest bit is the last cell, from 35 to 40 on both axes.
  expect([...single.maskRects]).toEqual([37.5, 37.5, 2.5, 2.5])
  expect(single.maskEdges.length / 6).toBe(4)
  expect(shapes(0x0301, 0).maskRects.length / 4).toBe(2) // an L
})

it('treats touching as overlapping, and parallel lines as separate', () => {
  expect(pointInTriangle(5, 0, 0, 0, 10, 0, 0, 10)).toBe(true)
  expect(pointInTriangle(6, 6, 0, 0, 10, 0, 0, 10)).toBe(false)
  // The two overlap from 5 to 10, but lie on one line and therefore don't count as crossing.
  expect(segmentsIntersect(0, 0, 10, 0, 5, 0, 15, 0)).toBe(false)
  expect(segmentsIntersect(0, 0, 10, 0, 5, -5, 5, 0)).toBe(true)
  // The rectangle lies entirely inside the triangle, so no edges cross and no corner of the
  // triangle is in it.
  expect(triangleOverlapsRect(0, 0, 100, 0, 0, 100, 10, 10, 20, 20)).toBe(true)
  expect(triangleOverlapsRect(0, 0, 5, 0, 0, 5, 10, 10, 20, 20)).toBe(false)
})

describe('baked files', () => {
  const file = async (change: object = {}, settings = config) => {
    const tower = box(20, 200, 30)
    // Baking receives bare positions without a mesh matrix, so the geometry itself has to stand on
    // y = 0.
    tower.geometry.translate(0, 100, 0)
    const { array } = tower.geometry.getAttribute('position')
    const index = tower.geometry.index?.array as Uint16Array
    // Always baked with the default settings. `settings` only affects decoding.
    const baked = await bakeForcefields([{ position: array as Float32Array, index }], { x: 761.5, z: 2284.5 }, config)
    return decodeForcefields(JSON.stringify({ ...baked, ...change }), settings)
  }

  it('contain the same walls that the game computes from the meshes', async () => {
    const tower = box(20, 200, 30)
    // Reaches from -300 to -100, where baking puts the tower too. Its top is above
    // `minReachableYMax`, so its four walls are kept.
    tower.position.set(761.5, -200, 2284.5)
    const { circles } = await extract(tower)
    expect((await file())?.circles).toEqual(circles)
    expect(circles).toHaveLength(4)
  })

  // Each case spoils one property of an otherwise valid file. Four walls take 56 bytes, so a count
  // of 5 expects 70. Heights may be absent, but not null. Zeroed data puts the start and end of a
  // wall at the same point.
  it.each<[string, object]>([
    ['other settings', { configHash: 'b95ee3c1' }],
    ['a missing byte', { count: 5 }],
    ['a stride as text', { segmentStride: '14' }],
    ['invalid Base64', { segmentData: '%' }],
    ['invalid heights', { buildingHeights: null }],
    ['a wall without length', { segmentData: btoa('\0'.repeat(4 * 14)) }],
  ])('are refused with %s', async (_, change) => {
    expect(await file(change)).toBeNull()
  })

  it('may contain no walls, or walls that block from both sides', async () => {
    expect((await file({ count: 0, segmentData: '' }))?.circles).toEqual([])
    // Refused by the hash, which covers `facadeSegments`, before any wall is read.
    expect(await file({}, { ...config, facadeSegments: false })).toBeNull()
    const { circles } = await extract(walls(wall(0, 10), wall(10, 0)))
    const text = JSON.stringify(encodeForcefields(circles ?? [], config, { x: 0, z: 0 }))
    // A wall that blocks both ways is stored with a normal of 0, yet decoding has to restore all
    // its fields, including the normal towards +z.
    expect(decodeForcefields(text, config)?.circles).toEqual(circles)
  })

  it('may contain boxes, with a mask or their own size', () => {
    const cols = { x: [20, 90], z: [20, 90], yMin: [0, 0], yMax: [9, 9] }
    const nonMasked = { indices: [1], r: [7], halfX: [5], halfZ: [5], broadR: [7.5] }
    const read = (change: object) => {
      // Eight bytes per shape, lowest byte first: the first shape has only its first cell set, the
      // second has none and must be listed in `nonMasked`.
      const maskBits = btoa(`\x01${'\0'.repeat(15)}`)
      const configHash = hashForcefieldConfig(config)
      const data = { configHash, count: 2, cols, maskEncoding: 'occupancy8-v2', nonMasked, maskBits, ...change }
      return decodeForcefields(JSON.stringify(data), config)?.circles
    }
    // The fixed half size is 40 / 2 + 0.5 = 20.5, and `r` is that times the square root of 2.
    expect(read({})).toEqual([
      expect.objectContaining({ halfX: 20.5, halfZ: 20.5, r: expect.closeTo(28.991, 3), maskLo: 1, maskHi: 0 }),
      expect.objectContaining({ halfX: 5, r: 7, broadR: 7.5, maskLo: 0 }),
    ])
    // Shape 0 has a mask and so may not be listed with its own size.
    expect(read({ nonMasked: { ...nonMasked, indices: [0] } })).toBeUndefined()
    const plain = { ...cols, r: [3, 4], broadR: [3, 4], halfX: [null, 2], halfZ: [null, 2] }
    // `JSON.stringify` drops undefined properties, so this file has no masks and takes its sizes
    // from the columns.
    expect(read({ cols: plain, maskEncoding: undefined, maskBits: undefined })).toMatchObject([
      { r: 3, halfX: null },
      { r: 4, halfX: 2 },
    ])
    // The first shape has a `halfZ` but no `halfX`, and is neither a box nor a circle.
    expect(read({ cols: { ...plain, halfZ: [1, 2] }, maskEncoding: undefined })).toBeUndefined()
  })
})
