/*
 * Flies coos through CooEffectManager without a renderer, in fixed frames of 0.05 seconds. A
 * helper starts a coo from a plain bird and returns the means to advance it; the tests then read
 * the coo's state and its rings. They cover size and range of hearing, duration, path of flight
 * and the release of resources.
 */
import { Object3D, PerspectiveCamera, Scene, Vector3 } from 'three'
import { expect, test } from 'vitest'
import type { CooingBird } from './beak'
import { CooEffectManager } from './CooEffectManager'
import { cooEffectConfig } from './cooEffectConfig'

const FRAME = 0.05
const camera = new PerspectiveCamera()

function cooingBird({ heading = 0, yawRate = 0, radius = 1 } = {}) {
  // The bird has no child, so findBeak works from its own position and rotation instead of a
  // model's.
  const bird = Object.assign(new Object3D(), { velocity: new Vector3(0, 0, 40) }) as CooingBird
  bird.userData.yawRate = yawRate
  bird.rotation.y = heading
  bird.position.set(100, 90, -50)
  const manager = new CooEffectManager(new Scene())
  manager.startCooing(bird, radius)
  const fly = (seconds: number) => {
    for (let frame = 0; frame < Math.round(seconds / FRAME); frame++) manager.updateCooEffect(bird, FRAME, camera)
  }
  return { bird, manager, coo: manager.cooEffect, fly }
}

test.each([
  { radius: 1, rings: 3, isDashed: true, reach: [20.7, 28.2] },
  { radius: 2, rings: 4, isDashed: false, reach: [29.2, 39.8] },
  { radius: 3, rings: 5, isDashed: false, reach: [37.7, 51.3] },
])('a coo of strength $radius draws $rings rings and is heard as far as they are wide', (expected) => {
  const { manager, coo, fly } = cooingBird(expected)
  // The reach at launch doesn't depend on strength: half the plane size of 5, times the first
  // scale of 1.5.
  expect(coo.reach).toBe(3.75)
  for (const reach of expected.reach) {
    fly(0.7)
    // For radius 1 after 0.7 seconds, progress 1/3 eases to 0.704, and (0.1 + 7 × 0.704) × 0.55 ×
    // 3 × 2.5 is 20.7. This leaves out the pulse of up to 3 percent, hence the tolerance.
    expect(Math.abs(coo.reach / reach - 1)).toBeLessThan(0.035)
    const [widest] = manager.cooRings
    expect(widest.scale.x * widest.unitRadius).toBeCloseTo(coo.reach)
    expect(coo.ringFrontZ).toBeCloseTo(widest.position.z)
  }
  const shown = manager.cooRings.filter((ring) => ring.visible)
  expect(shown).toHaveLength(expected.rings)
  // Radius 2 is a strength of 0.5, exactly where dashes end.
  expect(shown[0].material.uniforms.dashAmount.value > 0).toBe(expected.isDashed)
})

test('a coo lasts 2.1 seconds, and there is no other until it ends', () => {
  const { manager, bird, coo, fly } = cooingBird()
  fly(1)
  manager.startCooing(bird, 3)
  expect(coo.strength).toBe(0)
  // 20 and 21 frames make 2.05 seconds, one frame short of the end.
  fly(1.05)
  expect(coo.isAnimating).toBe(true)
  fly(FRAME)
  expect(coo.isAnimating).toBe(false)
  manager.startCooing(bird, 3)
  expect(coo).toMatchObject({ isAnimating: true, animationTime: 0, strength: 1, ringFrontZ: 0 })
})

test('a coo flies straight on if the bird did, and continues the curve of a bird that turned', () => {
  const straight = cooingBird({ heading: Math.PI / 2 })
  const start = straight.coo.position.clone()
  straight.bird.rotation.y = 0 // what the bird does later has no effect on the coo
  straight.fly(2.1)
  const way = straight.coo.position.clone().sub(start)
  // The bird's speed of 40 gives 84 units, and the coo's own advance adds 35 over its whole
  // duration.
  expect(way.toArray().map((part) => Math.round(part))).toEqual([2.1 * 40 + 35, 0, 0])

  const turning = cooingBird({ yawRate: 1 })
  // The aim leads the turn by 0.25 seconds at 1 radian a second.
  expect(turning.coo.rotation.y).toBeCloseTo(0.25)
  turning.fly(2.1)
  // The inherited turn fades with a time constant of 0.45 seconds, so it adds up to nearly 0.45
  // radians.
  expect(turning.coo.rotation.y).toBeCloseTo(0.25 + 0.45, 1)
  expect(turning.coo.position.x).toBeGreaterThan(150)
})

test('a coo is heard all around the line from its position to its first ring', () => {
  const { coo, fly } = cooingBird({ heading: Math.PI / 2, radius: 3 }) // the coo flies along +x
  fly(1)
  const { position, reach, ringFrontZ } = coo
  const hears = (ahead: number, up: number, aside: number) =>
    coo.reaches({ x: position.x + ahead, y: position.y + up, z: position.z + aside })
  expect(ringFrontZ).toBeGreaterThan(50)
  expect(hears(ringFrontZ / 2, 0, reach - 0.01)).toBe(true)
  expect(hears(ringFrontZ / 2, 0, reach + 0.01)).toBe(false)
  expect(hears(ringFrontZ + reach - 0.01, 0, 0)).toBe(true)
  expect(hears(ringFrontZ + reach + 0.01, 0, 0)).toBe(false)
  expect(hears(-reach - 0.01, 0, 0)).toBe(false)
  // Each offset alone is within reach, but together they are 1.13 times the reach: the end is
  // round, not square.
  expect(hears(ringFrontZ, reach * 0.8, reach * 0.8)).toBe(false)
})

test('rings can be made anew in the middle of a coo, and all are freed in the end', () => {
  const { manager, coo, fly } = cooingBird({ radius: 3 })
  fly(1)
  // Kept now, because disposal detaches the coo from its parent.
  const scene = coo.parent
  let freed = 0
  for (const ring of manager.cooRings) ring.geometry.addEventListener('dispose', () => freed++)
  cooEffectConfig.ringCount = 8
  manager.rebuildRings()
  // The settings are shared, so the count goes back at once. Eight rings now exist, but a coo at
  // full strength shows five.
  cooEffectConfig.ringCount = 5
  expect(freed).toBe(5)
  expect(coo.children).toHaveLength(8)
  fly(FRAME)
  expect(manager.cooRings.filter((ring) => ring.visible)).toHaveLength(5)
  manager.dispose()
  // A second call must do no harm.
  manager.dispose()
  expect(scene?.children).toHaveLength(0)
})
