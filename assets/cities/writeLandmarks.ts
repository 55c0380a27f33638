import { mkdirSync, writeFileSync } from 'node:fs'
import { getCityConfig } from '@/core/cities'
import { tileAt } from '@/core/tileMaths'
import type { DateLandmarkPositions } from '@/i18n/dateLandmarks'
import { landmarkNames, type MapCityId, mapCityIds, sketchAreas, sketchLandmarks } from './landmarks'

/**
 * Writes the game's tables of places. To be run after a change to the tables of landmarks or areas: node
 * scripts/run.mjs assets/cities/writeLandmarks.ts
 */
export default function writeLandmarks(): void {
  for (const [path, table] of Object.entries(placeTables())) {
    const file = new URL(`../../src/${path}`, import.meta.url)
    mkdirSync(new URL('.', file), { recursive: true })
    writeFileSync(file, tableText(table))
  }
}

/** A table as JSON text, with one place a line. */
export const tableText = (table: Record<string, unknown>): string =>
  `{\n${Object.entries(table)
    .map(([key, value]) => `  ${JSON.stringify(key)}: ${JSON.stringify(value)}`)
    .join(',\n')}\n}\n`

const landmarkLanguages = ['en', 'ja', 'ko', 'ru', 'zh-CN', 'zh-TW', 'fr', 'de', 'es', 'pt-BR']
const areaLanguages = ['en', 'ja', 'ko', 'zh-CN', 'zh-TW']

/** Names of the great statue in generated cities, by language. */
const pigeonNames: Record<string, string> = {
  en: 'The Pigeon',
  ja: '大きなハト',
  ko: '거대한 비둘기',
  ru: 'Голубь',
  'zh-CN': '大鸽子',
  'zh-TW': '大鴿子',
  fr: 'Le Pigeon',
  de: 'Die Taube',
  es: 'La Paloma',
  'pt-BR': 'O Pombo',
}

/** Every table of places that the game brings along, by its path below `src/`. */
export function placeTables(): Record<string, Record<string, unknown>> {
  const tables: Record<string, Record<string, unknown>> = {}
  for (const city of mapCityIds) {
    tables[`core/cities/landmarks/${city}.json`] = landmarkNames(city)
    tables[`i18n/places/date-landmarks/${city}.json`] = positions(city)
  }
  const landmarks = mapCityIds.flatMap(sketchLandmarks)
  const areas = mapCityIds.flatMap(sketchAreas)
  for (const language of landmarkLanguages) {
    tables[`i18n/places/landmarks/${language}.json`] = {
      ...namesIn(language, landmarks),
      'custom/The Pigeon': pigeonNames[language],
    }
  }
  for (const language of areaLanguages) tables[`i18n/places/areas/${language}.json`] = namesIn(language, areas)
  return tables
}

/** Names of places in one language. Those without one are left out, since the game then shows the English name. */
const namesIn = (language: string, places: { key: string; names: Record<string, string> }[]) =>
  Object.fromEntries(places.flatMap(({ key, names }) => (names[language] ? [[key, names[language]]] : [])))

/** Latitude, longitude and tile of every landmark, by key. */
const positions = (city: MapCityId): DateLandmarkPositions =>
  Object.fromEntries(
    sketchLandmarks(city).map((place) => {
      const { x, y } = tileAt(getCityConfig(city).osm.zoomLevel, place)
      return [place.key, [place.lat, place.lon, x, y]]
    }),
  )
