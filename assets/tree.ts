import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises'
import { availableParallelism } from 'node:os'
import { dirname, join, normalize, sep } from 'node:path'
import { load } from '../scripts/load.mjs'
import { Crew } from './crew.ts'
import type { Workshop } from './workshop'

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

/**
 * Where the game's files come from: `public/` holds files that somebody put there, `.made/` what the
 * workshops made. A folder such as `tiles/london-final` that stands in `public/` is taken whole, so that
 * made files never mix with real ones that belong together. Nothing is ever written into `public/`.
 */
export class AssetTree {
  readonly #given: string
  readonly #made: string
  readonly #crew: Crew
  readonly #names: string[]
  readonly #benches = new Map<string, Promise<{ workshop: Workshop; folder: string }>>()
  readonly #inHand = new Map<string, Promise<string | null>>()

  constructor(
    readonly root: string,
    readonly workshops: Record<string, string>,
  ) {
    this.#given = join(root, 'public')
    this.#made = join(root, '.made')
    this.#names = Object.keys(workshops)
    this.#crew = new Crew(root, availableParallelism())
  }

  /** The file behind a path of the tree, made now if need be. Null: there is none. */
  async file(path: string): Promise<string | null> {
    const clean = normalize(path).split(sep).join('/')
    if (clean.startsWith('..') || clean.startsWith('/') || !isAssetPath(clean)) return null
    const given = join(this.#given, clean)
    if (await isFile(given)) return given
    if (this.#isGivenWhole(clean)) return null
    for (const name of this.#names) {
      const { workshop } = await this.#open(name)
      if (workshop.files.includes(clean) || workshop.offers?.(clean)) return this.#make(name, clean)
    }
    return null
  }

  /** Makes what every game needs. Tells how many files were due. */
  async makeAll(): Promise<number> {
    const due: Promise<string | null>[] = []
    for (const name of this.#names) {
      const { workshop, folder } = await this.#open(name)
      for (const path of workshop.files) {
        if (this.#isGivenWhole(path) || existsSync(join(this.#given, path)) || existsSync(join(folder, path))) continue
        due.push(this.#make(name, path))
      }
    }
    await Promise.all(due)
    return due.length
  }

  /** The whole tree as it stands: path in the tree → file. Given files come before made ones. */
  async list(): Promise<Map<string, string>> {
    const all = new Map<string, string>()
    for (const name of this.#names) {
      const { folder } = await this.#open(name)
      for (const path of await filesBelow(folder)) if (!this.#isGivenWhole(path)) all.set(path, join(folder, path))
    }
    for (const path of await filesBelow(this.#given)) all.set(path, join(this.#given, path))
    return all
  }

  close(): Promise<void> {
    return this.#crew.close()
  }

  #isGivenWhole(path: string): boolean {
    const [top, second, third] = path.split('/')
    return third !== undefined && existsSync(join(this.#given, top, second))
  }

  /** Opens a workshop: its products live in a folder named after the state of its sources. */
  #open(name: string) {
    let bench = this.#benches.get(name)
    if (!bench) {
      bench = (async () => {
        const workshop = (await load<{ workshop: Workshop }>(this.workshops[name], this.root)).workshop
        const home = join(this.#made, name)
        const state = await hashOf(workshop.sources.map((source) => join(this.root, source)))
        for (const old of existsSync(home) ? await readdir(home) : [])
          if (old !== state) await rm(join(home, old), { recursive: true, force: true })
        return { workshop, folder: join(home, state) }
      })()
      this.#benches.set(name, bench)
    }
    return bench
  }

  async #make(name: string, path: string): Promise<string | null> {
    const { folder } = await this.#open(name)
    const target = join(folder, path)
    if (await isFile(target)) return target
    let work = this.#inHand.get(target)
    if (!work) {
      work = this.#crew.make(name, path).then(async (bytes) => {
        if (!bytes) return null
        await mkdir(dirname(target), { recursive: true })
        // Under its own name only once it is whole: somebody may stop us half way.
        const draft = `${target}.${process.pid}.part`
        await writeFile(draft, bytes)
        await rename(draft, target)
        return target
      })
      this.#inHand.set(target, work)
      work.catch(() => {}).finally(() => this.#inHand.delete(target))
    }
    return work
  }
}

const isFile = (path: string) =>
  stat(path).then(
    (entry) => entry.isFile(),
    () => false,
  )

async function filesBelow(folder: string): Promise<string[]> {
  if (!existsSync(folder)) return []
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  return entries
    .filter((entry) => entry.isFile() && !entry.name.endsWith('.part') && !entry.name.startsWith('.'))
    .map((entry) =>
      join(entry.parentPath, entry.name)
        .slice(folder.length + 1)
        .split(sep)
        .join('/'),
    )
    .sort()
}

async function hashOf(sources: string[]): Promise<string> {
  const hash = createHash('sha256')
  for (const source of sources) {
    if (!existsSync(source)) throw new Error(`assets: a workshop names a source that is not there: ${source}`)
    const names = (await isFile(source)) ? [''] : (await filesBelow(source)).filter((name) => !name.includes('.test.'))
    for (const name of names) hash.update(name).update(await readFile(join(source, name)))
  }
  return hash.digest('hex').slice(0, 16)
}
