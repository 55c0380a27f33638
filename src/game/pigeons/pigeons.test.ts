/*
 * Tests how pigeons fly, flock, form up, stay within bounds and get drawn. Most tests use a sky
 * that is rebuilt before each of them, with its sections filled, and advance it frame by frame
 * with `fly`. Others place single pigeons by hand and call the formation, bounds or drawing code
 * directly, without any flight in between.
 */
import { Color, Group, Object3D, PlaneGeometry, Scene } from 'three'
import { beforeEach, expect, test } from 'vitest'
import { startSky } from '../testSky'
import { keepInside } from './bounds'
import { Flock } from './Flock'
import { formationPoint, leaveFormation, startFormation } from './formations'
import { MaterialManager } from './MaterialManager'
import { Pigeon } from './Pigeon'

let sky: ReturnType<typeof startSky>

beforeEach(() => {
  sky = startSky()
  sky.sections.initializeGridSections()
  sky.pigeons.deltaTime = 1 / 60
})

/**
 * Runs 60 frames for each second, whatever `deltaTime` is: 0.1 gives 6 frames.
 */
function fly(seconds: number): void {
  for (let frame = 0; frame < 60 * seconds; frame++) sky.pigeons.updatePigeons()
}

/**
 * Makes a flocker at height 100 without adding it to the sky's list, so `fly` doesn't move it.
 * `traits` are applied last and override the defaults.
 */
function place(x: number, z: number, traits: object = {}): Pigeon {
  const pigeon = new Pigeon(30, 30)
  pigeon.position.set(x, 100, z)
  Object.assign(pigeon.userData, { isActive: true, isFlocker: true }, traits)
  return pigeon
}

test('the sky over a player who stays is full of pigeons, and their formations keep their shape', () => {
  const { allActivePigeons } = sky.pigeons
  const before = allActivePigeons.length
  fly(60)
  const near = allActivePigeons.filter(({ position }) => position.distanceTo(sky.bird.position) < 350)
  expect(near.length).toBeGreaterThan(0.7 * before)
  expect(Math.max(...allActivePigeons.map(({ userData }) => userData.speed))).toBeLessThanOrEqual(45)

  // Distance of each follower in a V from its slot. Leaders have no slot and are left out.
  const strays = allActivePigeons
    .filter(({ userData }) => userData.formationMode === 'v-formation')
    .flatMap((pigeon) => {
      const { formationLeader } = pigeon.userData
      if (!formationLeader) return []
      const { x, z } = formationPoint(pigeon, formationLeader, { x: 0, z: 0 })
      return [Math.hypot(x - pigeon.position.x, z - pigeon.position.z)]
    })
    .sort((a, b) => a - b)
  expect(strays.length).toBeGreaterThan(20)
  // The median, so that a few followers still catching up don't fail the test.
  expect(strays[strays.length >> 1]).toBeLessThan(25)
})

test('a dive carries all pigeons up and back, even those out of sight', () => {
  const { pigeons } = sky
  const heights = () => pigeons.allActivePigeons.map(({ position }) => position.y)
  sky.camera.position.set(3250, 100, 3250) // some pigeons are out of sight
  // With no time passing, pigeons can't climb or sink by themselves, and only the lift changes
  // their height.
  pigeons.deltaTime = 0
  const before = heights()
  // The lift is the change since the last frame: 12 in the first frame, 0 in the next ones, and
  // -12 once the offset is back at 0.
  pigeons.swoopFollowOffset = 12
  fly(0.1)
  expect(heights().every((height, i) => Math.abs(height - before[i] - 12) < 1e-6)).toBe(true)
  pigeons.swoopFollowOffset = 0
  fly(0.1)
  expect(heights().every((height, i) => Math.abs(height - before[i]) < 1e-6)).toBe(true)
})

test('the neighbours of a pigeon are the eight nearest that are not hit, in order', () => {
  const { allActivePigeons, neighborMap } = sky.pigeons
  for (const pigeon of allActivePigeons.slice(0, 100)) pigeon.userData.isHit = true
  // The map is brought up to date after the hits are marked, so that they count.
  neighborMap.update(allActivePigeons)
  for (const pigeon of allActivePigeons.slice(100, 200)) {
    // Height is ignored: neighbours are compared by their distance on the ground plane.
    const distance = ({ position: { x, z } }: Pigeon) => Math.hypot(x - pigeon.position.x, z - pigeon.position.z)
    const nearest = allActivePigeons
      .filter((other) => other !== pigeon && !other.userData.isHit && distance(other) < 80)
      .sort((a, b) => distance(a) - distance(b))
    expect(neighborMap.find(pigeon)).toEqual(nearest.slice(0, 8))
  }
})

// Each row has a yaw and the unit vector it should face: yaw 0 looks along positive z, which is
// south.
test.each([
  ['south', 0, [0, 1]],
  ['east', Math.PI / 2, [1, 0]],
  ['north', Math.PI, [0, -1]],
  ['west', -Math.PI / 2, [-1, 0]],
])('followers fly in a V behind a leader that heads %s', (_, yaw, [aheadX, aheadZ]) => {
  const leader = place(3000, 3000)
  const followers = Array.from({ length: 8 }, (_, i) => place(3000 + i, 3000))
  // The kind of formation is random, so this tries again until it is a V. Leaving first frees the
  // followers, as those already in a formation are not taken.
  while (leader.userData.formationMode !== 'v-formation') {
    leaveFormation(leader)
    startFormation(leader, followers)
  }
  leader.rotation.y = yaw
  const slots = leader.userData.formationFollowers.map((follower) => {
    const { x, z } = formationPoint(follower, leader, { x: 0, z: 0 })
    const [dx, dz] = [x - 3000, z - 3000]
    // Turns the offset into the leader's view, left first and ahead second, so that all four
    // headings expect the same numbers.
    return [dx * aheadZ - dz * aheadX, dx * aheadX + dz * aheadZ].map((value) => Math.round(value) + 0)
  })
  // Odd slots are on the right, which is negative, and even ones on the left. Slots 1 and 2 are 26
  // behind, slots 3 and 4 are 52. Only six of the eight get a slot, because the size of a V
  // includes its leader.
  const wings = [-15, 15, -30, 30, -45, 45]
  expect(slots).toEqual(wings.map((side, i) => [side, [-26, -52, -78][i >> 1]]))
})

test('a pigeon turns back at the edge of the world, and leaves its followers', () => {
  const leader = place(500, 50, { isFlockLeader: true })
  const follower = place(480, 50)
  startFormation(leader, [follower])
  leader.rotation.y = 3 // the leader heads north and a little east
  leader.position.z = -1
  keepInside(leader, { min_x: 0, max_x: 1000, min_z: 0, max_z: 1000 })
  expect(leader.position.z).toBeCloseTo(0.01)
  // Only the z part of the heading is mirrored, so yaw 3 becomes π - 3. The tolerance is just
  // above 0.175, the largest random deviation.
  expect(Math.abs(leader.rotation.y - (Math.PI - 3))).toBeLessThan(0.176)
  expect(follower.userData).toMatchObject({ formationMode: null, formationLeader: null, formationSlot: -1 })
  expect(leader.userData).toMatchObject({ formationMode: null, formationFollowers: [] })
})

test('the soulmate stays near its section, and on the spot once it is found', () => {
  const soulmate = sky.pigeons.createSoulmatePigeon(30, 30)
  for (let second = 0; second < 40; second++) {
    fly(1)
    // With sections 100 wide, section 30 allows 2950 to 3150, which is 100 either side of 3050.
    expect(Math.abs(soulmate.position.x - 3050)).toBeLessThanOrEqual(100)
    expect(Math.abs(soulmate.position.z - 3050)).toBeLessThanOrEqual(100)
  }
  sky.pigeons.markSoulmateFoundVisual()
  const { x, z } = soulmate.position
  fly(1)
  expect(soulmate.position).toMatchObject({ x, z })
})

test('the host of a game with others moves the soulmate, and late reports are dropped', () => {
  const { pigeons } = sky
  const soulmate = pigeons.createSoulmatePigeon(30, 30)
  pigeons.updateSoulmateFromServer({ x: 3000, y: 90, z: 3000 }, undefined, 9)
  // Its number 7 is lower than the 9 before it, so this position must not replace the earlier one.
  pigeons.updateSoulmateFromServer({ x: 0, y: 0, z: 0 }, { x: 1, z: 1 }, 7)
  pigeons.interpolateSoulmate(0.25)
  expect(soulmate.position).toMatchObject({ x: 3000, y: 90, z: 3000 })
})

test('pigeons that the camera sees are drawn from far to near', () => {
  const { flock, camera } = sky
  camera.position.set(0, 100, 0) // the camera looks north
  const seen = [place(0, -20), place(0, -200), place(0, -100)]
  // The last three must not be drawn: one is behind the camera, one is 400 away and one is far off
  // to the side.
  flock.show([...seen, place(0, 50), place(0, -400), place(90, -20)], camera)
  // Matrices take 16 numbers each, stored by column, so number 14 is the z position.
  const depths = Array.from({ length: flock.mesh.count }, (_, i) => flock.mesh.instanceMatrix.array[16 * i + 14])
  expect(depths).toEqual([-200, -100, -20])
})

test('a model that another copy of three.js has made can be drawn', () => {
  // Another copy has its own classes, so `instanceof Mesh` would fail here; only the `isMesh` flag
  // tells that this is a mesh. A plane has 4 vertices.
  const bird = Object.assign(new Object3D(), { isMesh: true, geometry: new PlaneGeometry() })
  const { material } = sky.flock.mesh
  const { mesh } = new Flock(new Scene(), new Group().add(bird), material, sky.pigeons.sceneSettings)
  expect(mesh.geometry.getAttribute('position').count).toBe(4)
})

test('the nine materials of the tuning console are views of one', () => {
  const manager = new MaterialManager()
  const { materialPools, material } = manager
  // One speed is written for all three entries of the shared uniform, and a view shows its own
  // entry as a plain number. The time passed here leaves the uniform at 0.
  manager.updateWingParameters({ flapSpeed: 20, flickIntensity: 1, time: 5 })
  expect(material.uniforms).toMatchObject({
    flapSpeed: { value: [20, 20, 20] },
    flickIntensity: { value: 1 },
    time: { value: 0 },
  })
  expect(materialPools.hitPigeon[2].uniforms).toMatchObject({
    flapSpeed: { value: 20 },
    flapAmount: { value: 0.95 },
    color: { value: new Color(1, 0, 0) },
  })
})
