/** Position of a landmark in degrees, and the tile from whose centre the game measures it. */
export type DateLandmark = readonly [lat: number, lon: number, tileX: number, tileY: number]

/** Positions by reference, such as "way/204068874" or "custom/The Pigeon". */
export type DateLandmarkPositions = Readonly<Record<string, DateLandmark>>

interface CityTable {
  city: string
  /** Null while the table is loading, and if that has failed. */
  positions: DateLandmarkPositions | null
  loading: Promise<void>
}

const files = import.meta.glob<DateLandmarkPositions>('./places/date-landmarks/*.json', { import: 'default' })

/** Table of the city that was requested last. */
let current: CityTable | null = null
/** Positions in a generated city, which has no file. */
let generated: { city: string; positions: DateLandmarkPositions } | null = null

export function setProceduralDateLandmarks(city: string | null, positions: DateLandmarkPositions | null): void {
  generated = city && positions ? { city, positions } : null
  if (generated && current?.city === city) current.positions = positions
}

/** Position of a landmark in the city that was loaded last, even far beyond the loaded tiles; null if unknown. */
export const getDateLandmarkPosition = (reference: string): DateLandmark | null =>
  current?.positions?.[reference] ?? null

/** Loads the positions of a city. Never rejects; a failed city is tried again only after another one. */
export function loadDateLandmarkPositions(city: string): Promise<void> {
  if (!city) return Promise.resolve()
  if (generated?.city === city) current = { ...generated, loading: Promise.resolve() }
  else if (current?.city !== city) {
    const table: CityTable = { city, positions: null, loading: Promise.resolve() }
    table.loading = load(table)
    current = table
  }
  return current.loading
}

async function load(table: CityTable): Promise<void> {
  try {
    const read = files[`./places/date-landmarks/${table.city}.json`]
    if (!read) throw new Error('There is no such file.')
    table.positions = await read()
  } catch (error) {
    console.warn(`Date landmark positions unavailable for ${table.city}:`, error)
  }
}
