// Settings are kept in the browser's local storage. If that is full or blocked, they last until the page closes, and
// the console shows one warning.

/** Values that the local storage has refused, by key. Null stands for a value that was removed. */
const refused = new Map<string, string | null>()

export function readStored(key: string): string | null {
  const own = refused.get(key)
  if (own !== undefined) return own
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

/**
 * Reads a record that was stored as JSON. Null if there is none. If it can't be parsed, `complaint` is logged as well.
 */
export function readStoredRecord<T extends object>(key: string, complaint?: string): Partial<T> | null {
  const text = readStored(key)
  try {
    const record = text && JSON.parse(text)
    return record instanceof Object ? record : null
  } catch (error) {
    if (complaint) console.warn(complaint, error)
    return null
  }
}

/** Warnings that have been logged already. */
const complaints = new Set<string>()

/** Stores a text, or removes the stored one if `text` is null. `complaint` is logged if the storage refuses. */
export function storeValue(key: string, text: string | null, complaint = 'Settings cannot be kept:'): void {
  try {
    if (text === null) localStorage.removeItem(key)
    else localStorage.setItem(key, text)
    refused.delete(key)
  } catch (error) {
    refused.set(key, text)
    if (!complaints.has(complaint)) console.warn(complaint, error)
    complaints.add(complaint)
  }
}
