import type { PhoneFiles } from '@/host/phoneBridge'
import { type PackFile, type PackManifest, readManifest } from './manifest'

/**
 * A folder on the phone with the files of one city. From the first file on it knows the version that they belong to, and
 * only the marker, which is written last, makes it a city that can be flown.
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

  /** Null when it is not whole, or the marker cannot be read. */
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

  /** Files that are not there, or not as large as they should be. Those of another version are none of this one. */
  async findMissing({ version, files }: PackManifest): Promise<PackFile[]> {
    if ((await this.getManifest())?.version !== version) return files
    const isThere = await Promise.all(files.map((file) => this.hasFile(file)))
    return files.filter((_, i) => !isThere[i])
  }

  async hasFile({ path, size }: PackFile): Promise<boolean> {
    return (await this.sizeOf(path)) === size
  }

  /** -1: there is no such file. */
  sizeOf(file: string): Promise<number> {
    return this.#files.size(this.pathOf(file)).catch(() => -1)
  }

  /** Makes room for the files of this version, and only for them. */
  async prepareFor(manifest: PackManifest): Promise<void> {
    if ((await this.getManifest())?.version !== manifest.version) await this.delete()
    const folders = new Set(manifest.files.map(({ path }) => path.slice(0, path.lastIndexOf('/'))))
    for (const folder of folders) await this.#files.makeFolder(this.pathOf(folder)).catch(() => {}) // it may be there
    await this.#files.writeText(this.#manifest, JSON.stringify(manifest))
  }

  async complete({ version }: PackManifest): Promise<void> {
    await this.#files.writeText(this.#marker, JSON.stringify({ version, completedAt: Date.now() }))
  }

  /** First it stops being a city: whatever goes wrong then, nobody flies over what is left. */
  async delete(): Promise<void> {
    await this.#files.deleteFile(this.#marker).catch(() => {}) // seldom there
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
