/*
 * Compares the paths in the panel with the names of the parameters in both directions, so neither
 * can change without the other.
 */
import { expect, test } from 'vitest'
import { type Folder, isRow, type Row } from '../../panel'
import { createParams } from '../params/applyLook'
import { studioRows } from './folders'

test('every parameter has a control, except those that only looks set', () => {
  // Flattens nested folders and slow groups to any depth.
  const list = (rows: Folder['rows']): Row[] => rows.flatMap((item) => (isRow(item) ? [item] : list(item.rows)))
  const params = Object.keys(createParams('Main', 'Noir'))
  // Fonts only fill the choices, so an empty list leaves the paths unchanged.
  const shown = list(studioRows({}))
    .map(([, path]) => path)
    .filter((path) => !path.startsWith('/'))
  expect(shown.filter((name) => !params.includes(name))).toEqual([])
  // A new parameter without a row fails here until it gets one or joins this list.
  expect(params.filter((name) => !shown.includes(name)).sort()).toEqual([
    'cityscapeCity',
    'pigeonSilhouetteModel',
    'sign1Text',
    'sign2Text',
    'signAdvancedMaterialEnabled',
    'streetlightCount',
    'streetlightY',
    'streetlightZ',
    'transparentExport',
  ])
})
