/*
 * Tests controller input from the raw pad to the state and calls that the game sees, first for a
 * browser gamepad and then for Steam Input. A test sets buttons on the fake pad or pushes a Steam
 * record, and `poll` then moves the clock and reads the controller once. Clock, pads and window
 * belong to a fake page that is set up anew for each test, so times are exact. Reading `calls()`
 * also empties its list, so each check sees what happened since the one before.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { SteamInput, SteamInputRecord } from '@/host/steam'
import { fakeFlight } from '../fakeFlight'
import { fakePad } from '../fakePage'
import { normalizeAxis } from '../heldControls'
import { SteamInputState } from '../steam/SteamInputState'
import { GAMEPAD_BUTTONS } from './gamepadNames'

const { A, Y, LB, LT, RT, START, DPAD_LEFT } = GAMEPAD_BUTTONS

let flight: ReturnType<typeof fakeFlight>
let pad: ReturnType<typeof fakePad>

beforeEach(() => {
  flight = fakeFlight()
  pad = fakePad()
  // The array is the one that the stubbed `getGamepads` returns, and slot 0 matches the pad's own
  // index.
  flight.page.pads.push(pad)
})

afterEach(() => {
  flight.input.dispose()
  // The Steam state is a singleton and would carry its last record into the next test.
  SteamInputState.destroyInstance()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/** Pushes both sticks, lets a frame pass and reads the pad. */
function poll(leftX = 0, leftY = 0, rightX = 0, rightY = 0, ms = 16): void {
  // Axes are replaced on each poll, while pressed buttons stay down until a test releases them.
  // The clock moves before the reading, so flicks and turns are timed with `ms` included.
  pad.axes = [leftX, leftY, rightX, rightY]
  flight.page.wait(ms)
  flight.input.updateGamepadState(flight.game)
}

describe('a gamepad', () => {
  it('cuts the dead zone off its sticks and stretches the rest', () => {
    const { input } = flight
    expect([0.19, 1, -1].map(normalizeAxis)).toEqual([0, 1, -1])
    // With a dead zone of 0.2, -0.6 becomes -(0.6 - 0.2) / 0.8 = -0.5.
    poll(-0.6, -1)
    expect(input.getAnalogInput()).toMatchObject({ stickX: expect.closeTo(-0.5), stickY: -1, active: true })
    expect(input.getInputState()).toMatchObject({ movingForward: true, rotatingLeft: true, rotationAxisX: 0 })
    expect(input.getLastInputDevice()).toBe('gamepad')
  })

  // Altitude is descent minus climb, so minus is up. LT at 0.53 gives 0.5, two full triggers
  // cancel out, and inversion turns LB's 1 into -1. The right stick counts only when it is set to
  // climb, and then it no longer tilts the view.
  it.each([
    { name: 'LT in its dead zone', buttons: { [LT]: 0.06 }, altitude: 0 },
    { name: 'LT half way', buttons: { [LT]: 0.53 }, altitude: 0.5 },
    { name: 'both triggers', buttons: { [LT]: 1, [RT]: 1 }, altitude: 0 },
    { name: 'LB, inverted', buttons: { [LB]: 1 }, inverted: true, altitude: -1 },
    { name: 'the right stick, which only looks', buttons: {}, stick: -1, altitude: 0 },
    { name: 'the right stick, which climbs', buttons: {}, stick: -1, climbs: true, altitude: -1 },
  ])('flies up and down by $name', ({ buttons, stick = 0, altitude, inverted = false, climbs = false }) => {
    const { input } = flight
    input.setInvertYAxis(inverted)
    input.setRightStickAltitude(climbs)
    for (const [button, value] of Object.entries(buttons)) pad.press(Number(button), value)
    poll(0, 0, 0, stick)
    expect(input._pad.altitude).toBeCloseTo(altitude)
    expect(input.getFlightLookOffset().y).toBeCloseTo(climbs ? 0 : stick)
  })

  it('brakes from a far pull until the stick is well back, and looks around meanwhile', () => {
    // Undoes the dead zone, so that the values below can be compared with the brake limits
    // directly: 0.5 becomes a raw 0.6.
    const raw = (normalised: number) => 0.2 + 0.8 * normalised
    // Braking starts above 0.55 and lasts while the stick is above 0.42. That is why 0.45 still
    // brakes after 0.6, though 0.5 did not start it.
    const braking = [0.5, 0.6, 0.45, 0.4].map((y) => {
      poll(0, raw(y), 1)
      return [flight.input.getInputState().movingBackward, flight.input.isLookingAround]
    })
    expect(braking).toEqual([
      [false, false],
      [true, true],
      [true, true],
      [false, false],
    ])
    // Two of the four frames brake, and each turns the view by 2.5 radians per second for 0.016 s.
    // The sum of 0.08 stays after the brake is released.
    expect(flight.input.getLookOffset().x).toBeCloseTo(-2 * 2.5 * 0.016)
  })

  it.each([
    {
      name: 'right twice',
      flicks: [
        [1, 0],
        [1, 0],
      ],
      rest: 284,
      roll: 1,
      clap: false,
    },
    {
      name: 'right twice, slowly',
      flicks: [
        [1, 0],
        [1, 0],
      ],
      rest: 384,
      roll: 0,
      clap: false,
    },
    {
      name: 'right, then left',
      flicks: [
        [1, 0],
        [-1, 0],
      ],
      rest: 100,
      roll: 0,
      clap: false,
    },
    {
      name: 'forward twice',
      flicks: [
        [0, -1],
        [0, -1],
      ],
      rest: 284,
      roll: 0,
      clap: true,
    },
  ])('takes flicks $name: roll $roll, clap $clap', ({ flicks, rest, roll, clap }) => {
    for (const [x, y] of flicks) {
      poll(x, y)
      // The centred poll arms the next flick. Flicks are `rest` + 16 ms apart: 284 gives 300,
      // inside the window of 340 ms, and 384 gives 400, outside it.
      poll(0, 0, 0, 0, rest)
    }
    expect([flight.input.consumeRollRequest(), flight.input.consumeClapRequest()]).toEqual([roll, clap])
  })

  it('acts on presses, and not on a button held through a pause', () => {
    const { game, calls } = flight
    pad.press(A)
    pad.press(Y)
    poll()
    // The buttons are still down in this second frame, and must not coo or land again.
    poll()
    expect(calls()).toEqual(['coo', 'land'])
    pad.press(A, 0)
    game.isPaused = true
    poll()
    // A goes down during the pause. It is remembered as held there, so the first frame after the
    // pause sees no new press.
    pad.press(A)
    pad.press(START)
    poll(1)
    poll(1)
    expect(calls()).toEqual(['pause'])
    expect(flight.input.isMovementInputActive()).toBe(false)
    game.isPaused = false
    poll()
    expect(calls()).toEqual([])
  })

  it('lets the view in flight return slowly after the right stick, but stops the one from a roof at once', () => {
    const { input } = flight
    poll(0, 0, 1)
    expect(input.getFlightLookOffset().x).toBe(1)
    expect(input.getLookStick().x).toBe(1)
    poll()
    expect(input.getLookStick().x).toBe(0)
    // Each frame takes 3 % off the rest of the way, so 1 becomes 0.97.
    expect(input.getFlightLookOffset().x).toBeCloseTo(0.97)
    let frames = 1
    for (; input.isRightStickActive(); frames++) poll()
    // 0.97 to the power of 151 is just above the limit of 0.01 and to the power of 152 just below
    // it, where the view snaps to 0. Counting starts at 1 for the centred poll above.
    expect(frames).toBe(152)
  })

  it('is recognised by its maker, and its loss is reported', () => {
    const { input, page, calls } = flight
    poll()
    expect(input.getGamepadType()).toBe('generic')
    page.pads[0] = pad = fakePad('DualSense Wireless Controller (STANDARD GAMEPAD Vendor: 054c Product: 0ce6)')
    // The family is worked out in frames in which the pad is used, so the new pad needs a press to
    // be recognised.
    pad.press(DPAD_LEFT)
    poll()
    expect(input.getGamepadType()).toBe('playstation')
    expect(input.getInputState().rotatingLeft).toBe(true)

    // The slot is emptied before the event, because a loss is reported only if no other pad can be
    // found.
    page.pads[0] = null
    page.send('gamepaddisconnected', { gamepad: pad })
    expect(calls()).toEqual(['controller lost'])
    expect(input.getActiveGamepad()).toBeNull()
    expect(input.getInputState().rotatingLeft).toBe(false)

    // A player who has moved on to the keyboard is not told about a lost pad.
    input._lastInputDevice = 'keyboard'
    page.send('gamepaddisconnected', { gamepad: pad })
    expect(calls()).toEqual([])
  })
})

describe('Steam Input', () => {
  let push: (record: SteamInputRecord) => void

  beforeEach(() => {
    const steam: Partial<SteamInput> = {
      onInputState: (listener) => {
        // Keeps the listener, so that a test can deliver Steam's records by hand.
        push = listener
      },
      inputControllerType: async () => ({ type: 'Deck' }),
    }
    vi.stubGlobal('desktopShell', { steam })
    SteamInputState.getInstance().start()
    flight.input.setSteamInputMode(true)
  })

  it('flies like any gamepad, though its y axis points the other way', async () => {
    const { input, calls } = flight
    push({ connected: true, actionSet: 'Gameplay', move: { x: -0.6, y: 1 }, altitude: { y: 0.6 }, coo: true })
    poll()
    expect(input.getInputState()).toMatchObject({ movingForward: true, rotatingLeft: true, pressingSpace: true })
    // Steam's y grows upwards: 0.6 is 0.5 beyond the dead zone, and comes out as -0.5, a climb.
    expect(input.getMouseScreenOffset().y).toBeCloseTo(-0.5)
    expect(calls()).toEqual(['coo'])
    // Steam is asked for the controller's type during the poll, without waiting. These turns let
    // the answer arrive, and 'Deck' counts as the xbox family.
    await Promise.resolve()
    await Promise.resolve()
    expect(input.getGamepadType()).toBe('xbox')

    // A record from the menu must leave nothing held from the flight before it.
    push({ connected: true, actionSet: 'Menu', select: true })
    poll()
    expect(input.getInputState()).toMatchObject({ movingForward: false, pressingSpace: false })
  })

  it('hands over to the browser pad when its controller is gone', () => {
    push({ connected: true, actionSet: 'Gameplay', turnLeft: true })
    poll()
    push({ connected: false, actionSet: 'Gameplay' })
    // One poll does both: it drops the left turn from Steam and reports the loss, then reads the
    // browser pad, whose stick points right.
    poll(1)
    expect(flight.calls()).toEqual(['controller lost'])
    expect(flight.input.getInputState()).toMatchObject({ rotatingLeft: false, rotatingRight: true })
  })
})
