import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { CITY_CATALOGUE } from '@/core/cityCatalogue'
import { useGameStore } from '@/state/store'
import { cityStats } from './cityStats'
import { clueMode, toggleClues } from './clueMode'

beforeEach(() => setActivePinia(createPinia()))

const stats = (key: string) => {
  const city = CITY_CATALOGUE.find((entry) => entry.key === key)
  return city && cityStats(city, null).map(({ value }) => value)
}

it('tells what is known about a city', () => {
  expect(stats('london')).toEqual(['334.0 km²', `~${(670_000).toLocaleString()}`, '269', '144'])
  expect(stats('amsterdam')?.[1]).toBe(`~${(162_000).toLocaleString()}`)
  expect(stats('procedural')).toEqual(['? km²', '?', '?', '?'])
})

it('offers all clues, half of them, and none', () => {
  const store = useGameStore()
  const modes = Array.from({ length: 4 }, () => {
    toggleClues(store)
    return clueMode(store)
  })
  expect(modes).toEqual(['half', 'off', 'full', 'half'])
})
