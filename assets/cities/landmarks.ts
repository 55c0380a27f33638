import type { Landmarks } from '@/core/cities/types'

export const mapCityIds = ['london-abridged', 'london', 'nyc', 'paris', 'tokyo', 'amsterdam'] as const
export type MapCityId = (typeof mapCityIds)[number]

/** Both maps of London are drawn from one sketch. */
export const sketchOf = (city: MapCityId) => (city === 'london-abridged' ? 'london' : city)

/** One row of a city's table of landmarks. `sketches/README.md` explains the columns. */
export interface SketchLandmark {
  key: string
  lat: number
  lon: number
  category: string
  type: string
  form: string
  height: number
  width: number
  depth: number
  heading: number
  local: string
  /** Names by language. Where French, German, Spanish or Portuguese is empty, the game shows the English name. */
  names: Record<string, string>
}

/** The landmarks of a city. All tables of the game list them in this order. */
export function sketchLandmarks(city: MapCityId): SketchLandmark[] {
  if (city !== 'london-abridged') return readTable(`${city}/landmarks.tsv`)
  const london = new Map(readTable('london/landmarks.tsv').map((landmark) => [landmark.key, landmark]))
  const shared = read('london/abridged.txt').map((key) => {
    const landmark = london.get(key)
    if (!landmark) throw new Error(`abridged.txt names ${key}, which London lacks`)
    return landmark
  })
  return [...shared, ...readTable('london/abridged-only.tsv')]
}

/** Landmark names by key, as the game's city record holds them. */
export function landmarkNames(city: MapCityId): Landmarks {
  return Object.fromEntries(sketchLandmarks(city).map(({ key, local }) => [key, local]))
}

/** A district or a park whose name is shown on the ground. */
export interface SketchArea {
  key: string
  lat: number
  lon: number
  kind: string
  /** Radius in metres. */
  radius: number
  local: string
  names: Record<string, string>
}

export function sketchAreas(city: MapCityId): SketchArea[] {
  return readRows(`${sketchOf(city)}/areas.tsv`).map(({ key, lat, lon, kind, radius, local, ...names }) => ({
    ...{ key, kind, local, names, lat: +lat, lon: +lon, radius: +radius },
  }))
}

function readRows(file: string): Record<string, string>[] {
  const [header, ...lines] = read(file).map((line) => line.split('\t'))
  return lines.map((cells) => Object.fromEntries(header.map((column, i) => [column, cells[i]])))
}

function readTable(file: string): SketchLandmark[] {
  return readRows(file).map((row) => {
    const { key, lat, lon, category, type, form, height, width, depth, heading, local, ...names } = row
    return {
      ...{ key, category, type, form, local, names },
      ...{ lat: +lat, lon: +lon, height: +height, width: +width, depth: +depth, heading: +heading },
    }
  })
}

const tables = import.meta.glob<string>('./sketches/*/*.{tsv,txt}', { query: '?raw', import: 'default', eager: true })

const read = (file: string): string[] => tables[`./sketches/${file}`].trimEnd().split('\n')
