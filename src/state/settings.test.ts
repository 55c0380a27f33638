import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { initialSettings, settingsActions } from './settings'

let stored: Map<string, string>

beforeEach(() => {
  stored = new Map()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
    removeItem: (key: string) => stored.delete(key),
  })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

function start() {
  const state = initialSettings()
  const actions = settingsActions(state)
  return { state, ...actions }
}

test.each([
  ['control_mode', 'mouse', 'controlMode', 'keyboard', 'keyboard'],
  ['control_mode', 'joystick', 'controlMode', 'keyboard', 'joystick'],
  ['camera_distance', '250', 'cameraDistance', 170, '250'],
  ['camera_distance', '85.9', 'cameraDistance', 85, '85.9'],
  ['camera_distance', 'far', 'cameraDistance', 100, 'far'],
  ['gamepad_input_mode', 'standard', 'gamepadInputMode', 'standard', 'standard'],
  ['gamepad_input_mode', 'other', 'gamepadInputMode', 'steam', 'other'],
  ['flight_mouse_look', 'null', 'flightMouseLook', true, 'null'],
  ['key_bindings', '["KeyW"]', 'keyBindings', {}, '["KeyW"]'],
  ['key_bindings', '{"coo":["KeyC"]}', 'keyBindings', { coo: ['KeyC'] }, '{"coo":["KeyC"]}'],
] as const)('the stored setting %s "%s" is loaded', (key, text, member, value, textAfterwards) => {
  stored.set(`dunmerrow_${key}`, text)
  const { state, loadControlSettings } = start()
  loadControlSettings()
  expect(state[member]).toEqual(value)
  expect(stored.get(`dunmerrow_${key}`)).toBe(textAfterwards)
})

test('a choice is brought into range, stored and loaded again', () => {
  const first = start()
  first.setCameraDistance(69.6)
  first.setTurnSensitivity(151)
  first.setFullScreen(false)
  first.setPigeonTextScale(2)
  first.setKeyBindings({ coo: ['KeyC'] })
  expect(stored.get('dunmerrow_camera_distance')).toBe('70')

  const second = start()
  second.loadControlSettings()
  second.loadFullScreenSetting()
  second.loadReducedMotion()
  expect(second.state).toEqual(first.state)
  expect(second.state).toMatchObject({ turnSensitivity: 150, isFullScreen: false, pigeonTextScale: 2 })

  second.resetSettings()
  expect(second.state).toEqual({ ...initialSettings(), isFullScreen: false }) // full screen isn't reset
  expect(stored.has('dunmerrow_key_bindings')).toBe(false)
  expect(stored.get('dunmerrow_turn_sensitivity')).toBe('100')
})

test('unreadable text is reported by its key, and neither replaces the default nor is deleted', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  stored.set('dunmerrow_invert_y_axis', '{')
  const { state, loadControlSettings } = start()
  loadControlSettings()
  expect(state.invertYAxis).toBe(false)
  expect(stored.get('dunmerrow_invert_y_axis')).toBe('{')
  expect(warn.mock.calls.map(([text]) => text)).toEqual(['Failed to parse stored setting "dunmerrow_invert_y_axis":'])
})

test('without storage a choice is kept as long as the page, with one warning', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const full = () => {
    throw new Error('QuotaExceededError')
  }
  for (const storage of [undefined, { getItem: () => 'false', setItem: full }]) {
    vi.stubGlobal('localStorage', storage)
    const { setReducedMotion, setComfortVignette } = start()
    setReducedMotion(true)
    setComfortVignette(true)
    const { state, loadReducedMotion } = start()
    loadReducedMotion()
    expect(state).toMatchObject({ reducedMotion: true, comfortVignette: true })
  }
  expect(warn).toHaveBeenCalledOnce()

  vi.stubGlobal('localStorage', { getItem: () => 'true', setItem() {} }) // storage works again
  start().setReducedMotion(false)
  const { state, loadReducedMotion } = start()
  loadReducedMotion()
  expect(state.reducedMotion).toBe(true)
})

test('the clue settings of a game do not become the player’s stored choice', () => {
  const { state, applyClueModeFromSave, forceFullCluesForMultiplayer } = start()
  applyClueModeFromSave({ cluesEnabled: false, clueDensity: 0.5 })
  expect(state).toMatchObject({ cluesEnabled: false, clueDensity: 0.5 })
  applyClueModeFromSave(null)
  expect(state.cluesEnabled).toBe(false)
  forceFullCluesForMultiplayer()
  expect(state).toMatchObject({ cluesEnabled: true, clueDensity: 1 })
  expect(stored.size).toBe(0)
})
