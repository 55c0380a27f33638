import { describe, expect, test } from 'vitest'
import { LANGUAGE_OPTIONS } from './i18n'
import english from './locales/en.json'

const { clues, locations, rejections } = english

/** Lists of phrases, with the greatest length that fits over a pigeon. */
const lists: [longest: number, lists: Record<string, string[]>][] = [
  [40, { phrases: rejections.phrases }],
  [46, { community: rejections.community }],
  [35, { ...clues.landmark, ...clues.directional, close: clues.close, medium: clues.medium, far: clues.far }],
  [32, { ...locations.type, ...locations.category }],
]

test('phrases of pigeons are short, in lower case and never repeated', () => {
  for (const [longest, byName] of lists) {
    for (const [name, phrases] of Object.entries(byName)) {
      expect(new Set(phrases).size, name).toBe(phrases.length)
      expect(phrases.filter((phrase) => phrase.length > longest || phrase !== phrase.toLowerCase())).toEqual([])
    }
  }
  const rejecting = [...rejections.phrases, ...rejections.community]
  expect(new Set(rejecting).size).toBe(rejecting.length)
})

test('a clue names its own direction and no other', () => {
  for (const [direction, phrases] of Object.entries(clues.directional)) {
    for (const phrase of phrases) {
      expect(new Set(phrase.match(/\b(north|south|east|west)(east|west)?\b/g)), phrase).toEqual(new Set([direction]))
    }
  }
})

type Table = { [key: string]: Table | string | string[] }

const tables = import.meta.glob<Table>(['./locales/*.json', '!./locales/en.json'], { eager: true, import: 'default' })

/** Texts and lists of a table by their dotted keys. */
const flat = (table: Table, path = ''): [key: string, value: string | string[]][] =>
  Object.entries(table).flatMap(([key, value]) =>
    typeof value === 'string' || Array.isArray(value) ? [[path + key, value]] : flat(value, `${path}${key}.`),
  )

const translations = LANGUAGE_OPTIONS.map(({ value }) => value).filter((language) => language !== 'en')

test('players can choose every language that has texts, and no other', () => {
  expect(translations.map((language) => `./locales/${language}.json`).sort()).toEqual(Object.keys(tables).sort())
})

// Texts that languages may take from English
const BUTTONS = ['forward', 'backward', 'turnLeft', 'turnRight', 'climb', 'descend', 'land', 'toggleUI']
const SIZES = ['Small', 'Medium', 'Large']
const GAPS_OF_ALL = ['multiplayer.hostDisconnected', 'postcard.greetings']
const GAPS_OF_LATIN = [
  ...BUTTONS.map((name) => `keyBinds.${name}`),
  ...SIZES.map((size) => `mainMenuSettings.textSize${size}`),
]
/** Number of phrases of the community, for languages where it differs from English. */
const COMMUNITY: Record<string, number> = {
  fr: 0,
  de: 21,
  es: 4,
  ja: 20,
  ko: 8,
  'pt-BR': 4,
  'zh-CN': 13,
  'zh-TW': 20,
  ru: 3,
}

describe.each(translations)('%s', (language) => {
  const table = new Map(flat(tables[`./locales/${language}.json`]))
  const inEnglish = flat(english)
  const isAsian = /^(ja|ko|zh)/.test(language)

  test('all texts except for known gaps are translated, with the same placeholders', () => {
    const gaps = [...GAPS_OF_ALL, ...(isAsian || language === 'ru' ? [] : GAPS_OF_LATIN)]
    expect(inEnglish.map(([key]) => key).filter((key) => !table.has(key) && !gaps.includes(key))).toEqual([])
    const placeholders = (text: unknown) => String(text).match(/\{\w+\}/g)
    for (const [key, text] of inEnglish) {
      const own = table.get(key)
      if (typeof own !== 'string') continue
      expect(placeholders(own), key).toEqual(placeholders(text))
      expect(own.replace(/\{\w+\}/g, ''), key).not.toMatch(key.startsWith('units.') ? /[{}@<>]/ : /[{}@|<>]/)
    }
  })

  test('all lists are translated, with phrases short enough for a pigeon', () => {
    const points = { north: 5, south: 5, east: 5, west: 6, northeast: 4, northwest: 4, southeast: 4, southwest: 4 }
    const lengths: Record<string, number> = { 'rejections.community': COMMUNITY[language] }
    for (const [point, length] of Object.entries(points)) lengths[`clues.directional.${point}`] = length
    for (const [key, phrases] of inEnglish) {
      if (!Array.isArray(phrases)) continue
      const own = table.get(key) as string[]
      expect(own, key).toHaveLength(lengths[key] ?? phrases.length)
      expect(new Set(own).size, key).toBe(own.length)
      expect(
        own.filter((phrase) => phrase.length > (isAsian ? 29 : 52)),
        key,
      ).toEqual([])
    }
  })
})

const sources = import.meta.glob<string>(['../**/*.{ts,vue}', '!../**/*.test.ts', '!../tools/**'], {
  eager: true,
  query: '?raw',
  import: 'default',
})

test('every text key in the code exists', () => {
  // Only keys in single quotes: in templates double quotes contain expressions, such as "game.pause.toggle".
  const keys = new RegExp(`'((?:${Object.keys(english).join('|')})(?:\\.[\\w-]+)+)'`, 'g')
  const at = (key: string) => key.split('.').reduce<unknown>((group, name) => Object(group)[name], english)
  const missing = Object.entries(sources).flatMap(([file, source]) =>
    [...source.matchAll(keys)].filter(([, key]) => at(key) === undefined).map(([, key]) => `${key} in ${file}`),
  )
  expect(missing).toEqual([])
})
