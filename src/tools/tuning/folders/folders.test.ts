import { expect, test } from 'vitest'
import { type Folder, isRow, join } from '../../panel'
import { defaultTuningPreset } from '../tuningDocument'
import { consoleFolders } from '.'

/** Values of the built-in settings that need no control. */
const UNCONTROLLED = [
  'camera.turnResponse.angularThreshold',
  'performanceToggles.enableAutoplay',
  'shaders.displacement.enabled', // follows from the intensity
  'shaders.windows.tint', // the colour of `tintHdr` as text
]

/** Paths of the values that the controls of a folder change. */
const controlledBy = ({ at, rows }: Folder, around = ''): string[] => {
  const base = at ? join(around, at) : around
  return rows.flatMap((item) => (isRow(item) ? join(base, item[1]) : controlledBy(item, base)))
}

const pathsIn = (value: unknown, path: string): string[] =>
  typeof value === 'object' && value
    ? Object.entries(value).flatMap(([name, part]) => pathsIn(part, join(path, name)))
    : [path]

test('the console has a control for every value that its built-in settings change', () => {
  const { settings, performanceToggles } = defaultTuningPreset
  const controlled = [...controlledBy({ rows: consoleFolders }), ...UNCONTROLLED]
  const changed = pathsIn({ ...settings, performanceToggles }, '')
  expect(changed.filter((path) => !controlled.includes(path))).toEqual([])
})
