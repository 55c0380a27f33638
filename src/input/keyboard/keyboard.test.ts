/*
 * Tests keyboard input through simulated key events, from held keys and double taps to pauses,
 * climbing and new bindings. Tests press and release keys by code, move a fake clock by hand, and
 * then read the input state or the calls made to the game. Reading `calls()` empties its list, so
 * each check covers what came after the last one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { fakeFlight } from '../fakeFlight'

let flight: ReturnType<typeof fakeFlight>

beforeEach(() => {
  flight = fakeFlight()
})

afterEach(() => {
  flight.input.dispose()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

describe('keys', () => {
  it('steer the bird while they are held', () => {
    const { input, press, release } = flight
    press('KeyW')
    press('ArrowLeft')
    expect(input.getInputState()).toMatchObject({ movingForward: true, rotatingLeft: true, rotationAxisX: 1 })
    press('KeyD')
    // Left and right cancel out on the axis, though both still count as held.
    expect(input.getInputState()).toMatchObject({ rotatingLeft: true, rotatingRight: true, rotationAxisX: 0 })
    press('KeyA')
    // KeyA turns left as well, so the turn must outlast the release of one of its two keys.
    release('ArrowLeft')
    release('KeyD')
    expect(input.getInputState()).toMatchObject({ rotatingLeft: true, rotatingRight: false })
    expect(input.isManualFlightInputActive()).toBe(true)

    input.reset()
    // `rotationAxisX` is checked here too, since its 0 is filtered out like `false`.
    expect(Object.values(input.getInputState()).filter(Boolean)).toEqual([])
  })

  it('coo once a press, and not while the last coo sounds', () => {
    const { input, press, release, calls, sounding } = flight
    press('Space')
    press('Space', true)
    expect(calls()).toEqual(['coo'])
    expect(input.getInputState().pressingSpace).toBe(true)
    release('Space')
    // Pretends that the last coo is still sounding, which must silence a new press.
    sounding.mockReturnValue(true)
    press('Space')
    expect(calls()).toEqual([])
  })

  // For a roll, the hold and the gap are judged separately: 130 + 130 ms rolls, while 150 + 100 ms
  // does not, though it is shorter. A clap goes by the time from press to press, so 200 + 50 ms
  // passes and 200 + 100 ms fails.
  it.each([
    { keys: 'tap A, tap A', presses: ['KeyA', 'KeyA'], held: 100, gap: 100, roll: -1, clap: false },
    { keys: 'tap D, tap D', presses: ['KeyD', 'KeyD'], held: 130, gap: 130, roll: 1, clap: false },
    { keys: 'tap A, tap D', presses: ['KeyA', 'KeyD'], held: 100, gap: 100, roll: 0, clap: false },
    { keys: 'hold A too long', presses: ['KeyA', 'KeyA'], held: 150, gap: 100, roll: 0, clap: false },
    { keys: 'wait too long', presses: ['KeyA', 'KeyA'], held: 100, gap: 150, roll: 0, clap: false },
    { keys: 'W twice in 250 ms', presses: ['KeyW', 'KeyW'], held: 200, gap: 50, roll: 0, clap: true },
    { keys: 'W twice in 300 ms', presses: ['KeyW', 'KeyW'], held: 200, gap: 100, roll: 0, clap: false },
  ])('$keys: roll $roll, clap $clap', ({ presses, held, gap, roll, clap }) => {
    const { input, page, press, release } = flight
    for (const code of presses) {
      press(code)
      page.wait(held)
      release(code)
      page.wait(gap)
    }
    expect([input.consumeRollRequest(), input.consumeClapRequest()]).toEqual([roll, clap])
    // Consuming a request clears it, so a second read finds nothing.
    expect([input.consumeRollRequest(), input.consumeClapRequest()]).toEqual([0, false])
  })

  it('do little while the game is paused, nothing before play, and never get stuck', () => {
    const { game, input, press, release, calls } = flight
    press('KeyW')
    game.isPaused = true
    for (const code of ['Escape', 'KeyP', 'KeyL', 'Space', 'KeyF', 'KeyA']) press(code)
    // Autoplay reacts to this second press too, hence its second entry below, while Escape does
    // not pause again.
    press('KeyP', true)
    press('Escape', true)
    // KeyW is let go during the pause. The release must still count, or the bird would fly on
    // afterwards.
    release('KeyW')
    expect(calls()).toEqual(['pause', 'autoplay', 'labels', 'autoplay'])
    game.isPaused = false
    expect(input.isMovementInputActive()).toBe(false)

    game.showGameOver = true
    press('Escape')
    expect(calls()).toEqual([])

    game.showGameOver = false
    game.showInstructions = true
    for (const code of ['Escape', 'KeyP', 'KeyL']) press(code)
    expect(calls()).toEqual([])
  })

  it('climb and descend with a short ramp', () => {
    const { input, page, press, release } = flight
    const height = () => {
      page.wait(16)
      input.updateKeyboardFlightIntent()
      return input.getMouseScreenOffset().y
    }
    // Runs one frame with no key down, so that the next one measures a step of 16 ms.
    height()
    press('ArrowUp')
    const first = height()
    // One frame covers 1 - exp(-1.28), about 0.72 of the way; minus is up.
    expect(first).toBeCloseTo(-(1 - Math.exp(-80 * 0.016)), 6)
    expect(height()).toBeLessThan(first)
    input.setInvertYAxis(true)
    expect(input.getKeyboardFlightIntentY()).toBe(1)
    press('KeyQ')
    expect(input.getKeyboardFlightIntentY()).toBe(0)
    release('ArrowUp')
    release('KeyQ')
    // The ramp applies to pressing alone: after the release, one frame is enough to be back at
    // exactly 0.
    expect(height()).toBe(0)
  })

  it('follow new bindings at once, also those that are held', () => {
    const { input, press, release } = flight
    press('KeyW')
    input.setKeyBindings({ forward: ['KeyI'], toggleUI: ['KeyH'] })
    // KeyW is still down, but no longer belongs to any action, so forward has to end without a
    // release.
    expect(input.getInputState().movingForward).toBe(false)
    // A key without a binding is left to the browser.
    expect(press('KeyW').defaultPrevented).toBe(false)
    expect(press('KeyI').defaultPrevented).toBe(true)
    expect(input.getInputState().movingForward).toBe(true)
    press('KeyH')
    expect(flight.calls()).toEqual(['ui'])
    // Actions missing from the player's own bindings keep their default keys.
    expect(input._keyBindings.turnLeft).toEqual(['KeyA', 'ArrowLeft'])

    release('KeyW')
    release('KeyI')
    input.setKeyBindings(null)
    expect(input.getInputState().movingForward).toBe(false)
  })
})
