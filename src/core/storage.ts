// What the player chooses is kept in the page's local storage. It can be full, or denied to the page: then a choice lasts
// as long as the page, and the console says so once.

/** What the storage has refused, by its key. Null: forgotten. */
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

/** What was stored as JSON. Null when there is nothing, or nothing that can be read: then `complaint` is logged, if given. */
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

const complaints = new Set<string>()

/** Null forgets it. */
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
