import { expect, test } from 'vitest'
import { type Folder, isRow, type Row } from '../../panel'
import { createParams } from '../params/applyLook'
import { studioRows } from './folders'

test('every parameter can be tuned, but for those that only looks choose', () => {
  const titles: string[] = []
  const list = (rows: Folder['rows']): Row[] =>
    rows.flatMap((item) => {
      if (isRow(item)) return [item]
      if (item.title) titles.push(item.title)
      return list(item.rows)
    })
  const rows = list(studioRows({}))
  expect(rows).toHaveLength(395)
  expect(titles).toHaveLength(44)

  const params = Object.keys(createParams('Main', 'Noir'))
  const shown = rows.map(([, path]) => path).filter((path) => !path.startsWith('/'))
  expect(shown.filter((name) => !params.includes(name))).toEqual([])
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
