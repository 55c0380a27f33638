import type { PhoneFiles } from '@/host/phoneBridge'
import { type PackFile, type PackManifest, readManifest } from './manifest'

/**
 * A folder on the phone with the files of one city. The manifest in it is written first and names their version. The
 * marker file is written last: only with it the city is complete and can be played.
 */
export class PackFolder {
  readonly #files: PhoneFiles
  readonly #manifest: string
  readonly #marker: string

  constructor(
    files: PhoneFiles,
    readonly path: string,
  ) {
    this.#files = files
    this.#manifest = this.pathOf('manifest.json')
    this.#marker = this.pathOf('.complete')
  }

  pathOf(file: string): string {
    return `${this.path}/${file}`
  }

  isWhole(): Promise<boolean> {
    return this.#has(this.#marker)
  }

  /** Version of a complete city; null if it isn't complete or the marker can't be read. */
  async getInstalledVersion(): Promise<string | null> {
    try {
      return JSON.parse(await this.#files.readText(this.#marker)).version ?? null
    } catch {
      return null
    }
  }

  async getManifest(): Promise<PackManifest | null> {
    try {
      return readManifest(JSON.parse(await this.#files.readText(this.#manifest)))
    } catch {
      return null
    }
  }

  /** Files of a version that are missing or have the wrong size. All are missing if the folder has another version. */
  async findMissing({ version, files }: PackManifest): Promise<PackFile[]> {
    if ((await this.getManifest())?.version !== version) return files
    const isThere = await Promise.all(files.map((file) => this.hasFile(file)))
    return files.filter((_, i) => !isThere[i])
  }

  async hasFile({ path, size }: PackFile): Promise<boolean> {
    return (await this.sizeOf(path)) === size
  }

  /** Size of a file in bytes; -1 if it doesn't exist. */
  sizeOf(file: string): Promise<number> {
    return this.#files.size(this.pathOf(file)).catch(() => -1)
  }

  /** Prepares the folder for the files of a version. Files of another version are deleted. */
  async prepareFor(manifest: PackManifest): Promise<void> {
    if ((await this.getManifest())?.version !== manifest.version) await this.delete()
    const folders = new Set(manifest.files.map(({ path }) => path.slice(0, path.lastIndexOf('/'))))
    for (const folder of folders) await this.#files.makeFolder(this.pathOf(folder)).catch(() => {}) // exists already
    await this.#files.writeText(this.#manifest, JSON.stringify(manifest))
  }

  async complete({ version }: PackManifest): Promise<void> {
    await this.#files.writeText(this.#marker, JSON.stringify({ version, completedAt: Date.now() }))
  }

  /** Deletes the folder, its marker first: if the rest fails, the city counts as incomplete and can't be played. */
  async delete(): Promise<void> {
    await this.#files.deleteFile(this.#marker).catch(() => {}) // there may be no marker
    if (await this.isWhole()) throw new Error(`${this.path} can't be deleted`)
    await this.#files.deleteFolder(this.path).catch(async (error) => {
      if (await this.#has(this.path)) throw error
    })
  }

  async takePlaceOf(old: PackFolder): Promise<void> {
    await old.delete()
    await this.#files.renameFolder(this.path, old.path)
  }

  #has(path: string): Promise<boolean> {
    return this.#files.size(path).then(
      () => true,
      () => false,
    )
  }
}
