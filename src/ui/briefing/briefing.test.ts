/*
 * Checks the figures shown for a city and the cycle of clue modes, with a new store for each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { CITY_CATALOGUE } from '@/core/cityCatalogue'
import { useGameStore } from '@/state/store'
import { cityStats } from './cityStats'
import { clueMode, toggleClues } from './clueMode'

beforeEach(() => setActivePinia(createPinia()))

/**
 * Without a street count `cityStats` leaves that row out, so four values remain: size, pigeons,
 * landmarks and tiles.
 */
const stats = (key: string) => {
  const city = CITY_CATALOGUE.find((entry) => entry.key === key)
  return city && cityStats(city, null).map(({ value }) => value)
}

it('shows the figures of a city, and question marks for a generated one', () => {
  expect(stats('london')).toEqual(['334.0 km²', `~${(670_000).toLocaleString()}`, '269', '144'])
  expect(stats('amsterdam')?.[1]).toBe(`~${(162_000).toLocaleString()}`)
  expect(stats('procedural')).toEqual(['? km²', '?', '?', '?'])
})

it('switches from all clues to half of them, to none, and back to all', () => {
  const store = useGameStore()
  // Each mode is read after a toggle, so the leading 'half' shows that a new store starts at
  // 'full'.
  const modes = Array.from({ length: 4 }, () => {
    toggleClues(store)
    return clueMode(store)
  })
  expect(modes).toEqual(['half', 'off', 'full', 'half'])
})
