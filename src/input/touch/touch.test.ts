import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { fakeFlight } from '../fakeFlight'

let flight: ReturnType<typeof fakeFlight>

beforeEach(() => {
  flight = fakeFlight()
  flight.input.enableTouchControls()
  flight.input.registerTouchListeners()
})

afterEach(() => {
  flight.input.dispose()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const touch = (type: string, ...fingers: [id: number, x: number, y: number][]) =>
  flight.page.send(`touch${type}`, {
    changedTouches: fingers.map(([identifier, clientX, clientY]) => ({ identifier, clientX, clientY })),
  })

it('the joystick steers, and brakes until it has come back some way', () => {
  const { input } = flight
  const ask = (x: number, y: number) => {
    input.setVirtualJoystick(x, y)
    return Object.entries(input.touchState)
      .filter(([, on]) => on)
      .map(([name]) => name)
  }
  expect(ask(0.3, 0)).toEqual([])
  expect(ask(0.4, 0)).toEqual(['rotatingRight'])
  expect(ask(-0.4, -1)).toEqual(['movingForward', 'rotatingLeft'])
  expect([0.6, 0.7, 0.6, 0.5].map((y) => ask(0, y).length)).toEqual([0, 1, 1, 0])
  expect(input.getAnalogInput()).toMatchObject({ stickY: expect.closeTo(0.375), active: true })
  ask(0, 0)
  expect(input.getAnalogInput().active).toBe(false)
})

it('the altitude buttons climb and count as steering by hand', () => {
  const { input } = flight
  input.setAltitudeButton(-1)
  expect(input.getMouseScreenOffset()).toEqual({ x: 0, y: -1 })
  expect(input.isManualFlightInputActive()).toBe(true)
})

it('one finger turns the view, by its distance from where it touched the screen first', () => {
  const { input } = flight
  const look = () => input.getFlightLookOffset().x
  expect(touch('start', [7, 100, 100]).defaultPrevented).toBe(true)
  touch('move', [7, 190, 100])
  expect(look()).toBe(0.5)
  input.setLookSensitivity(1.5)
  touch('start', [8, 500, 100])
  touch('move', [8, 600, 100], [7, 190, 100])
  expect(look()).toBe(0.75)
  touch('end', [7, 190, 100])
  touch('move', [8, 700, 100])
  expect(look()).toBe(0)
})

it('touches on a menu do not reach the game', () => {
  flight.game.isPaused = true
  expect(touch('start', [1, 0, 0]).defaultPrevented).toBe(false)
  flight.game.isPaused = false
  touch('move', [1, 180, 0])
  expect(flight.input.getFlightLookOffset().x).toBe(0)
  flight.input.dispose()
  expect(touch('start', [1, 0, 0]).defaultPrevented).toBe(false)
})
