/*
 * Runs the camera behind a bird without a renderer, by stepping simulated frames of 1/60 s. The
 * first group checks how settings are merged, limited and handed on; the second lets the camera
 * follow for some seconds and compares where it ends up. Smoothed values need that time to settle,
 * which is why the lengths of the runs matter, while a snap needs none.
 */
import { PerspectiveCamera, Vector3 } from 'three'
import { describe, expect, it, vi } from 'vitest'
import { PlayerObject } from '../bird/PlayerObject'
import { TestControls } from '../testFlight'
import { CameraController } from './CameraController'

function follow() {
  const bird = new PlayerObject(100)
  // Raised before the controller is built, because its constructor stores the bird's position as
  // the previous one; later it would look like a jump of 100 units.
  bird.position.y = 100
  const view = new CameraController(new PerspectiveCamera(40), bird)
  const run = (seconds: number, move = () => {}) => {
    for (let frame = 0; frame < seconds * 60; frame++) {
      // The bird moves first, so the update sees its new place in the same frame.
      move()
      view.update(1 / 60)
    }
  }
  return { bird, view, run }
}

describe('camera settings', () => {
  it('changes nothing without a record, and says so', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { view } = follow()
    // getConfig returns a deep copy, so this can't change along with the live settings.
    const before = view.getConfig()
    view.applyConfig(undefined)
    expect(view.getConfig()).toEqual(before)
    expect(warn).toHaveBeenCalledWith(
      'CameraController: applyConfig was called with an undefined config. No changes were applied.',
    )
  })

  it('takes a new offset, unless the distance changes too', () => {
    const { view } = follow()
    // The spread record carries the present distance, which therefore doesn't count as a change.
    // The new length is √(37² + 58²) ≈ 68.8.
    view.applyConfig({ ...view.getConfig(), baseOffset: { x: 0, y: 37, z: -58 } })
    expect(view.config.distance).toBeCloseTo(68.8, 2)
    // With a new distance the offset (9, 9, 9) is ignored: the previous one is stretched to 100
    // and keeps its direction.
    view.applyConfig({ distance: 100, baseOffset: { x: 9, y: 9, z: 9 } })
    expect(view.baseOffset.length()).toBeCloseTo(100)
    expect(view.baseOffset.z / view.baseOffset.y).toBeCloseTo(-58 / 37)
    view.applyConfig({})
    // The default distance of 57 wins over the default offset, which is only about 52.7 long.
    expect(view.baseOffset.length()).toBeCloseTo(57)
  })

  it('goes straight behind the bird when the offset was 0', () => {
    const { view } = follow()
    // An offset of length 0 has no direction to stretch, so the camera needs a fallback: negative
    // z, behind the bird.
    view.setBaseOffset(0, 0, 0)
    view.applyConfig({ distance: 50 })
    expect(view.config.baseOffset).toEqual({ x: 0, y: 0, z: -50 })
  })

  it('uses one vertical limit for up and down, and passes the limits on to the controls', () => {
    const { view } = follow()
    const controls = Object.assign(new TestControls(), { setLookAroundLimits: vi.fn() })
    view.setInputHandler(controls)
    view.applyConfig({ lookAround: { maxVertical: 0.5, maxVerticalUp: 1 } })
    // The explicit 1 holds for up, and `maxVertical` fills in down. setInputHandler also passes
    // limits on, so only the last call counts.
    expect(controls.setLookAroundLimits).toHaveBeenLastCalledWith({
      maxHorizontal: Math.PI,
      maxVerticalUp: 1,
      maxVerticalDown: 0.5,
    })
  })

  it.each([
    [2, 1.8],
    [0.5, 0.7],
    [Number.NaN, 1],
  ])('takes a distance setting of %d as %d', (setting, scale) => {
    const { view } = follow()
    // Finite values are clamped to 0.7..1.8. NaN is ignored, which leaves the initial 1 in place.
    view.setDistanceScale(setting)
    expect(view._distanceScale).toBe(scale)
  })
})

describe('following', () => {
  it('settles where a snap would put it', () => {
    const { bird, view, run } = follow()
    // Stops the slow drift, which would keep the camera from coming to rest.
    view.config.bankEffect.idleBreathe = 0
    run(20)
    const settled = view.camera.position.clone()
    view.snapToTarget()
    expect(view.camera.position.distanceTo(settled)).toBeLessThan(0.1)
    // The bird at height 100 plus the default offset (0, 29, -44).
    expect(view.camera.position.distanceTo(new Vector3(0, 129, -44))).toBeLessThan(0.1)
    expect(bird.position.y).toBe(100)
  })

  it('swings to the outside of a turn, and does not mind a heading that wraps', () => {
    const { bird, view, run } = follow()
    // Half a second before the wrap at π. A plain difference of headings would then read about
    // -377 radians per second for one frame.
    bird.rotation.y = Math.PI - 0.5
    run(3, () => {
      bird.rotation.y += 1 / 60
      if (bird.rotation.y > Math.PI) bird.rotation.y -= 2 * Math.PI
      bird.position.x += (Math.sin(bird.rotation.y) * 38) / 60
      bird.position.z += (Math.cos(bird.rotation.y) * 38) / 60
    })
    expect(view.playerAngularVelocity).toBeCloseTo(1, 1)
    // The bird turns left, so the outside is its right, which is negative x.
    expect(view.dynamicOffset.x).toBeLessThan(-8)
  })

  it('keeps still for players who ask for less motion', () => {
    const { bird, view, run } = follow()
    Object.assign(bird.userData, { bankAmount: 0.7, presentationSpeed: 70 })
    view.setSwoopIntensity(0.4)
    run(2)
    expect(view.camera.fov).toBeGreaterThan(43)
    // Height of the camera's right-hand axis: 0 when the horizon is level.
    const tipped = new Vector3(1, 0, 0).applyQuaternion(view.camera.quaternion).y
    expect(Math.abs(tipped)).toBeGreaterThan(0.1)

    // Bank, speed and swoop stay as they were, so only this setting can level the view.
    view.setReducedMotion(true)
    run(5)
    expect(view.camera.fov).toBeCloseTo(40, 1)
    expect(new Vector3(1, 0, 0).applyQuaternion(view.camera.quaternion).y).toBeCloseTo(0, 3)
  })

  it('rises and looks around while the bird brakes', () => {
    const { view, run } = follow()
    const look = vi.fn()
    view.setInputHandler(
      Object.assign(new TestControls(), { getLookOffset: () => ({ x: 1, y: 0 }), resetLookOffset: look }),
    )
    run(5)
    // Forgets calls made in normal flight, so that the check below covers braking alone.
    look.mockClear()
    const { y } = view.camera.position
    view.setSlowDown(true)
    run(8)
    // Braking lifts the camera by up to 25; asking for 20 leaves room for smoothing.
    expect(view.camera.position.y).toBeGreaterThan(y + 20)
    expect(view.currentLookOffsetX).toBeCloseTo(1, 3)
    expect(look).not.toHaveBeenCalled()
    view.setSlowDown(false)
    run(3)
    expect(look).toHaveBeenCalled()
  })

  it('closes in on a bird that is drawn smaller', () => {
    const { bird, view } = follow()
    view.snapToTarget()
    const distance = view.camera.position.distanceTo(bird.position)
    view.setProximityScale(0.5)
    view.snapToTarget()
    // Precision 0 allows a difference of less than 0.5.
    expect(view.camera.position.distanceTo(bird.position)).toBeCloseTo(distance / 2, 0)
  })
})
