import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import type { CompletedCities } from '@/core/cityCatalogue'
import { mergeCompletions } from './mergeCompletions'
import type { AutosaveEntry, SaveEntry } from './record'

interface Schema extends DBSchema {
  saves: { key: string; value: SaveEntry }
  /** One autosave for each city, under the id of the city. */
  autosave: { key: string; value: AutosaveEntry }
  /** Completions of all cities under "data", and the id of the last played city under "last_played_city". */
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
    // Another tab wants to delete or upgrade the database, and waits until this connection is closed.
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
 * Runs an operation on the database. A write of idb resolves when its transaction is complete, and so reports a full
 * disk. Browsers sometimes close a database without an event: it is then opened again, once.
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

/** Runs an operation whose failure must not stop the game: it is logged, and `fallback` is returned. */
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

/** Manual saves of all cities, the newest first. */
export const readAllSaves = (): Promise<SaveEntry[]> =>
  attempt('Failed to read saved games:', [], async (db) =>
    (await db.getAll('saves')).sort((a, b) => b.timestamp - a.timestamp),
  )

export const readSave = (id: string): Promise<SaveEntry | null> =>
  attempt('Failed to read saved games:', null, async (db) => (await db.get('saves', id)) ?? null)

/** Stores a manual save. Unlike the other writes it rejects on failure, since the player has asked for it. */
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

/** Stores an autosave. False if that has failed: the last one is then still there. */
export const writeAutosave = (entry: AutosaveEntry, city: string): Promise<boolean> =>
  attempt('Failed to write autosave:', false, async (db) => {
    const tx = db.transaction('autosave', 'readwrite')
    const put = tx.store.put(entry, city)
    tx.commit() // otherwise nothing would be stored if the page closes now
    await Promise.all([put, tx.done])
    return true
  })

/** Key of the one autosave that older versions kept for all cities. */
const SHARED_AUTOSAVE = 'current'

export const readAutosaveCities = (): Promise<string[]> =>
  attempt('Failed to read autosave keys:', [], async (db) =>
    (await db.getAllKeys('autosave')).filter((city) => city !== SHARED_AUTOSAVE),
  )

/** Moves the shared autosave of older versions to its city, in one transaction, so that it can't get lost. */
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

// Last played city and completions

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
 * Merges completions into the stored ones and returns the result. It never replaces them: this page may have failed to
 * read them, and another tab may have added its own.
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
