/*
 * Checks that the built-in tuning document is complete, that changed settings pass through
 * `createDocument` and `loadDocument`, and that a faulty document is refused as a whole. Loading
 * writes into the objects it is given, so `start` makes new ones on each call.
 */
import { expect, test } from 'vitest'
import { copyOf } from './records'
import type { Settings } from './settings'
import { createDocument, defaultTuningPreset, loadDocument } from './tuningDocument'

/**
 * Counts leaves: `{ a: 1, b: [2, 3] }` gives 3. Null counts as one, an empty object as none.
 */
const countValues = (value: unknown): number =>
  typeof value === 'object' && value ? Object.values(value).reduce((sum, part) => sum + countValues(part), 0) : 1

/** Settings and toggles with the values of the built-in document, without a game. */
const start = () => ({
  settings: { ...copyOf(defaultTuningPreset.settings), cooRings: { ringCount: 5 } } as unknown as Settings,
  toggles: { enableFog: true, enableRain: true },
})

test('the built-in document has all its values', () => {
  expect(countValues(defaultTuningPreset.settings)).toBe(308)
  expect(countValues(defaultTuningPreset.performanceToggles)).toBe(16)
  expect(defaultTuningPreset.settings.shaders.building.roofColors.metal).toBe('#8d98ad')
})

test('a written document can be loaded, except for groups that are only for reading', () => {
  const { settings, toggles } = start()
  const changed = start()
  Object.assign(changed.settings.camera, { fov: 50 })
  Object.assign(changed.settings.cooRings, { ringCount: 8 })
  // `windsock` isn't among the groups that are loaded, so the target keeps its 0.2.
  Object.assign(changed.settings.windsock, { scale: 3 })
  changed.toggles.enableRain = false
  loadDocument(createDocument(changed.settings, changed.toggles), settings, toggles)
  expect(settings).toMatchObject({ camera: { fov: 50 }, cooRings: { ringCount: 8 }, windsock: { scale: 0.2 } })
  expect(toggles).toEqual({ enableFog: true, enableRain: false })
})

test('a document with one bad value changes nothing', () => {
  const { settings, toggles } = start()
  // `fov` is valid and checked first, yet must not be applied: both parts are checked before
  // either is written.
  const document = { settings: { camera: { fov: 50 } }, performanceToggles: { enableRain: 0 } }
  expect(() => loadDocument(document, settings, toggles)).toThrow('performanceToggles.enableRain is 0')
  expect({ settings, toggles }).toEqual(start())
})
