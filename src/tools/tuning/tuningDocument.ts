import { Color, LinearSRGBColorSpace } from 'three'
import { isColorText } from '../panel'
import preset from './defaultTuningPreset.json'
import { copyOf, findFault, writeInto } from './records'
import type { Settings } from './settings'

/**
 * The built-in document. Its colours were recorded after a conversion to sRGB, which is undone here: they would be much
 * too bright on the city's materials.
 */
export const defaultTuningPreset: typeof preset = JSON.parse(JSON.stringify(preset), (_, value) =>
  isColorText(value) ? `#${new Color(value).getHexString(LinearSRGBColorSpace)}` : value,
)

/** Tuned settings, as they are saved in a file. */
export interface TuningDocument {
  version: string
  timestamp: string
  settings: object
  performanceToggles: object
}

/**
 * Groups that are restored from a document; the others are only for reading. `pigeon` comes after `ground`, so that its
 * height wins.
 */
const LOADED = [
  ...(['ground', 'pigeon', 'camera', 'trail', 'visual', 'renderer', 'postProcessing'] as const),
  ...(['clouds', 'wing', 'shaders', 'cooRings'] as const),
]

export const createDocument = (settings: Settings, performanceToggles: object): TuningDocument =>
  copyOf({ version: '1.0', timestamp: new Date().toISOString(), settings, performanceToggles })

/**
 * Applies a document. Throws at the first value of a wrong type, before anything has changed. Unknown names are
 * ignored.
 */
export function loadDocument(document: unknown, settings: Settings, performanceToggles: object): void {
  const { settings: values = {}, performanceToggles: switches = {} } = document as Partial<TuningDocument>
  const groups = Object.fromEntries(LOADED.map((group) => [group, settings[group]]))
  const fault = findFault(groups, values, 'settings') ?? findFault(performanceToggles, switches, 'performanceToggles')
  if (fault) throw new TypeError(`A value of another kind is needed: ${fault}`)
  writeInto(groups, values)
  writeInto(performanceToggles, switches)
}
