/*
 * Checks which device vibrates, and when a screen wake lock is held, against a fake phone, fake
 * gamepads and a stubbed `navigator`. Both modules under test keep their state between tests: the
 * function registered last stays in place, so tests that depend on the device in use register
 * their own.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { refreshKeepAwake, releaseKeepAwake, requestKeepAwake } from './keepAwake'
import { heavyFeedback, registerRumbleDeviceProvider, rumbleGamepad } from './rumble'

/**
 * `vi.mock` is moved above the imports, so the object its factory uses must be hoisted as well.
 */
const phone = vi.hoisted(() => ({ present: false, heavyImpact: vi.fn(async () => {}) }))
vi.mock('@/host/phoneBridge', () => ({ phoneBridge: () => (phone.present ? phone : null) }))

const pad = (index: number) => ({ index, vibrationActuator: { playEffect: vi.fn(async () => 'complete') } })
const mute = { index: 0, vibrationActuator: null }
/**
 * With `mute` in front, these gamepads stand at positions 1 and 2 of the connected list, matching
 * their `index`, by which the code looks them up.
 */
const pads = [pad(1), pad(2)]
/**
 * Without an index the gamepad is undefined, which leads to the search for the first one that can
 * vibrate.
 */
const device = (index?: number) =>
  ({ device: 'gamepad', gamepad: pads[index ?? -1] }) as unknown as { device: 'gamepad' }

const granted: { released: boolean; release(): Promise<void> }[] = []
async function request() {
  const lock = {
    released: false,
    async release() {
      lock.released = true
    },
  }
  granted.push(lock)
  return lock
}

beforeEach(() => vi.stubGlobal('navigator', { getGamepads: () => [mute, ...pads], wakeLock: { request } }))
afterEach(() => {
  phone.present = false
  granted.length = 0
  vi.clearAllMocks()
  vi.unstubAllGlobals()
})

const rumbles = () => pads.map(({ vibrationActuator }) => vibrationActuator.playEffect.mock.calls.length)

test('only the gamepad in use vibrates, or else the first that can', async () => {
  registerRumbleDeviceProvider(() => ({ device: 'keyboard' }))
  await rumbleGamepad(1, 100)
  expect(rumbles()).toEqual([0, 0])
  const leave = registerRumbleDeviceProvider(() => device(1))
  await rumbleGamepad(1, 100)
  expect(rumbles()).toEqual([0, 1])
  registerRumbleDeviceProvider(() => device())
  leave() // without effect: another game has set its own function
  await rumbleGamepad(1, 100)
  expect(rumbles()).toEqual([1, 1])
  const strength = { duration: 100, strongMagnitude: 1, weakMagnitude: 0.6 }
  expect(pads[0].vibrationActuator.playEffect).toHaveBeenCalledWith('dual-rumble', strength)
})

test.each([
  [{ success: true }, [0, 0]],
  [{ success: false }, [1, 0]],
  [new Error('no Steam'), [1, 0]],
])('the page vibrates the gamepad only if Steam does not: %o', async (answer, expected) => {
  const inputVibrate = vi.fn(async () => {
    if (answer instanceof Error) throw answer
    return answer
  })
  vi.stubGlobal('desktopShell', { steam: { inputVibrate } })
  registerRumbleDeviceProvider(() => device(0))
  await rumbleGamepad(0.45, 120)
  // 0.45 × 65535 is 29490.75, rounded to 29491.
  expect(inputVibrate).toHaveBeenCalledWith(29491, 29491, 120)
  // A rejected call is turned into undefined, so it leads to the gamepad just as `success: false`
  // does.
  expect(rumbles()).toEqual(expected)
})

test('a phone vibrates, and not the gamepad beside it', () => {
  phone.present = true
  heavyFeedback()
  expect(phone.heavyImpact).toHaveBeenCalledOnce()
  expect(rumbles()).toEqual([0, 0])
})

test('one wake lock is held during a game, and another one after the page was hidden', async () => {
  await refreshKeepAwake()
  expect(granted).toHaveLength(0)
  await requestKeepAwake()
  // The lock is still held, so this requests nothing.
  await refreshKeepAwake()
  expect(granted).toHaveLength(1)
  granted[0].released = true // the browser releases the lock of a hidden page
  await refreshKeepAwake()
  expect(granted).toHaveLength(2)
  await releaseKeepAwake()
  await refreshKeepAwake()
  expect(granted.map(({ released }) => released)).toEqual([true, true])
})

test('a wake lock that is granted after the end of the game is released', async () => {
  void requestKeepAwake()
  // The queued step reads what is wanted only when it runs. Without this pause the release would
  // come first, and no lock would be requested at all.
  await Promise.resolve() // the request is pending
  await releaseKeepAwake()
  expect(granted.map(({ released }) => released)).toEqual([true])
})
