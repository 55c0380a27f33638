/*
 * Checks how defaults, looks and colour schemes combine into one record of parameters. Most tests
 * build a record with `pressed`, as if a format had been chosen, and compare two such records with
 * `differences`. The counts and lists of keys are exact, so a deliberate change to a look or a
 * default can require new numbers here.
 */
import { expect, test } from 'vitest'
import { applyPreset, applyScheme, createParams } from './applyLook'
import { aspectPresets } from './aspectPresets'
import { type CapsuleParams, defaultCapsuleParams } from './capsuleParams'
import { type ColorScheme, colorSchemes } from './colorSchemes'
import { presetLooks } from './looks'

type Key = keyof CapsuleParams
const SCHEMES = Object.keys(colorSchemes) as ColorScheme[]

/**
 * Starts from fresh defaults each time, so no test sees values that another one has set.
 */
function pressed(preset: string, scheme: ColorScheme = 'Rose Gold'): CapsuleParams {
  const params = defaultCapsuleParams()
  applyPreset(params, preset, scheme)
  return params
}
/**
 * Goes through the keys of `a` only and compares with `!==`. The result keeps the order of those
 * keys, which matters where a test expects a list without sorting it.
 */
const differences = (a: CapsuleParams, b: CapsuleParams) => (Object.keys(a) as Key[]).filter((key) => a[key] !== b[key])

test('every call creates a new record of parameters', () => {
  const params = defaultCapsuleParams()
  params.cameraX = 9
  expect(defaultCapsuleParams().cameraX).toBe(0.8)
})

test('every look belongs to a format, and sets only parameters that exist', () => {
  const known = defaultCapsuleParams()
  for (const [name, look] of Object.entries(presetLooks)) {
    expect(aspectPresets.map((preset) => preset.name)).toContain(name)
    expect(Object.keys(look ?? {}).filter((key) => !(key in known))).toEqual([])
  }
})

test.each([
  ['Main', 171],
  ['Small', 149],
  ['Vertical', 179],
  ['Library Capsule', 157],
  ['Library Hero', 96],
  ['Library Logo', 93],
  ['Shortcut Icon', 125],
])('the look of %s differs from the defaults in %i values', (name, count) => {
  // Spreads the look over the defaults directly, without `applyPreset`, so the chosen scheme and
  // the text style of single signs play no part. Values for one sign's text are filtered out and
  // counted as a flat 14 instead: 'Main' needs 157 others to reach 171.
  const look = { ...defaultCapsuleParams(), ...presetLooks[name] }
  const own = differences(look, defaultCapsuleParams()).filter((key) => !isOfOneSign(key))
  const hasSigns = name !== 'Library Hero' // the others also set 14 values for the text of single signs
  expect(own.length + (hasSigns ? 14 : 0)).toBe(count)
})

/**
 * Matches `sign1FontSize` or `sign2LetterSpacing`, but neither `sign1X` nor the shared
 * `signTextOffsetY`, which has no digit.
 */
const isOfOneSign = (key: Key) => /^sign[12](Text(Padding|OffsetY)|Font|Letter)/.test(key)

test('the studio opens with the main picture in the colours of its scheme', () => {
  const start = createParams('Main', 'Rose Gold')
  // In these seven values the look of 'Main' departs from its scheme. `createParams` lets the
  // scheme win, while `applyPreset` lets the look win.
  expect(differences(start, pressed('Main'))).toEqual([
    'skyMidColor',
    'fogColor',
    'cityscapeColor',
    'cityscapeTipColor',
    'cityscapeSaturation',
    'cityscapeContrast',
    'frameColor',
  ])
  expect(start.skyMidColor).toBe('#f0c8b8')
})

// 'Header 2' sets values that 'Header' may not mention, so `applyPreset` has to return those to
// their defaults instead of only adding the new look.
test('two headers differ in fifteen values, and switching between them leaves none behind', () => {
  const params = pressed('Header 2')
  expect(differences(params, pressed('Header'))).toHaveLength(15)
  applyPreset(params, 'Header', 'Rose Gold')
  expect(params).toEqual(pressed('Header'))
})

test.each([
  ['Header', []],
  ['Header Alt', []],
  ['Header Alt 4', []],
  ['Header Export', []],
  ['Library Capsule', []],
  ['App Icon', []],
  ['Main', ['rimLightColor', 'bokehColor2', 'bokehColor3']],
  ['Library Hero', ['rimLightColor', 'signGradientColor', 'bokehColor2', 'bokehColor3', 'frameColor']],
])('in the format %s, another colour scheme changes only what its look leaves open', (name, taken) => {
  // One scheme is enough as the reference: a value that varies between schemes differs from 'Noir'
  // in at least one of them. For 'Library Hero' exactly the five colours remain that `evening`
  // keeps out.
  const changing = new Set(SCHEMES.flatMap((scheme) => differences(pressed(name, scheme), pressed(name, 'Noir'))))
  expect([...changing].sort()).toEqual([...taken].sort())
})

// The font size stands for a value set by hand, which must survive a change of scheme.
test('a colour scheme changes nothing but its own values', () => {
  const params = pressed('Main')
  params.sign1FontSize = 77
  applyScheme(params, 'Sunset')
  expect(params).toEqual({ ...pressed('Main'), sign1FontSize: 77, ...colorSchemes.Sunset })
  expect(params.frameColor).toBe('#dfa095')
})

// For 'Main' the sizes 192 and 148 come from the boards' values for single signs and replace the
// shared `fontSize` of 252.
test('each sign has the text style of both, unless it has its own', () => {
  expect(pressed('Header Alt')).toMatchObject({ sign1FontSize: 386, sign2TextPadding: 164, sign2LetterSpacing: 0 })
  expect(pressed('Main')).toMatchObject({ sign1FontSize: 192, sign2FontSize: 148, sign2LetterSpacing: -7 })
})
