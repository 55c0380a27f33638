import { createHash } from 'node:crypto'
import { readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { getCityConfig } from '@/core/cities'
import { CITY_PACK_FOLDERS, type PackCityId } from '@/state/packs/packFolders'
import { putFile } from '../disk'
import { cityFile } from './files'

/** Kinds of files in a city pack. Maps aren't among them, since they come with the app. */
const packedKinds = ['tiles', 'streets', 'places'] as const

const sha256 = (content: string | Uint8Array) => createHash('sha256').update(content).digest('hex')

/**
 * Writes a city's pack for the content server into its folder below `packs`: all files from the city's folders of the
 * asset tree, and a manifest. Returns the size in bytes.
 */
export async function writePack(city: PackCityId, tree: ReadonlyMap<string, string>, packs: string): Promise<number> {
  const target = join(packs, CITY_PACK_FOLDERS[city])
  await rm(target, { recursive: true, force: true })
  const files = await Promise.all(
    filesOfPack(city, tree).map(async ([path, file]) => {
      const content = await readFile(file)
      await putFile(join(target, path), content)
      return { path, size: content.length, sha256: sha256(content) }
    }),
  )
  const totalSize = files.reduce((sum, { size }) => sum + size, 0)
  const version = sha256(files.map((file) => `${file.path} ${file.sha256}`).join('\n'))
  await putFile(join(target, 'manifest.json'), JSON.stringify({ schema: 1, version, totalSize, files }))
  return totalSize
}

/**
 * The files of a pack. Leaves out other cities' files, such as London's trees, which posters expect in New York's
 * folder.
 */
function filesOfPack(city: PackCityId, tree: ReadonlyMap<string, string>): [path: string, file: string][] {
  const { assets } = getCityConfig(city)
  return packedKinds.flatMap((kind) => {
    const folder = assets[kind].replace('./', '')
    return [...tree]
      .filter(([path]) => path.startsWith(folder) && (cityFile(path)?.city ?? city) === city)
      .map(([path, file]): [string, string] => [`${kind}/${path.slice(folder.length)}`, file])
  })
}
