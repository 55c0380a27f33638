/*
 * Checks how graphics settings are chosen for a device, read from storage and adapted when the
 * record comes from another device. The mocks read one mutable `device` object at each call, so a
 * test switches devices by assigning to it, even after the import. A single `text` variable stands
 * for the whole storage: null means that nothing is stored, and a changed text shows that
 * something was written.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GameConstants } from '@/core/GameConstants'

const device = vi.hoisted(() => ({ mobile: false, tier: 'high', deck: false, platform: 'ios' }))
vi.mock('@/core/device/DevicePerformance', () => ({
  isMobile: () => device.mobile,
  getPerformanceTier: () => device.tier,
}))
vi.mock('@/core/device/platform', () => ({ detectSteamDeck: () => device.deck }))
vi.mock('@/host/phoneBridge', () => ({ phoneBridge: () => (device.mobile ? { platform: device.platform } : null) }))

import {
  defaultGraphicsSettings,
  graphicsQualityPreset,
  loadGraphicsSettings,
  windowBloomEnabledForCity,
} from './graphicsSettings'

const desktop = { mobile: false, tier: 'high', deck: false, platform: 'ios' }
const deck = { ...desktop, deck: true }
const phone = { ...desktop, mobile: true, tier: 'medium' }

let text: string | null

// The device is reset here because tests assign to the shared object.
beforeEach(() => {
  Object.assign(device, desktop)
  text = null
  vi.stubGlobal('localStorage', {
    getItem: () => text,
    setItem: (_key: string, value: string) => {
      text = value
    },
  })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

function open(on: typeof desktop, stored: object) {
  Object.assign(device, on)
  text = JSON.stringify(stored)
  return loadGraphicsSettings()
}

// The Steam Deck starts from the preset of its tier and overrides just three fields, so smoke
// stays on. Phones get `aoQuality` one step below the preset, down to `low`, and Android phones
// get no ground shadows.
test.each([
  [desktop, { aoQuality: 'high', groundShadowsEnabled: true, pedestriansEnabled: true, graphicsQuality: 'high' }],
  [deck, { aoQuality: 'medium', chimneySmokeEnabled: true, pedestriansEnabled: false, graphicsQuality: 'medium' }],
  [phone, { aoQuality: 'low', groundShadowsEnabled: true, nebulaEnabled: false, graphicsQuality: 'medium' }],
  [
    { ...phone, tier: 'high' },
    { aoQuality: 'medium', groundShadowsEnabled: true, nebulaEnabled: true },
  ],
  [
    { ...phone, tier: 'high', platform: 'android' },
    { groundShadowsEnabled: false, chimneySmokeEnabled: false },
  ],
  [
    { ...phone, tier: 'low' },
    { aoQuality: 'low', groundShadowsEnabled: false, graphicsQuality: 'low' },
  ],
])('the defaults suit the device %o', (on, expected) => {
  Object.assign(device, on)
  expect(loadGraphicsSettings()).toEqual(defaultGraphicsSettings())
  expect(defaultGraphicsSettings()).toMatchObject({ ...expected, mobilePerformanceTier: on.tier, clueDropPercent: 2 })
  expect(text).toBeNull()
})

test('stored settings replace defaults, and reading writes nothing', () => {
  const stored = { graphicsQuality: 'low', orientationLock: 'portrait' }
  expect(open(desktop, stored)).toEqual({ ...defaultGraphicsSettings(), ...stored })
  expect(text).toBe(JSON.stringify(stored))
})

// The old flag stands for three steps, but a stored level takes precedence over it. Negative
// levels and text that isn't a number become 0, while fractions are kept.
test.each([
  [{ autoAdaptGraphicsApplied: true }, 3],
  [{ autoAdaptGraphicsApplied: true, autoAdaptGraphicsLevel: 1 }, 1],
  [{ autoAdaptGraphicsLevel: -2 }, 0],
  [{ autoAdaptGraphicsLevel: 2.5 }, 2.5],
  [{ autoAdaptGraphicsLevel: 'many' }, 0],
])('the adaptation level of %o is %d', (stored, level) =>
  expect(open(desktop, stored).autoAdaptGraphicsLevel).toBe(level),
)

/**
 * A record from a device of tier `high`. It lacks `steamDeck`, so a Steam Deck takes it for a
 * foreign one.
 */
const strong = { mobilePerformanceTier: 'high', graphicsQuality: 'high', aoQuality: 'high', autoAdaptGraphicsLevel: 2 }

// Adapting lowers `high` to the device's default quality but keeps a lower choice. A phone of tier
// `low` is the exception: it gets `low` even in place of `minimal`. A phone of tier `high` changes
// only its tier and level, so `aoQuality` stays `high` although its default is `medium`.
test.each([
  [phone, strong, { graphicsQuality: 'medium', aoQuality: 'low', nebulaEnabled: false, autoAdaptGraphicsLevel: 0 }],
  [phone, { ...strong, graphicsQuality: 'minimal' }, { graphicsQuality: 'minimal' }],
  [{ ...phone, tier: 'low' }, { ...strong, graphicsQuality: 'minimal' }, { graphicsQuality: 'low' }],
  [{ ...phone, tier: 'high' }, { graphicsQuality: 'high', aoQuality: 'high' }, { aoQuality: 'high' }],
  [deck, strong, { graphicsQuality: 'medium', aoQuality: 'medium', pedestriansEnabled: false, steamDeck: true }],
  [deck, { ...strong, graphicsQuality: 'low' }, { graphicsQuality: 'low' }],
])('a record from another device is adapted once: on %o, %o', (on, stored, expected) => {
  const fitted = open(on, { ...stored, orientationLock: 'portrait' })
  expect(fitted).toMatchObject({ ...expected, mobilePerformanceTier: on.tier, orientationLock: 'portrait' })
  expect(JSON.parse(text as string)).toEqual(fitted)
  // The saved record now bears the mark of this device, its tier or `steamDeck`, so a later choice
  // above the defaults survives the next load.
  const choice = { ...fitted, aoQuality: 'high' }
  expect(open(on, choice)).toEqual(choice)
})

test('the defaults apply if the record cannot be read', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  text = '{'
  expect(loadGraphicsSettings()).toEqual(defaultGraphicsSettings())
  // The unreadable text stays in storage, as loading returns before anything is saved.
  expect([warn.mock.calls.length, warn.mock.calls[0][0], text]).toEqual([1, 'Failed to load graphics settings:', '{'])
})

test('there are presets only for the three qualities', () => {
  expect(graphicsQualityPreset('minimal')).toBeUndefined()
  Object.assign(device, phone)
  expect(graphicsQualityPreset('high')).toMatchObject({ aoQuality: 'medium', pedestriansEnabled: false })
})

test('the player’s choice for a city counts more than the city’s default', () => {
  // An override of false must win over a default of true, so only a missing entry, as for Tokyo,
  // falls back to the default. On phones even an override of true has no effect.
  const settings = { windowBloomCityOverrides: { paris: false, nyc: true } }
  const bloom = () => [
    windowBloomEnabledForCity(settings, 'paris', true),
    windowBloomEnabledForCity(settings, 'tokyo', true),
    windowBloomEnabledForCity(settings, 'nyc'),
  ]
  expect(bloom()).toEqual([false, true, true])
  Object.assign(device, phone)
  expect(bloom()).toEqual([false, false, false])
})

test('the default probability of clues is the current one', () => {
  // The probability is read at each call, so the mocked value takes effect: 100 × 0.104 is rounded
  // to 10.
  vi.spyOn(GameConstants.PIGEON, 'CLUE_PROBABILITY', 'get').mockReturnValue(0.104)
  expect(defaultGraphicsSettings().clueDropPercent).toBe(10)
})
