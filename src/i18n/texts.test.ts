import { expect, test } from 'vitest'
import english from './locales/en.json'

const { clues, locations, rejections } = english

/** The longest that still fits over a pigeon. */
const lists: [longest: number, lists: Record<string, string[]>][] = [
  [40, { phrases: rejections.phrases }],
  [46, { community: rejections.community }],
  [35, { ...clues.landmark, ...clues.directional, close: clues.close, medium: clues.medium, far: clues.far }],
  [32, { ...locations.type, ...locations.category }],
]

test('pigeons speak softly, briefly, and never say the same thing twice', () => {
  for (const [longest, byName] of lists) {
    for (const [name, phrases] of Object.entries(byName)) {
      expect(new Set(phrases).size, name).toBe(phrases.length)
      expect(phrases.filter((phrase) => phrase.length > longest || phrase !== phrase.toLowerCase())).toEqual([])
    }
  }
  const rejecting = [...rejections.phrases, ...rejections.community]
  expect(new Set(rejecting).size).toBe(rejecting.length)
})

test('a clue names the direction it is given for, and no other', () => {
  for (const [direction, phrases] of Object.entries(clues.directional)) {
    for (const phrase of phrases) {
      expect(new Set(phrase.match(/\b(north|south|east|west)(east|west)?\b/g)), phrase).toEqual(new Set([direction]))
    }
  }
})

const sources = import.meta.glob<string>(['../**/*.{ts,vue}', '!../**/*.test.ts'], {
  eager: true,
  query: '?raw',
  import: 'default',
})

test('every text that the game asks for is there', () => {
  // In single quotes: what a template has in double ones are expressions, such as "game.pause.toggle".
  const keys = new RegExp(`'((?:${Object.keys(english).join('|')})(?:\\.[\\w-]+)+)'`, 'g')
  const at = (key: string) => key.split('.').reduce<unknown>((group, name) => Object(group)[name], english)
  const missing = Object.entries(sources).flatMap(([file, source]) =>
    [...source.matchAll(keys)].filter(([, key]) => at(key) === undefined).map(([, key]) => `${key} in ${file}`),
  )
  expect(missing).toEqual([])
})
