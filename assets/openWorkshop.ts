import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readdir, readFile, rm } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { putFile } from './disk.ts'
import { type PlainModule, plainModules } from './plainModules.ts'
import type { ByCity, Workshop } from './workshop'

const nativeImport: <Module>(url: string) => Promise<Module> = createRequire(import.meta.url)('./nativeImport.cjs')

/** A workshop, and its place on the disk. */
export interface OpenWorkshop {
  workshop: Workshop
  /** Lays out the workshop's module for the workers, if somebody cleared it away, and tells where. */
  module(): Promise<string>
  /** Where a product lies once it is made. */
  place(path: string): string
  /** Every folder of products. */
  folders: string[]
}

const together: ByCity = { names: ['all'], of: () => 'all' }

/** Opens a workshop. In `home` its products lie in folders named after all that they depend on; older ones go. */
export async function openWorkshop(entry: string, root: string, home: string): Promise<OpenWorkshop> {
  const modules = await plainModules(entry, root)
  const codeFolder = `code-${hashOf(modules.map(({ code }) => code))}`
  const module = async () => {
    const files = modules.map(({ file }) => join(home, codeFolder, file))
    await Promise.all(files.map((file, i) => existsSync(file) || putFile(file, modules[i].code)))
    return pathToFileURL(files[0]).href
  }

  const { workshop } = await nativeImport<{ workshop: Workshop }>(await module())
  const { reads = [], cities = together } = workshop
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
    workshop,
    module,
    place: (path) => join(home, folders.get(cities.of(path)) ?? '', path),
    folders: [...folders.values()].map((folder) => join(home, folder)),
  }
}

/** The game's own tables: what a city's products take from them is among its facts. */
const isTable = (file: string) => /^src\/core\/(cities\/|GameConstants)/.test(file)

/** What a city's products depend on. Shared modules import those of every city, and count without the others'. */
function modulesBehind(city: string, { names, facts }: ByCity, modules: readonly PlainModule[]): PlainModule[] {
  const ownerOf = (file: string) => names.find((name) => new RegExp(`/${name}[-./]`).test(file))
  const known = new Map(modules.map((module) => [module.file, module]))
  const counted = new Set([modules[0]])
  for (const { file, imports } of counted) {
    const isShared = !ownerOf(file)
    for (const name of imports) {
      const isOthers = isShared && (ownerOf(name) ?? city) !== city
      const module = known.get(name)
      if (module && !isOthers && !(facts && isTable(name))) counted.add(module) // and its turn comes in this loop
    }
  }
  return [...counted]
}

function hashOf(texts: readonly string[]): string {
  const hash = createHash('sha256')
  for (const text of texts) hash.update(text).update('\0')
  return hash.digest('hex').slice(0, 16)
}
