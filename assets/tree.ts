import { existsSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { join, normalize, sep } from 'node:path'
import { Crew } from './crew.ts'
import { filesBelow, isFile, putFile } from './disk.ts'
import { type OpenWorkshop, openWorkshop } from './openWorkshop.ts'

/** The folders of the asset tree. Below them there is a file or nothing, never the page. */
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

const CORES = availableParallelism()

interface Making {
  /** More paths of the tree. */
  others?: readonly string[]
  /** Files; what leaves cores free leaves them to those who ask for a file meanwhile. */
  atOnce?: number
  /** Hears after each file how many of them are done. */
  tell?(done: number, due: number): void
}

/**
 * Where the game's files come from: `public/` holds files that somebody put there, `.made/` what the
 * workshops made. A folder such as `tiles/london-final` that stands in `public/` is taken whole, so that
 * made files never mix with real ones that belong together. Nothing is ever written into `public/`.
 */
export class AssetTree {
  readonly #given: string
  readonly #crew = new Crew(CORES)
  readonly #inHand = new Map<string, Promise<string | null>>()
  #opened?: Promise<OpenWorkshop[]>
  #isClosed = false

  constructor(
    readonly root: string,
    readonly workshops: Record<string, string>,
  ) {
    this.#given = join(root, 'public')
  }

  /** The file behind a path of the tree, made now if need be. Null: there is none. */
  async file(path: string): Promise<string | null> {
    const clean = normalize(path).split(sep).join('/')
    if (clean.startsWith('..') || clean.startsWith('/') || !isAssetPath(clean)) return null
    const given = join(this.#given, clean)
    if (await isFile(given)) return given
    if (this.#isGivenWhole(clean)) return null
    const workshop = await this.#workshopFor(clean)
    return workshop ? this.#make(workshop, clean) : null
  }

  /** Makes what every game needs, and these others. Answers how many were due. */
  async makeAll({ others = [], atOnce = CORES, tell }: Making = {}): Promise<number> {
    const basics = (await this.#open()).flatMap(({ workshop }) => workshop.files)
    const due: [OpenWorkshop, string][] = []
    for (const path of new Set([...basics, ...others])) {
      if (this.#isGivenWhole(path) || existsSync(join(this.#given, path))) continue
      const workshop = await this.#workshopFor(path)
      if (workshop && !existsSync(workshop.place(path))) due.push([workshop, path])
    }
    const left = due.values()
    let done = 0
    const makeOn = async () => {
      for (const [workshop, path] of left) {
        if (this.#isClosed) return
        await this.#make(workshop, path)
        tell?.(++done, due.length)
      }
    }
    await Promise.all(Array.from({ length: atOnce }, makeOn))
    return due.length
  }

  /** The whole tree as it stands: path in the tree → file. Given files come before made ones. */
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
    return this.#crew.close()
  }

  #isGivenWhole(path: string): boolean {
    const [top, second, third] = path.split('/')
    return third !== undefined && existsSync(join(this.#given, top, second))
  }

  #open(): Promise<OpenWorkshop[]> {
    this.#opened ??= Promise.all(
      Object.entries(this.workshops).map(([name, module]) =>
        openWorkshop(module, this.root, join(this.root, '.made', name)),
      ),
    )
    return this.#opened
  }

  async #workshopFor(path: string): Promise<OpenWorkshop | undefined> {
    const all = await this.#open()
    return all.find(({ workshop }) => workshop.files.includes(path) || workshop.offers?.(path))
  }

  async #make(workshop: OpenWorkshop, path: string): Promise<string | null> {
    const target = workshop.place(path)
    if (await isFile(target)) return target
    let work = this.#inHand.get(target)
    if (!work) {
      work = (async () => {
        const bytes = await this.#crew.make(await workshop.module(), path)
        if (bytes) await putFile(target, bytes)
        return bytes && target
      })()
      this.#inHand.set(target, work)
      work.catch(() => {}).finally(() => this.#inHand.delete(target))
    }
    return work
  }
}
