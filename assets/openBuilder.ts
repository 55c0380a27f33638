import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readdir, readFile, rm } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { AssetBuilder, ByCity } from './builder'
import { putFile } from './disk.ts'
import { type PlainModule, plainModules } from './plainModules.ts'

const nativeImport: <Module>(url: string) => Promise<Module> = createRequire(import.meta.url)('./nativeImport.cjs')

/** A builder that has been loaded, and where its files lie. */
export interface OpenBuilder {
  builder: AssetBuilder
  /** Address of the builder's module for worker threads. Writes the module again if another process has deleted it. */
  module(): Promise<string>
  /** The place of a file on the disk, by its path in the asset tree. It may not have been made yet. */
  place(path: string): string
  /** All folders with files that the builder has made. */
  folders: string[]
}

/** For builders that don't tell cities apart. */
const together: ByCity = { names: ['all'], of: () => 'all' }

/**
 * Loads a builder. Its files lie in folders below `home`, whose names contain a hash of all that the files depend on.
 * Outdated folders are deleted.
 */
export async function openBuilder(entry: string, root: string, home: string): Promise<OpenBuilder> {
  const modules = await plainModules(entry, root)
  const codeFolder = `code-${hashOf(modules.map(({ code }) => code))}`
  const module = async () => {
    const files = modules.map(({ file }) => join(home, codeFolder, file))
    await Promise.all(files.map((file, i) => existsSync(file) || putFile(file, modules[i].code)))
    return pathToFileURL(files[0]).href
  }

  const { builder } = await nativeImport<{ builder: AssetBuilder }>(await module())
  const { reads = [], cities = together } = builder
  const texts = await Promise.all(reads.map((file) => readFile(join(root, file), 'utf8')))
  const folders = new Map<string, string>()
  for (const city of cities.names) {
    const facts = JSON.stringify(cities.facts?.(city) ?? null)
    const code = modulesBehind(city, cities, modules).map(({ code }) => code)
    folders.set(city, `${city}-${hashOf([...code, ...texts, facts])}`)
  }
  const current = [codeFolder, ...folders.values()]
  const old = (await readdir(home)).filter((folder) => !current.includes(folder))
  await Promise.all(old.map((folder) => rm(join(home, folder), { recursive: true, force: true })))
  return {
    builder,
    module,
    place: (path) => join(home, folders.get(cities.of(path)) ?? '', path),
    folders: [...folders.values()].map((folder) => join(home, folder)),
  }
}

/** Whether a module is one of the game's tables. What files depend on there, `ByCity.facts` says. */
const isTable = (file: string) => /^src\/core\/(cities\/|GameConstants)/.test(file)

/**
 * The modules on which a city's files depend. Shared modules import those of every city: the other cities' are left
 * out.
 */
function modulesBehind(city: string, { names, facts }: ByCity, modules: readonly PlainModule[]): PlainModule[] {
  const ownerOf = (file: string) => names.find((name) => new RegExp(`/${name}[-./]`).test(file))
  const known = new Map(modules.map((module) => [module.file, module]))
  const counted = new Set([modules[0]])
  for (const { file, imports } of counted) {
    const isShared = !ownerOf(file)
    for (const name of imports) {
      const isOthers = isShared && (ownerOf(name) ?? city) !== city
      const module = known.get(name)
      if (module && !isOthers && !(facts && isTable(name))) counted.add(module) // also visited by this loop
    }
  }
  return [...counted]
}

function hashOf(texts: readonly string[]): string {
  const hash = createHash('sha256')
  for (const text of texts) hash.update(text).update('\0')
  return hash.digest('hex').slice(0, 16)
}
