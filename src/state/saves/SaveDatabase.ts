import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import type { CompletedCities } from '@/core/cityCatalogue'
import { mergeCompletions } from './mergeCompletions'
import type { AutosaveEntry, SaveEntry } from './record'

interface Schema extends DBSchema {
  saves: { key: string; value: SaveEntry }
  /** One for each city, under its id. */
  autosave: { key: string; value: AutosaveEntry }
  /** The completions of all cities under "data", the id of a city under "last_played_city". */
  completed_cities: { key: string; value: CompletedCities | string }
}

type Database = IDBPDatabase<Schema>

let database: Promise<Database> | undefined

const forget = () => {
  database = undefined
}

async function connect(): Promise<Database> {
  if (typeof indexedDB === 'undefined') throw new Error('IndexedDB not available')
  return openDB<Schema>('dunmerrow_game_db', 1, {
    upgrade(db) {
      db.createObjectStore('saves', { keyPath: 'id' })
      db.createObjectStore('autosave')
      db.createObjectStore('completed_cities')
    },
    // Another tab wants to replace the database: do not stand in its way.
    blocking(_current, _next, event) {
      forget()
      ;(event.target as IDBDatabase).close()
    },
    terminated: forget,
  })
}

function open(): Promise<Database> {
  database ??= connect().catch((error) => {
    forget()
    throw error
  })
  return database
}

/**
 * Runs one operation. idb ends a write when its transaction is complete, which is where a full disk shows. Engines also
 * close a database without a word; it is opened once more then.
 */
async function use<Result>(operation: (db: Database) => Promise<Result>): Promise<Result> {
  try {
    return await operation(await open())
  } catch (error) {
    if (!(error instanceof DOMException && error.name === 'InvalidStateError')) throw error
    forget()
    return operation(await open())
  }
}

/** The game goes on without its database: a failure is reported, and `fallback` is the answer. */
async function attempt<Result>(
  failure: string,
  fallback: Result,
  operation: (db: Database) => Promise<Result>,
): Promise<Result> {
  try {
    return await use(operation)
  } catch (error) {
    console.warn(failure, error)
    return fallback
  }
}

// Manual saves

/** Of all cities, newest first. */
export const readAllSaves = (): Promise<SaveEntry[]> =>
  attempt('Failed to read saved games:', [], async (db) =>
    (await db.getAll('saves')).sort((a, b) => b.timestamp - a.timestamp),
  )

export const readSave = (id: string): Promise<SaveEntry | null> =>
  attempt('Failed to read saved games:', null, async (db) => (await db.get('saves', id)) ?? null)

/** The only write that passes its failure on: the player has asked for it. */
export async function writeSave(entry: SaveEntry): Promise<void> {
  try {
    await use((db) => db.put('saves', entry))
  } catch (error) {
    console.warn('Failed to write save:', error)
    throw error
  }
}

export const deleteSaveRecord = (id: string): Promise<boolean> =>
  attempt('Failed to delete save:', false, async (db) => {
    await db.delete('saves', id)
    return true
  })

// Autosaves

export const readAutosave = (city: string): Promise<AutosaveEntry | null> =>
  attempt('Failed to read autosave:', null, async (db) => (await db.get('autosave', city)) ?? null)

/** Answers whether the autosave is in. When it is not, the one before it still is. */
export const writeAutosave = (entry: AutosaveEntry, city: string): Promise<boolean> =>
  attempt('Failed to write autosave:', false, async (db) => {
    await db.put('autosave', entry, city)
    return true
  })

/** Older versions kept one autosave for all cities. */
const SHARED_AUTOSAVE = 'current'

export const readAutosaveCities = (): Promise<string[]> =>
  attempt('Failed to read autosave keys:', [], async (db) =>
    (await db.getAllKeys('autosave')).filter((city) => city !== SHARED_AUTOSAVE),
  )

/** Gives the shared autosave to its city, in one transaction: it moves, or it stays where it is. */
export const moveSharedAutosave = (): Promise<void> =>
  attempt('Failed to write autosave:', undefined, async (db) => {
    const shared = await db.get('autosave', SHARED_AUTOSAVE)
    if (!shared) return
    const tx = db.transaction('autosave', 'readwrite')
    const put = shared.cityKey && tx.store.put(shared, shared.cityKey)
    await Promise.all([put, tx.store.delete(SHARED_AUTOSAVE), tx.done])
  })

export const findNewestAutosaveCity = (): Promise<string | null> =>
  attempt('Failed to read last played city:', null, async (db) => {
    const { store } = db.transaction('autosave')
    const [cities, entries] = await Promise.all([store.getAllKeys(), store.getAll()])
    let newest = -1
    entries.forEach(({ timestamp }, i) => {
      if (timestamp && timestamp > (entries[newest]?.timestamp ?? 0)) newest = i
    })
    return cities[newest] ?? null
  })

// What is known of the cities

export const readLastPlayedMarker = (): Promise<string | null> =>
  attempt(
    'Failed to read last played city marker:',
    null,
    async (db) => ((await db.get('completed_cities', 'last_played_city')) as string | undefined) ?? null,
  )

export const writeLastPlayedMarker = (city: string): Promise<void> =>
  attempt('Failed to write last played city marker:', undefined, async (db) => {
    await db.put('completed_cities', city, 'last_played_city')
  })

export const readCompletedCities = (): Promise<CompletedCities> =>
  attempt(
    'Failed to read completed cities:',
    {},
    async (db) => ((await db.get('completed_cities', 'data')) as CompletedCities | undefined) ?? {},
  )

/**
 * Adds to the stored records and answers with the outcome. Never replaces them: the game may have started without
 * being able to read them, and another tab may have written its own.
 */
export const writeCompletedCities = (cities: CompletedCities): Promise<CompletedCities> =>
  attempt('Failed to write completed cities:', cities, async (db) => {
    const { store, done } = db.transaction('completed_cities', 'readwrite')
    const merge = async () => {
      const stored = (await store.get('data')) as CompletedCities | undefined
      const merged = mergeCompletions(stored ?? {}, cities)
      await store.put(merged, 'data')
      return merged
    }
    const [merged] = await Promise.all([merge(), done])
    return merged
  })
