/** What a city's pack consists of. */
export interface PackManifest {
  /** Other files, another version. */
  version: string
  files: PackFile[]
}

export interface PackFile {
  /** In the city's folder: "streets/14_8186_5447.json". */
  path: string
  /** Bytes. */
  size: number
}

/** Folders and a file in plain letters: no path leads out of the city's folder, or to what the game keeps beside them. */
const SAFE_PATH = /^([\w-][\w.-]*\/)+[\w-][\w.-]*$/

/** Throws when the game cannot go by it: it comes from a server, or from a file that was half written. */
export function readManifest(record: unknown): PackManifest {
  const { version, files } = (record ?? {}) as Partial<PackManifest>
  if (typeof version !== 'string' || !version || !Array.isArray(files) || !files.length)
    throw new Error('No manifest of a city')
  return {
    version,
    files: files.map(({ path, size }) => {
      if (!SAFE_PATH.test(path)) throw new Error(`A city has no file "${path}"`)
      if (!Number.isSafeInteger(size) || size < 0) throw new Error(`${path} has no size`)
      return { path, size }
    }),
  }
}

export const getCitySize = (manifest?: { files: readonly PackFile[] } | null): number =>
  manifest?.files.reduce((sum, { size }) => sum + size, 0) ?? 0

const MIB = 2 ** 20
const GIB = 2 ** 30

/** "37 MB", "1.5 GB" */
export const formatSize = (bytes: number): string =>
  bytes >= GIB ? `${(bytes / GIB).toFixed(1)} GB` : `${Math.round(bytes / MIB)} MB`
