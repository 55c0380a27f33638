/*
 * Tests how a flight meets building shapes, through a flight made by startFlight. Some tests place
 * the bird by hand and resolve a single move; others fly many frames and watch position, speed and
 * the avoidance state. The expected distances follow from a bird radius of 1 plus the padding of
 * the shape, so a wall with padding 0.5 stops the bird's centre 1.5 before it.
 */
import type { LineSegments } from 'three'
import { expect, it, vi } from 'vitest'
import { wrapAngle } from '@/core/maths'
import { mulberry32 } from '@/core/prng'
import { polygonCentroid } from '@/procgen/geometry2d'
import { type BuildingForcefield, createWall } from '@/world/collision/BuildingForcefield'
import { buildForcefieldMaskShapes } from '@/world/collision/maskShapes'
import { LEVEL, startFlight } from '../testFlight'
import { buildTown, isInside, solidCity } from './testTown'

const TALL = { yMin: -300, yMax: 200 }
/**
 * Null half sizes make this a circle, because isBox looks for halfX. broadR equals r, as nothing
 * sticks out further.
 */
const circle = (r: number, heights = TALL): BuildingForcefield => ({
  ...{ x: 0, z: 0, r, halfX: null, halfZ: null, broadR: r },
  ...heights,
})
/**
 * The corners lie 14.14 from the centre, so broadR has to be larger than that.
 */
const box: BuildingForcefield = { x: 0, z: 0, r: 14, halfX: 10, halfZ: 10, broadR: 15, ...TALL }
/** A wall whose front faces -z, where the tests' birds come from. `both`: it blocks from behind too. */
const wall = (both = false) => createWall(-30, 0, 30, 0, 0, both ? 0 : -1, TALL.yMin, TALL.yMax, 0.5)
const bin = (): BuildingForcefield => {
  const field = { ...box, maskLo: 0, maskHi: 0xff, maskCellSize: 5, maskPadding: 0.5 } // solid from z = 0 to 5
  // Without this step the field has no maskRects and would be treated as the plain box that it is
  // copied from.
  buildForcefieldMaskShapes(field, 5)
  return field
}

/** A bird that has flown from one place to another in a frame. */
async function flyInto(
  fields: BuildingForcefield[],
  from: [x: number, z: number],
  to: [x: number, z: number],
  y = 100,
) {
  const { flight, bird } = await startFlight({ cityGrid: solidCity(fields).city })
  // The bird already stands at the end of its move. The resolver gets the start and works out the
  // way between them.
  bird.position.set(to[0], y, to[1])
  const contact = flight._resolveBuildingForcefieldPenetration(...from)
  return { flight, bird, contact, x: bird.position.x, z: bird.position.z }
}

it.each([60, 20])(
  'never lets the most reckless pilot into a building, at %i frames a second',
  async (framesPerSecond) => {
    const { city, buildings } = await buildTown()
    const { flight, bird, controls } = await startFlight({ cityGrid: city })
    // Switches off everything by which the bird itself avoids walls.
    const reckless = { maxSteerInput: 0, deflectAssistGain: 0, deflectSpeedBleed: 0, deflectContactMinSpeed: 2 }
    Object.assign(flight.avoidanceConfig, reckless, { fallbackSpeedDampen: 1 })
    const random = mulberry32(5)
    const input = { ...LEVEL, rotationAxisX: 0, movingForward: true }
    flight.setDeltaTime(1 / framesPerSecond)
    let [target, contacts, inside] = [buildings[0], 0, 0]
    const resolve = flight._resolveBuildingForcefieldPenetration.bind(flight)
    // Wraps the method on this one flight to count contacts. The original is bound because it is
    // called without its object here.
    flight._resolveBuildingForcefieldPenetration = (x, z) => {
      const contact = resolve(x, z)
      if (contact) contacts++
      return contact
    }
    for (let step = 0; step < 10_000; step++) {
      // Picks a new building every three seconds of flight: every 180 steps at 60 frames a second,
      // every 60 steps at 20. The seeded generator repeats the same choices in each run.
      if (step % (3 * framesPerSecond) === 0) target = buildings[Math.floor(buildings.length * random())]
      const { x, z } = polygonCentroid(target)
      const turn = wrapAngle(Math.atan2(x - bird.position.x, z - bird.position.z) - bird.rotation.y)
      // Steers at the middle of the building, with full input from half a radian off course.
      input.rotationAxisX = Math.max(-1, Math.min(1, 2 * turn))
      controls.roll = step % 200 < 100 ? 1 : -1
      flight.updatePlayer(input)
      if (isInside(bird.position, buildings)) inside++
    }
    console.info(`10,000 steps at ${framesPerSecond} a second: ${contacts} contacts, ${inside} times inside`)
    // Guards the next check, which would also pass if the bird hardly ever reached a building.
    expect(contacts).toBeGreaterThan(1000)
    expect(inside).toBe(0)
  },
)

it.each<[string, BuildingForcefield, number]>([
  ['a wall', wall(), -1.5],
  ['a box', box, -11],
  ['a circle', circle(10), -11],
  ['a bin', bin(), -1.5],
])('slides along %s', async (_, field, surface) => {
  // The way is about 16 long and the bird keeps a gap of 0.015 of it, about 0.24. At the wall it
  // ends near z = -1.74, within the 0.4 allowed below, and still gets its sideways 0.5.
  const { contact, x, z } = await flyInto([field], [0, -14], [0.5, 2])
  expect(contact).toBe(true)
  expect(z).toBeLessThan(surface)
  expect(z).toBeGreaterThan(surface - 0.4)
  expect(x).toBeGreaterThan(0.4)
})

it('stops a bird that touches a wall already, lets it leave, and lets it pass from behind', async () => {
  // At 1.2 the bird is already closer than the usual 1.5. It may not go deeper, but the next line
  // shows that it may leave freely.
  expect((await flyInto([wall()], [0, -1.2], [0, 4])).z).toBeLessThan(-1)
  expect((await flyInto([wall()], [0, -1.2], [0, -4])).z).toBe(-4)
  expect(await flyInto([wall()], [0, 5], [0, -5])).toMatchObject({ contact: false, z: -5 })
  expect((await flyInto([wall(true)], [0, 5], [0, -5])).z).toBeGreaterThan(1.4)
})

it('stays out of the second wall of a corner while it slides along the first', async () => {
  const corner = [wall(), createWall(5, -30, 5, 0, -1, 0, TALL.yMin, TALL.yMax, 0.5)]
  const { x, z } = await flyInto(corner, [0, -3], [12, 6])
  // The second wall stands at x = 5 and stops the centre at 5 - 1.5 = 3.5; the extra 0.01 is for
  // rounding.
  expect(x).toBeLessThan(3.51)
  expect(z).toBeLessThan(-1.49)
})

// Two passes push the bird out, each by 0.35 of the depth but at least 0.6 and at most 9. From 10
// that gives 3.5, then 0.35 * 6.5 = 2.275. From 30 the first push is cut from 10.5 to 9, and the
// second is 0.35 * 21 = 7.35. An overlap of 0.4 goes at once.
it.each([
  [0.4, 0.4],
  [10, 3.5 + 2.275],
  [30, 9 + 7.35],
])('eases out of an overlap of %f by %f in a frame', async (overlap, push) => {
  const z = -51 + overlap
  const eased = await flyInto([circle(50)], [0, z], [0, z])
  expect(z - eased.z).toBeCloseTo(push)
  expect(eased.contact).toBe(true)
})

it('leaves the middle of a circle sideways, and stays in place between two equal pushes', async () => {
  const { x, z } = await flyInto([circle(3)], [0, 0], [0, 0])
  expect(x).toBeLessThan(-1)
  expect(z).toBeCloseTo(0)
  // The bird overlaps both walls by 0.5. The pushes cancel out, so it stays put, yet it still
  // counts as a contact.
  const walls = [wall(), createWall(-30, -2, 30, -2, 0, 1, TALL.yMin, TALL.yMax, 0.5)]
  expect(await flyInto(walls, [0, -1], [0, -1])).toMatchObject({ contact: true, x: 0, z: -1 })
})

// Pairs of bird height and whether the building blocks there. The room needed above the roof
// differs: between 4 and 5 over the low one, between 8 and 9 over the tall one.
it.each([
  [
    'low',
    100,
    [
      [-3, false],
      [-2, true],
      [104, true],
      [105, false],
    ],
  ],
  [
    'tall',
    120,
    [
      [128, true],
      [129, false],
    ],
  ],
] as const)('lets birds pass close over %s buildings', async (_, yMax, heights) => {
  for (const [y, blocks] of heights) {
    const { contact } = await flyInto([circle(10, { yMin: 0, yMax })], [0, -20], [0, 0], y)
    expect([y, contact]).toEqual([y, blocks])
  }
})

it('turns along a wall that it reaches at an angle, without losing much speed', async () => {
  const front = createWall(-200, 0, 200, 0, 0, -1, TALL.yMin, TALL.yMax, 0.5)
  const { flight, bird, fly } = await startFlight({ cityGrid: solidCity([front]).city })
  bird.position.set(0, 100, -60)
  // The target is set too, or the flight would turn the bird back towards its old target.
  bird.rotation.y = flight.targetPlayerRotation = 0.9
  let slowest = 100
  fly(4, {}, () => {
    slowest = Math.min(slowest, bird.velocity.z)
  })
  // At π / 2 the bird flies parallel to the wall; beyond that it is turning away from it.
  expect(bird.rotation.y).toBeGreaterThan(Math.PI / 2)
  expect(slowest).toBeGreaterThan(23)
})

it('steers away from what is ahead, further ahead at speed, and not while braking', async () => {
  const steer = async (speed: number, x: number, z: number, input = LEVEL) => {
    const { flight, bird } = await startFlight({ cityGrid: solidCity([circle(10)]).city })
    // The circle sits at the origin, so this puts it x to the left of the bird and z ahead.
    bird.position.set(-x, 100, -z)
    bird.velocity.z = speed
    flight.setDeltaTime(1 / flight.avoidanceConfig.steerResponsiveness) // one frame reaches the full steering
    return flight._computeObstacleAvoidanceInput(input)
  }
  expect(await steer(38, 5, 30)).toBeCloseTo(-0.53, 2)
  expect(await steer(38, -5, 30)).toBeCloseTo(0.53, 2)
  expect(await steer(38, 5, 100)).toBeCloseTo(0)
  expect(await steer(76, 5, 100)).toBeLessThan(-0.1)
  expect(await steer(38, 5, 30, { ...LEVEL, movingBackward: true })).toBeCloseTo(0)
})

it('draws solid shapes when the address asks for it: red if they block, blue if they are too low', async () => {
  vi.stubGlobal('location', { search: '?seed=7&ffdebug=1' })
  const low = createWall(-30, 50, 30, 50, 0, -1, -300, 20, 0.5)
  const { flight, fly } = await startFlight({ cityGrid: solidCity([wall(), low]).city })
  // The address is needed only while the flight starts, so the stub can go before the first frame.
  vi.unstubAllGlobals()
  const drawn = () => flight.scene.getObjectByName('building-collision-debug') as LineSegments | undefined
  fly(0.1)
  const { color, position } = drawn()?.geometry.attributes ?? {}
  const ends = [0, 1, 2, 3].map((i) => `${color.getX(i) > 0.5 ? 'red' : 'blue'} at ${position.getZ(i)}`)
  expect(ends).toEqual(['red at 0', 'red at 0', 'blue at 50', 'blue at 50'])
  flight.disposeCollisionDebugOverlay()
  fly(0.1)
  expect(drawn()).toBeUndefined()
})

it('climbs when it is stuck in a dead end, and finds its way out', async () => {
  const side = (ax: number, az: number, bx: number, bz: number) =>
    createWall(ax, az, bx, bz, 0, 0, TALL.yMin, TALL.yMax, 0.5)
  // A passage 8 wide, open only towards -z. Its walls block from both sides, so the bird has to
  // turn round to get out.
  const deadEnd = [side(-4, 0, 4, 0), side(-4, -30, -4, 0), side(4, -30, 4, 0)]
  const { flight, bird, fly } = await startFlight({ cityGrid: solidCity(deadEnd).city })
  bird.position.set(0, 100, -20)
  let highest = 0
  fly(8, {}, () => {
    highest = Math.max(highest, flight._avoidanceClimbAssist)
  })
  expect(highest).toBeGreaterThan(0.8)
  expect(bird.position.z).toBeLessThan(-30)
  expect(flight._avoidanceFallbackActive).toBe(false)
  expect(flight._avoidanceClimbAssist).toBeLessThan(0.01)
})
