import { existsSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { join, normalize, sep } from 'node:path'
import { filesBelow, isFile, putFile } from './disk.ts'
import { type OpenBuilder, openBuilder } from './openBuilder.ts'
import { WorkerPool } from './WorkerPool.ts'

/**
 * The top folders of the asset tree. If a file below them is missing, servers answer 404, and not with the game's page.
 */
export const assetFolders = [
  'audio',
  'data',
  'draco',
  'fonts',
  'images',
  'map-labels',
  'maps',
  'maps-overview',
  'models',
  'places',
  'streets',
  'tiles',
  'videos',
]

export const isAssetPath = (path: string) => assetFolders.includes(path.split('/', 1)[0])

/** The folder of one city that contains a file, such as "tiles/london-final". Undefined for other files. */
export const cityFolder = (path: string) => /^(tiles|streets|places|maps)\/[^/]+(?=\/)/.exec(path)?.[0]

const CORES = availableParallelism()

interface Making {
  /** Paths to make beside the files that every game needs. */
  others?: readonly string[]
  /**
   * How many files are made at the same time. Fewer than there are cores leave some free for files that are requested
   * meanwhile.
   */
  atOnce?: number
  /** Called after each file, with the number of those that are done. */
  tell?(done: number, due: number): void
}

/**
 * Provides the game's files: those that somebody has put into `public/`, and those that builders have made in `.made/`.
 * A city's folder that exists in `public/`, such as `tiles/london-final`, is taken whole, so that made files never mix
 * with real ones that belong together. Nothing is ever written into `public/`.
 */
export class AssetTree {
  readonly #given: string
  readonly #workers = new WorkerPool(CORES)
  readonly #pending = new Map<string, Promise<string | null>>()
  #opened?: Promise<OpenBuilder[]>
  #isClosed = false

  constructor(
    readonly root: string,
    readonly builders: Record<string, string>,
  ) {
    this.#given = join(root, 'public')
  }

  /** The place of a file on the disk, by its path in the tree. Makes the file if necessary. Null if there is none. */
  async file(path: string): Promise<string | null> {
    const clean = normalize(path).split(sep).join('/')
    if (clean.startsWith('..') || clean.startsWith('/') || !isAssetPath(clean)) return null
    const given = join(this.#given, clean)
    if (await isFile(given)) return given
    if (this.#isGivenWhole(clean)) return null
    const builder = await this.#builderFor(clean)
    return builder ? this.#make(builder, clean) : null
  }

  /** Makes all missing files that every game needs, and the missing `others`. Returns how many there were. */
  async makeAll({ others = [], atOnce = CORES, tell }: Making = {}): Promise<number> {
    const basics = (await this.#open()).flatMap(({ builder }) => builder.files)
    const due: [OpenBuilder, string][] = []
    for (const path of new Set([...basics, ...others])) {
      if (this.#isGivenWhole(path) || existsSync(join(this.#given, path))) continue
      const builder = await this.#builderFor(path)
      if (builder && !existsSync(builder.place(path))) due.push([builder, path])
    }
    const left = due.values()
    let done = 0
    const makeOn = async () => {
      for (const [builder, path] of left) {
        if (this.#isClosed) return
        await this.#make(builder, path)
        tell?.(++done, due.length)
      }
    }
    await Promise.all(Array.from({ length: atOnce }, makeOn))
    return due.length
  }

  /**
   * All files that exist now: their places on the disk, by their paths in the tree. Files in `public/` come before made
   * ones.
   */
  async list(): Promise<Map<string, string>> {
    const all = new Map<string, string>()
    for (const folder of (await this.#open()).flatMap(({ folders }) => folders)) {
      for (const path of await filesBelow(folder)) if (!this.#isGivenWhole(path)) all.set(path, join(folder, path))
    }
    for (const path of await filesBelow(this.#given)) all.set(path, join(this.#given, path))
    return all
  }

  close(): Promise<void> {
    this.#isClosed = true
    return this.#workers.close()
  }

  #isGivenWhole(path: string): boolean {
    const folder = cityFolder(path)
    return folder !== undefined && existsSync(join(this.#given, folder))
  }

  #open(): Promise<OpenBuilder[]> {
    this.#opened ??= Promise.all(
      Object.entries(this.builders).map(([name, module]) =>
        openBuilder(module, this.root, join(this.root, '.made', name)),
      ),
    )
    return this.#opened
  }

  async #builderFor(path: string): Promise<OpenBuilder | undefined> {
    const all = await this.#open()
    return all.find(({ builder }) => builder.files.includes(path) || builder.offers?.(path))
  }

  async #make(builder: OpenBuilder, path: string): Promise<string | null> {
    const target = builder.place(path)
    if (await isFile(target)) return target
    let work = this.#pending.get(target)
    if (!work) {
      work = (async () => {
        const bytes = await this.#workers.make(await builder.module(), path)
        if (bytes) await putFile(target, bytes)
        return bytes && target
      })()
      this.#pending.set(target, work)
      work.catch(() => {}).finally(() => this.#pending.delete(target))
    }
    return work
  }
}
