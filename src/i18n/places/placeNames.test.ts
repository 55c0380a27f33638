import { afterEach, expect, test, vi } from 'vitest'
import { i18n } from '../i18n'
import { cleanPlaceName } from './cleanPlaceName'
import { areaNames, landmarkNames, NameTables } from './nameTables'
import { getAreaName, getLandmarkName } from './placeNames'

afterEach(() => {
  vi.restoreAllMocks()
  i18n.global.locale.value = 'en'
})

test('a place is named in the current language, else in English, else as on the map', () => {
  const tables: Record<string, Record<string, string>> = {
    en: { 'way/1': 'Tower', 'way/2': 'Bridge' },
    de: { 'way/1': 'Turm' },
    ko: { 'way/1': '타워' },
  }
  const name = (locale: string, reference: string) => tables[locale]?.[reference]
  vi.spyOn(landmarkNames, 'name').mockImplementation(name)
  vi.spyOn(areaNames, 'name').mockImplementation(name)
  const cases = [
    ['en', 'Tower', 'Tower', 'Bridge', 'Bridge'],
    ['de', 'Turm', 'Turm', 'Bridge', 'Bridge'],
    ['ko', '타워', '타워', 'Bridge', 'map'],
    ['it', 'Tower', 'map', 'Bridge', 'map'],
  ]
  for (const [locale, ...names] of cases) {
    i18n.global.locale.value = locale
    const found = ['way/1', 'way/2'].flatMap((way) => [getLandmarkName(way, 'map'), getAreaName(way, 'map')])
    expect(found, locale).toEqual(names)
    expect([getLandmarkName('way/3', 'map'), getLandmarkName('way/3'), getAreaName('way/3')]).toEqual([
      'map',
      'way/3',
      'way/3',
    ])
  }
})

test('a table of names is loaded once, and a broken one has no names', async () => {
  const read = vi.fn(async () => ({ 'way/1': 'Tower' }))
  const tables = new NameTables('x', { './x/en.json': read, './x/fr.json': () => Promise.reject(new Error('gone')) })
  expect(tables.name('en', 'way/1')).toBeUndefined()
  await Promise.all(['en', 'en', 'fr', 'it'].map((locale) => tables.load(locale)))
  await tables.load('en')
  expect(read).toHaveBeenCalledOnce()
  expect(['way/1', 'constructor'].map((reference) => tables.name('en', reference))).toEqual(['Tower', undefined])
  expect(tables.name('fr', 'way/1')).toBeUndefined()
})

test('the blocks of a district share its name', () => {
  const cases: [name: string, mapName: string | undefined, clean: string][] = [
    ['Ginza 4-chome', undefined, 'Ginza'],
    ['Ginza ４-CHOME', undefined, 'Ginza'],
    ['銀座四丁目', undefined, '銀座'],
    ['긴자욘초메', undefined, '긴자'],
    ['긴자산사초메', undefined, '긴자산'],
    ['銀座4', undefined, '銀座'],
    ['銀座 4', undefined, '銀座 4'],
    ['日比谷公園4', undefined, '日比谷公園4'],
    ['Ginza 4', '銀座四丁目', 'Ginza'],
    ['Parking lot 4', '銀座四丁目', 'Parking lot 4'],
    ['Pilot 4', '銀座四丁目', 'Pilot'],
    ['4-chome', undefined, '4-chome'],
    ['4-chome', '銀座四丁目', '銀座'],
    ['Pier 4', undefined, 'Pier 4'],
    [' Soho ', undefined, 'Soho'],
    ['  ', undefined, '  '],
    ['', undefined, ''],
  ]
  for (const [name, mapName, clean] of cases) expect(cleanPlaceName(name, mapName), name).toBe(clean)
})
