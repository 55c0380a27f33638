/*
 * Builds the models through `builder`, loads them as the game's loader would, and measures the
 * vertices where they end up on screen. Most checks compare such points with limits on size, place
 * or spacing, so a changed shape passes as long as it keeps its proportions. The tests of the
 * player's pigeon share one loaded bird: `rest` holds its points before any movement, and serves
 * to pick vertices by place. Each test that moves the bird must therefore put it back.
 */
import { AnimationMixer, Box3, type Mesh, type Object3D, type SkinnedMesh, Vector3 } from 'three'
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { beforeAll, describe, expect, it } from 'vitest'
import { builder } from '.'

async function load(path: string): Promise<GLTF> {
  const file = (await builder.make(path)) as Uint8Array<ArrayBuffer>
  // The array may be a view into a larger buffer. `slice` copies it, so that `buffer` holds the
  // bytes of the file and nothing else.
  return new GLTFLoader().parseAsync(file.slice().buffer, '')
}

const meshIn = (model: Object3D) => model.getObjectByProperty('isMesh', true) as Mesh

/** Positions of all vertices as they are drawn, moved by the bones. */
function drawnPoints(model: Object3D): Vector3[] {
  // Bones may have been turned since the last call, and the positions below are worked out from
  // their world matrices, so these have to be brought up to date first.
  model.updateMatrixWorld(true)
  const mesh = meshIn(model)
  const { count } = mesh.geometry.getAttribute('position')
  return Array.from({ length: count }, (_, i) =>
    mesh.getVertexPosition(i, new Vector3()).applyMatrix4(mesh.matrixWorld),
  )
}

const sizeOf = (points: Vector3[]) => new Box3().setFromPoints(points).getSize(new Vector3())

describe("the player's pigeon", () => {
  let bird: GLTF
  let rest: Vector3[]
  beforeAll(async () => {
    bird = await load('models/new_pigeon/skinny-test-2.glb')
    rest = drawnPoints(bird.scene)
  })

  const turned = (turns: [bone: string, axis: 'rotateX' | 'rotateY' | 'rotateZ', angle: number][]) => {
    const model = bird.scene
    const bones = turns.map(([bone]) => model.getObjectByName(bone) as Object3D)
    // All rotations are noted before the first turn. A bone may be listed twice, as `Bone003` is
    // below, and both of its entries then hold the rest rotation, so the order of restoring does
    // not matter.
    const before = bones.map((bone) => bone.quaternion.clone())
    for (const [i, [, axis, angle]] of turns.entries()) bones[i][axis](angle)
    const points = drawnPoints(model)
    for (const [i, bone] of bones.entries()) bone.quaternion.copy(before[i])
    return points
  }
  /** Mean position of the vertices that are `chosen` by where they are at rest. */
  const centre = (points: Vector3[], chosen: (at: Vector3) => boolean) => {
    const sum = new Vector3()
    // Points keep their order when the bird moves, so index i means the same vertex here and in
    // `rest`. If nothing is picked the mean is NaN, and the comparisons made with it fail.
    const picked = points.filter((_, i) => chosen(rest[i]))
    for (const point of picked) sum.add(point)
    return sum.divideScalar(picked.length)
  }

  it('has the proportions of a rock pigeon, bill ahead and up, and is alike on both sides', () => {
    const { x, z } = sizeOf(rest)
    expect(x / z).toBeGreaterThan(1.8)
    expect(x / z).toBeLessThan(2.1)
    // The tip of the bill is taken to be the foremost point, as the bird looks towards +z.
    const bill = rest.reduce((front, point) => (point.z > front.z ? point : front))
    expect(bill.distanceTo(new Vector3(0, 2.9, 5.4))).toBeLessThan(0.5)
    // The mean of x has to lie within 0.005 of the middle, which a feature added to one side only
    // can upset.
    expect(centre(rest, () => true).x).toBeCloseTo(0, 2)
  })

  it('keeps its wings ahead of the part that the tail shader narrows', () => {
    const wings = rest.filter(({ x }) => Math.abs(x) > 3)
    expect(Math.min(...wings.map(({ z }) => z))).toBeGreaterThan(-5)
  })

  it.each([
    ['', 1],
    ['(mirrored)', -1],
  ])('folds a wing back along the body (%s)', (twin, side) => {
    const folded = turned([
      [`Bone003${twin}`, 'rotateY', -0.9],
      [`Bone003${twin}`, 'rotateZ', -0.3],
      [`Bone004${twin}`, 'rotateY', -1.2],
    ])
    // Picks the outer end of the wing by where it was when spread, since after folding it lies
    // near the body.
    const tip = centre(folded, ({ x }) => x * side > 15)
    expect(tip.z).toBeLessThan(-5)
    expect(Math.abs(tip.x)).toBeLessThan(3)
    expect(tip.y).toBeGreaterThan(0)
    expect(tip.y).toBeLessThan(4)
    // The whole wing has to fold up, not just its tip: everything that was more than 2 from the
    // middle on this side now spans less than 8.
    expect(sizeOf(folded.filter((_, i) => rest[i].x * side > 2)).x).toBeLessThan(8)
  })

  it('brakes with a wide, lowered tail without a gap, and with its legs', () => {
    const feathers = ['Bone015', 'Bone019', 'Bone023', 'Bone027', 'Bone031', 'Bone035']
    const braking = turned([
      ...feathers.flatMap((bone): Parameters<typeof turned>[0] => [
        [bone, 'rotateY', -0.45],
        [bone, 'rotateZ', 0.4],
        [`${bone}(mirrored)`, 'rotateY', -0.45],
        [`${bone}(mirrored)`, 'rotateZ', -0.4],
      ]),
      ['Bone134', 'rotateZ', -0.9],
    ])
    const end = braking.filter((_, i) => rest[i].z < -12)
    const across = end.map(({ x }) => x).sort((a, b) => a - b)
    expect(across[across.length - 1]).toBeGreaterThan(3.5)
    // The widest step between neighbours in the sorted list is the widest gap in the tail. The
    // first value has no neighbour before it and is compared with itself, which gives 0.
    expect(Math.max(...across.map((x, i) => x - (across[i - 1] ?? x)))).toBeLessThan(0.6)
    expect(Math.max(...end.map(({ y }) => y))).toBeLessThan(2)
    // Something has to reach more than 1 below the lowest point at rest.
    expect(Math.min(...braking.map(({ y }) => y))).toBeLessThan(Math.min(...rest.map(({ y }) => y)) - 1)
  })

  it('beats its wings, wide open and level at the moment of the glide', () => {
    const [clip] = bird.animations
    expect(clip.duration).toBeCloseTo(0.6)
    const mixer = new AnimationMixer(bird.scene)
    const action = mixer.clipAction(clip).play()
    const tipAt = (moment: number) => {
      action.time = moment * clip.duration
      // An update by 0 applies the pose at the time just set without moving the clock on.
      mixer.update(0)
      return centre(drawnPoints(bird.scene), ({ x }) => x > 15)
    }
    // Shares of the clip: 0.39 of 0.6 seconds is 0.234 seconds. 0.9999 stands just before the end,
    // and that pose has to meet the one at 0, or the loop would jerk.
    const [high, glide, low, end, start] = [0.12, 0.39, 0.62, 0.9999, 0].map(tipAt)
    // Gives the bones back the pose they had before the clip, for the tests that share this bird.
    mixer.stopAllAction()
    expect(high.y).toBeGreaterThan(12)
    expect(low.y).toBeLessThan(-3)
    expect(glide.y).toBeGreaterThan(3)
    expect(glide.y).toBeLessThan(8)
    expect(glide.x).toBeGreaterThan(14)
    expect(end.distanceTo(start)).toBeLessThan(0.1)
  })

  it('moves every vertex by bones whose shares add up to 1', () => {
    const { skinWeight } = (meshIn(bird.scene) as SkinnedMesh).geometry.attributes
    for (let i = 0; i < skinWeight.count; i++) {
      const sum = [0, 1, 2, 3].reduce((total, k) => total + skinWeight.getComponent(i, k), 0)
      // Calls `expect` only for a vertex that is off, which saves an assertion for each of the
      // others and still names the culprit.
      if (Math.abs(sum - 1) > 1e-4) expect(sum, `vertex ${i}`).toBe(1)
    }
  })
})

it('draws the pigeon of the crowd as one mesh without bones, which bends only at the wings', async () => {
  const { scene } = await load('models/untitled2.glb')
  expect(scene.children).toHaveLength(1)
  const points = drawnPoints(scene)
  const wing = points.filter(({ x }) => Math.abs(x) > 0.022)
  const roots = wing.filter(({ x }) => Math.abs(x) < 0.06)
  expect(Math.max(...roots.map(({ y }) => Math.abs(y)))).toBeLessThan(0.01) // the hinge lies at 0
  expect(Math.min(...wing.map(({ z }) => z))).toBeGreaterThan(-0.1)
  // Counts the different distances from the middle, rounded to 0.001. A wing with few of them
  // could not bend smoothly.
  expect(new Set(wing.map(({ x }) => x.toFixed(3))).size).toBeGreaterThan(16)
})

it.each([1, 2, 3, 4])(
  'stands statue %i on its feet, and gives it few triangles, since parks have many',
  async (pose) => {
    const { scene } = await load(`models/pigeon-statue-pose${pose}.glb`)
    expect((meshIn(scene).geometry.index?.count ?? 0) / 3).toBeLessThanOrEqual(1000)
    const points = drawnPoints(scene)
    const ground = Math.min(...points.map(({ y }) => y))
    const lowest = points.filter(({ y }) => y < ground + 0.2)
    // What touches the ground must not lie far back, where the tail is, and the next check wants
    // some of it on either side of the middle.
    expect(Math.min(...lowest.map(({ z }) => z))).toBeGreaterThan(-4)
    expect(lowest.some(({ x }) => x > 0) && lowest.some(({ x }) => x < 0)).toBe(true)
  },
)

it.each(['1772381242792', '1772381236567', '1772381290650'])(
  'stands the posed pigeon %s at the height where posters have the edge of a sign',
  async (number) => {
    const { scene } = await load(`models/pigeon-posed-${number}.glb`)
    const points = drawnPoints(scene)
    const heights = points.map(({ y }) => y)
    // One decimal means within 0.05 of -0.4.
    expect(Math.min(...heights)).toBeCloseTo(-0.4, 1)
    expect(Math.max(...heights)).toBeGreaterThan(0.9)
    expect(enclosedBy(meshIn(scene))).toBeGreaterThan(0.1)
  },
)

/** Volume that a mesh encloses. Below 0 the mesh is inside out. */
function enclosedBy({ geometry }: Mesh): number {
  const { index, attributes } = geometry
  const corner = (i: number) => new Vector3().fromBufferAttribute(attributes.position, index?.getX(i) as number)
  let volume = 0
  // Adds up the signed volumes of the tetrahedra between each triangle and the origin. Corners (1,
  // 0, 0), (0, 1, 0) and (0, 0, 1) give 1/6, and the reverse order gives -1/6. On a closed mesh
  // the parts outside it cancel out.
  for (let i = 0; i < (index?.count as number); i += 3) volume += corner(i).dot(corner(i + 1).cross(corner(i + 2))) / 6
  return volume
}

it('makes the same bytes on every run', async () => {
  const make = () => builder.make('models/pigeon-statue-pose1.glb')
  // Both files are built in the same process, so a random sequence that carried on from the first
  // to the second would show.
  expect(await make()).toEqual(await make())
})
