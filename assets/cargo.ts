import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { MAIN_CITIES } from '@/core/cityCatalogue'
import { TITLE_TILE } from '@/menu/titleTile'
import { POSTER_CITY_FILES } from '@/tools/capsule/elements/city/cityFiles'
import { cityFile, filesOf } from './cities/files'
import { type MapCityId, mapCityIds } from './cities/landmarks'
import { libraryList } from './packages'
import { type AssetTree, cityFolder } from './tree'

/** The files that a build carries beside its code. */
export interface Cargo {
  cities: MapCityId[]
  /** Files on the disk, by their path in the asset tree. */
  files: Map<string, string>
}

/**
 * Gathers the files of a build, and makes those that are missing, which takes minutes the first time. Builds for
 * computers carry all cities, or those that the environment variable `CITIES` names, and the files behind menu and
 * posters. Builds for phones carry the cities that `APP_CITIES` names, and the maps of all cities: the rest is
 * downloaded.
 */
export async function gatherCargo(tree: AssetTree, isForPhones: boolean): Promise<Cargo> {
  const setting = isForPhones ? 'APP_CITIES' : 'CITIES'
  const cities = citiesIn(setting, isForPhones ? [] : MAIN_CITIES)
  const others = isForPhones ? MAIN_CITIES.flatMap(filesOf).filter(isMap) : [TITLE_TILE, ...POSTER_CITY_FILES]
  const paths = new Set([...cities.flatMap(filesOf), ...others])
  const made = await tree.makeAll({ others: [...paths], tell: tellProgress() })
  if (made) console.log(`Made ${made} files. The next build takes them as they are.`)
  const missing = MAIN_CITIES.filter((city) => !cities.includes(city))
  console.log(`Cities in this build: ${cities.join(', ') || 'none'}.`)
  if (missing.length) console.log(`To add ${missing.join(', ')}, name them in ${setting} too.`)
  const files = await tree.list()
  files.delete(libraryList) // this build writes a new one
  for (const path of files.keys()) if (cityFile(path) && !paths.has(path)) files.delete(path)
  return { cities, files }
}

const isMap = (path: string) => path.startsWith('map')

function citiesIn(setting: string, otherwise: readonly MapCityId[]): MapCityId[] {
  const names = (process.env[setting] ?? '').split(/[\s,]+/).filter(Boolean)
  const wrong = names.filter((name) => !mapCityIds.includes(name as MapCityId))
  if (wrong.length) throw new Error(`${setting} names ${wrong.join(', ')}. There are ${MAIN_CITIES.join(', ')}.`)
  return names.length ? (names as MapCityId[]) : [...otherwise]
}

const SILENCE_MS = 10_000

/** Prints progress: on one line that changes, or, where lines can't change, on a new one every ten seconds. */
function tellProgress(): (done: number, due: number) => void {
  let last = performance.now()
  return (done, due) => {
    const line = `Making cities, birds and sounds: ${done} of ${due} files`
    if (process.stdout.isTTY) return void process.stdout.write(`\r${line}${done === due ? '\n' : ''}`)
    if (performance.now() - last < SILENCE_MS) return
    last = performance.now()
    console.log(line)
  }
}

/** A hash of what each folder holds. Folders of cities have one hash for each city. */
export async function hashFolders(files: ReadonlyMap<string, string>): Promise<Record<string, string>> {
  const folders = new Map<string, ReturnType<typeof createHash>>()
  for (const path of [...files.keys()].sort()) {
    const folder = cityFolder(path) ?? path.split('/', 1)[0]
    const hash = folders.get(folder) ?? createHash('sha256')
    folders.set(folder, hash.update(path).update(await readFile(files.get(path) ?? '')))
  }
  return Object.fromEntries([...folders].map(([folder, hash]) => [folder, hash.digest('hex').slice(0, 8)]))
}
