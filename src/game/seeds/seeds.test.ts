import { Object3D, PerspectiveCamera, Scene, Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { buildWorldConfig } from '@/state/worldConfig'
import type { Pickup } from './Pickup'
import { PickupManager } from './PickupManager'

const FRAME = 1 / 60

let taken: Pickup[]
let seeds: PickupManager

/** Fills a section with as many groups as it can have, and with a cluster if `chance` is low enough. */
function fill(gx = 0, gz = 0, chance = 0.99) {
  vi.spyOn(Math, 'random').mockReturnValue(chance)
  seeds.createPickupsForGridSection(gx, gz)
  vi.restoreAllMocks()
  return seeds.getActivePickups()
}

beforeEach(() => {
  taken = []
  const worldConfig = { ...buildWorldConfig(), world: { min_x: 50, max_x: 1000, min_z: -1000, max_z: 1000 } }
  seeds = new PickupManager(new Scene(), new PerspectiveCamera(), worldConfig, (pickup) => taken.push(pickup))
})
afterEach(() => seeds.dispose())

test('a section has up to two groups of seeds within the world, and rarely a cluster', () => {
  const groups = fill()
  expect(groups).toHaveLength(2)
  for (const { position } of groups) expect(position.x).toBeGreaterThan(50)
  fill(3, 3, 0.03)
  expect(groups.map(({ isCluster }) => isCluster)).toEqual([false, false, true])
  seeds.removePickupsForGridSection('0,0')
  expect(seeds.getActivePickups().map(({ gridKey }) => gridKey)).toEqual(['3,3'])
  expect(taken).toEqual([])
})

test('the bird collects the seeds that it flies through, even hidden ones', () => {
  const [first, second] = fill()
  seeds.setSeedsVisible(false)
  first.position.set(100, 100, 0)
  second.position.set(200, 100, 0)
  const bird = new Object3D()
  bird.position.set(110, 100, 0)
  bird.userData.bankOffset = new Vector3(5, 0, 0)
  seeds.checkPickupCollision(bird)
  expect(taken).toEqual([])
  bird.userData.bankOffset.x = 4.99
  seeds.checkPickupCollision(bird)
  expect(taken).toEqual([first])
  expect(seeds.getActivePickups()).toEqual([second])
  expect(fill(1, 1)).toHaveLength(1) // no new seeds while they are hidden
})

test('a discovery draws in the seeds around the bird, however fast it flies', () => {
  const pickups = [...fill(), ...fill(1, 0), ...fill(5, 0)]
  const bird = new Vector3(100, 90, 50)
  seeds.updatePickups(FRAME, bird, 10)
  expect(pickups.length).toBeGreaterThan(4)
  expect(seeds.startLandmarkSuck(bird, 150, 10)).toBe(4)
  expect(seeds.startLandmarkSuck(bird, 150, 10)).toBe(0)
  for (let frame = 0; frame < 120; frame++) {
    bird.z += 58 * FRAME
    seeds.updatePickups(FRAME, bird, 10)
  }
  expect(taken).toHaveLength(4)
  for (const pickup of taken) {
    expect(pickup.scale.x).toBeCloseTo(0.4)
  }
  expect(seeds.getActivePickups()).toHaveLength(2)
})
