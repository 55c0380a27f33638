/** Version and files of a city's pack. */
export interface PackManifest {
  /** Changes whenever a file changes. */
  version: string
  files: PackFile[]
}

export interface PackFile {
  /** Path in the city's folder, such as "streets/14_8186_5447.json". */
  path: string
  /** Size in bytes. */
  size: number
}

/** One or more folders and a file, without leading dots: so no path leaves the city's folder or names its marker. */
const SAFE_PATH = /^([\w-][\w.-]*\/)+[\w-][\w.-]*$/

/** Checks a manifest, which comes from a server or from a file that may be damaged. Throws if it is invalid. */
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

/** Formats a size: "37 MB", "1.5 GB". */
export const formatSize = (bytes: number): string =>
  bytes >= GIB ? `${(bytes / GIB).toFixed(1)} GB` : `${Math.round(bytes / MIB)} MB`
