import { PerspectiveCamera, Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { PlayerObject } from '../bird/PlayerObject'
import { TestControls } from '../testFlight'
import { CameraController } from './CameraController'

const FRAME = 1 / 60
const roof = { x: 40, roofY: 20, z: 300 }

beforeEach(() => void vi.spyOn(performance, 'now').mockReturnValue(0)) // the view sways with the clock
afterEach(() => void vi.restoreAllMocks())

/** A bird that faces +z and has just landed on the roof. */
function land() {
  const bird = new PlayerObject(100)
  bird.position.y = 100
  const camera = new PerspectiveCamera(40)
  const view = new CameraController(camera, bird)
  view.config.perch.idleSway = 0
  const pointer = { x: 0, y: 0 }
  const stick = { x: 0, y: 0 }
  const controls = Object.assign(new TestControls(), {
    getInputState: () => ({ rotationAxisX: 0 }),
    getLookStick: () => stick,
    consumePerchLookDelta: () => {
      const travel = { ...pointer }
      pointer.x = pointer.y = 0
      return travel
    },
  })
  view.setInputHandler(controls)
  const gaze = new Vector3()
  const heading = () => Math.atan2(camera.getWorldDirection(gaze).x, gaze.z)
  const run = (seconds: number, watch = () => {}) => {
    for (let frame = 0; frame < Math.round(seconds * 60); frame++) {
      view.update(FRAME)
      watch()
    }
  }
  run(3)
  view.setPerch(true, roof)
  return { bird, camera, view, pointer, stick, heading, run }
}

describe('the view from a roof', () => {
  it('begins with an arc through the bird, and ends above the roof', () => {
    const { bird, camera, run } = land()
    let nearest = Number.POSITIVE_INFINITY
    run(1.1, () => {
      nearest = Math.min(nearest, camera.position.distanceTo(bird.position))
    })
    expect(nearest).toBeLessThan(4)
    bird.position.x = 500
    run(1)
    expect(camera.position.distanceTo({ x: 40, y: 26, z: 300.5 } as Vector3)).toBeLessThan(0.01)
  })

  it('never jumps, neither on the way there nor back, wherever the player looks', () => {
    const { bird, camera, view, pointer, heading, run } = land()
    const [before, now] = [new Vector3(), new Vector3()]
    let most = 0
    const watch = () => {
      camera.getWorldDirection(now)
      most = Math.max(most, now.angleTo(before))
      before.copy(now)
    }
    camera.getWorldDirection(before)
    run(1.5, watch)
    expect(most).toBeLessThan(0.03)
    pointer.x = 1200 // looks back
    run(1)
    expect(Math.abs(heading())).toBeGreaterThan(2.6)
    view.setPerch(false)
    camera.getWorldDirection(before)
    run(3, () => {
      bird.position.z += 50 * FRAME
      watch()
    })
    expect(most).toBeLessThan(0.1)
    expect(heading()).toBeCloseTo(0, 1)
  })

  it('follows the bird at full speed again as soon as it is back', () => {
    const { bird, camera, view, run } = land()
    run(2)
    view.setPerch(false)
    const fly = () => {
      bird.position.z += 38 * FRAME
    }
    run(1.1, fly)
    const before = new Vector3()
    let slowest = Number.POSITIVE_INFINITY
    before.copy(camera.position)
    run(2, () => {
      slowest = Math.min(slowest, camera.position.distanceTo(before) / FRAME)
      before.copy(camera.position)
      fly()
    })
    expect(slowest).toBeGreaterThan(30)
  })

  it('turns with the pointer, or with the right stick while that is held', () => {
    const { view, pointer, stick, heading, run } = land()
    run(2)
    pointer.x = 100
    run(0.5)
    expect(heading()).toBeCloseTo(-0.22)
    view.config.perch.invertX = true
    pointer.x = 100
    run(0.5)
    expect(heading()).toBeCloseTo(0)
    pointer.x = 100
    stick.x = 1
    run(0.5)
    expect(view._perchYaw).toBeCloseTo(-1.3)
    stick.x = 0
    run(0.5)
    expect(view._perchYaw).toBeCloseTo(-1.08)
  })

  it('limits the pitch and brings the field of view back to normal', () => {
    const { camera, view, pointer, run } = land()
    camera.fov = 44
    pointer.y = -9999
    run(3)
    expect([view.getPerchPitch(), camera.fov]).toEqual([1.2, expect.closeTo(40, 1)])
    pointer.y = 9999
    run(1)
    expect(view.getPerchPitch()).toBe(-0.15)
    view.setPerch(false)
    expect(view.getPerchPitch()).toBe(0)
  })
})
