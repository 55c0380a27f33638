/*
 * Checks which cities the menus offer and which of them are open, depending on the page's address,
 * the player's records, the build type and the cities that came with the game. The address is read
 * on each call, so stubbing it is enough. The build type and the carried cities are fixed when the
 * module loads, so those tests clear the module registry and import the catalogue again.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import {
  CITY_CATALOGUE,
  defaultCityForLanguage,
  getSelectableCities,
  isCityRecordCompleted,
  isProceduralCityUnlocked,
  MAIN_CITIES,
} from './cityCatalogue'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})

/**
 * A `URL` has the `hostname` and `search` that the unlock check reads from `location`.
 */
const openPage = (url: string) => vi.stubGlobal('location', new URL(url))
const allCompleted = Object.fromEntries(MAIN_CITIES.map((city) => [city, { noCluesPlayTime: 900 }]))

it('lists the cities with their size', () => {
  const sizes = CITY_CATALOGUE.map(({ key, tilesX, tilesY }) => `${key} ${tilesX}x${tilesY}`)
  expect(sizes).toEqual(expect.arrayContaining(['london 12x12', 'paris 12x7', 'procedural 6x6']))
})

describe('generated cities', () => {
  // One missing ending keeps the generated city locked, and a play time of 0 counts as none. On a
  // local address it is open without any record, unless `lockProc` is present, even with no value.
  it.each([
    ['https://example.org/', allCompleted, true],
    ['https://example.org/', { ...allCompleted, paris: { playTime: 0 } }, false],
    ['https://example.org/', undefined, false],
    ['http://localhost:5173/', undefined, true],
    ['http://[::1]:5173/?seed=7', undefined, true],
    ['http://127.0.0.1/?lockProc', undefined, false],
  ])('on %s with %o: open %s', (url, completed, open) => {
    openPage(url)
    expect(isProceduralCityUnlocked(completed)).toBe(open)
    expect(getSelectableCities(completed).at(-1)).toMatchObject({ key: 'procedural', unlocked: open })
  })

  it('are not offered on phones', async () => {
    vi.stubEnv('VITE_BUILD_TYPE', 'mobile')
    vi.resetModules()
    const phone = await import('./cityCatalogue')
    expect(phone.getSelectableCities(allCompleted).map(({ key }) => key)).toEqual([...MAIN_CITIES])
  })
})

it('counts an ending in any clue mode', () => {
  expect(isCityRecordCompleted({ playTime: 0, datesPlayTime: 50 })).toBe(false)
  expect(isCityRecordCompleted({ noCluesPlayTime: 1 })).toBe(true)
})

it('starts in a city where the language is spoken', () => {
  const codes = ['fr-CA', 'ja_JP', 'FR', 'de', undefined]
  expect(codes.map(defaultCityForLanguage)).toEqual(['paris', 'tokyo', 'paris', 'london', 'london'])
})

it('unlocks the cities in the build, all without a list, and the generated one if the build has none', async () => {
  // A local address would open the generated city in every case below.
  openPage('https://example.org/')
  const openOf = async (carriedCities: string[] | null) => {
    vi.resetModules()
    // Unlike `vi.mock`, `doMock` isn't hoisted, so it can use the argument, but it affects only
    // imports that come after it.
    vi.doMock('./carried', () => ({ carriedCities }))
    const catalogue = await import('./cityCatalogue')
    vi.doUnmock('./carried')
    const cities = catalogue.getSelectableCities()
    expect(cities).toHaveLength(MAIN_CITIES.length + 1)
    return cities.flatMap(({ key, unlocked }) => (unlocked ? key : []))
  }
  expect(await openOf(['paris'])).toEqual(['paris'])
  // With no main city available, the generated one opens without any completed city.
  expect(await openOf([])).toEqual(['procedural'])
  expect(await openOf(null)).toEqual([...MAIN_CITIES])
})
