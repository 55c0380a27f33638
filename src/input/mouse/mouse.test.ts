import { Object3D, PerspectiveCamera, Scene } from 'three'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { fakeFlight } from '../fakeFlight'

let flight: ReturnType<typeof fakeFlight>

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  flight = fakeFlight()
})

afterEach(() => {
  flight.input.dispose()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

const move = (movementX: number, movementY = 0) => flight.page.send('mousemove', { movementX, movementY })
const lockPointer = () => vi.stubGlobal('document', { pointerLockElement: {} })

describe('the virtual pointer', () => {
  it('turns the bird outside a small dead zone', () => {
    const { input } = flight
    lockPointer()
    input.setMouseTurn(true)
    move(50)
    expect(input.getInputState()).toMatchObject({ rotationAxisX: 0, rotatingRight: false })
    move(230)
    expect(input.getInputState().rotationAxisX).toBeCloseTo(-0.5)
    expect(input.getInputState().rotatingRight).toBe(true)
    flight.press('KeyA')
    expect(input.getInputState().rotationAxisX).toBe(1)
  })

  it('climbs, if the player wants that, and aims the view', () => {
    const { input } = flight
    lockPointer()
    move(0, -125)
    expect(input.getMouseScreenOffset().y).toBe(0)
    expect(input.getFlightLookOffset()).toEqual({ x: 0, y: -0.5 })
    input.setMouseAltitude(true)
    expect(input.getMouseScreenOffset().y).toBe(-0.5)
    input.setInvertLookY(true)
    expect(input.getMouseScreenOffset().y).toBe(0.5)
  })

  it('turns the view from a roof by the settings for sensitivity and inversion', () => {
    const { input } = flight
    input.setInvertLookY(true)
    input.setLookSensitivity(2)
    move(30, 10)
    move(10, 10)
    expect(input.consumePerchLookDelta()).toEqual({ x: 80, y: -40 })
    expect(input.consumePerchLookDelta()).toEqual({ x: 0, y: -0 })
  })

  it('jumps no further than 100 pixels while the real pointer is not locked', () => {
    const { input } = flight
    move(300)
    expect(input.getFlightLookOffset().x).toBeCloseTo(0.2)
    lockPointer()
    move(300)
    expect(input.getFlightLookOffset().x).toBeCloseTo(0.8)
  })

  it('returns to the centre 320 ms after the mouse has stopped', () => {
    const { input, page } = flight
    move(100)
    page.wait(300)
    input.updateFlightLookIdle()
    expect(input.getFlightLookOffset().x).toBeCloseTo(0.2)
    page.wait(40)
    input.updateFlightLookIdle()
    expect(input.getFlightLookOffset().x).toBeCloseTo(0.2 * Math.exp(-1.5 * 0.04))
  })

  it('looks around a braking bird, as far as the camera allows', () => {
    const { input, press } = flight
    lockPointer()
    move(100)
    expect(input.getLookOffset()).toEqual({ x: 0, y: 0 })
    press('KeyS')
    move(100, -100)
    expect(input.getLookOffset().x).toBeCloseTo(-0.3)
    expect(input.getLookOffset().y).toBeCloseTo(0.3)
    input.setLookAroundLimits({ maxHorizontal: 1, maxVerticalUp: undefined })
    move(5000, -5000)
    expect(input.getLookOffset()).toEqual({ x: -1, y: Math.PI / 3 })
  })

  it.each([
    { travel: [10], pause: 20, device: 'gamepad' },
    { travel: [10, 10], pause: 20, device: 'keyboard' },
    { travel: [10, 10], pause: 500, device: 'gamepad' },
  ])('takes over from a gamepad after $travel px, $pause ms apart: $device', ({ travel, pause, device }) => {
    const { input, page } = flight
    input._lastInputDevice = 'gamepad'
    for (const px of travel) {
      page.wait(pause)
      move(px)
    }
    expect(input.getLastInputDevice()).toBe(device)
  })
})

describe('a click', () => {
  const click = (clientX = 500, clientY = 250) => flight.page.send('click', { clientX, clientY })

  it('coos, but two quick ones coo once', () => {
    click()
    vi.advanceTimersByTime(100)
    click()
    expect(flight.calls()).toEqual(['coo'])
    vi.advanceTimersByTime(100)
    click()
    expect(flight.calls()).toEqual(['coo'])
    flight.game.isPaused = true
    vi.advanceTimersByTime(200)
    click()
    expect(flight.calls()).toEqual([])
  })

  it('collects the nearest seeds under the cursor', () => {
    const seeds = (name: string, x: number, z: number) => {
      const pickup = Object.assign(new Object3D(), { name, hitRadius: 2.5 })
      pickup.position.set(x, 0, z)
      return pickup
    }
    const camera = new PerspectiveCamera(60, 2)
    camera.updateMatrixWorld()
    const taken: string[] = []
    const active = [seeds('far', 0, -60), seeds('near', 0, -30), seeds('aside', 20, -30)]
    const collectPickup = (pickup: Object3D) => {
      const [{ name }] = active.splice(active.indexOf(pickup as (typeof active)[0]), 1)
      taken.push(name)
    }
    flight.input.initializeMousePicking(camera, new Scene(), { getActivePickups: () => active, collectPickup })
    click()
    click()
    click()
    click(500, 20)
    expect(taken).toEqual(['near', 'far'])
  })
})

describe('the wheel', () => {
  const turn = (deltaY: number, deltaMode = 0) => flight.page.send('wheel', { deltaY, deltaMode })
  /** Vertical input of the next frames, 60 a second. */
  const frames = (count: number) =>
    Array.from({ length: count }, () => {
      flight.page.wait(1000 / 60)
      flight.input.updateScrollAltitude()
      return flight.input.getMouseScreenOffset().y
    })

  it('adds at most 0.4 s of full descent', () => {
    frames(1)
    for (let notch = 0; notch < 3; notch++) turn(100)
    const path = frames(30)
    expect(path.reduce((sum, y) => sum + y, 0)).toBeCloseTo(24, 5)
    expect(path.slice(0, 23)).toEqual(Array(23).fill(1))
    expect(path.slice(25)).toEqual([0, 0, 0, 0, 0])
  })

  it.each([
    { name: 'lines', turns: [[3, 1]], seconds: 0.1056 },
    {
      name: 'a notch up and one down',
      turns: [
        [-100, 0],
        [100, 0],
      ],
      seconds: 0,
    },
  ])('counts $name', ({ turns, seconds }) => {
    for (const [delta, mode] of turns) turn(delta, mode)
    expect(frames(20).reduce((sum, y) => sum + y / 60, 0)).toBeCloseTo(seconds, 5)
  })

  it('is idle under a menu and climbs when inverted', () => {
    flight.game.isPaused = true
    turn(100)
    flight.game.isPaused = false
    flight.input.setInvertYAxis(true)
    frames(1)
    expect(frames(2)).toEqual([0, 0])
    turn(100)
    expect(frames(1)).toEqual([-1])
  })
})
