import { createHash } from 'node:crypto'
import { readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { getCityConfig } from '@/core/cities'
import { CITY_PACK_FOLDERS, type PackCityId } from '@/state/packs/packFolders'
import { putFile } from '../disk'
import { cityFile } from './files'

/** A phone has the maps already: they come with the app. */
const packedKinds = ['tiles', 'streets', 'places'] as const

const sha256 = (content: string | Uint8Array) => createHash('sha256').update(content).digest('hex')

/**
 * Lays out a city for the content server, in its folder below `packs`: all that stands in the city's folders of the
 * asset tree, and a manifest. Tells how many bytes that is.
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

/** Path in the pack, and the file. Some that posters need of London lie with New York. */
function filesOfPack(city: PackCityId, tree: ReadonlyMap<string, string>): [path: string, file: string][] {
  const { assets } = getCityConfig(city)
  return packedKinds.flatMap((kind) => {
    const folder = assets[kind].replace('./', '')
    return [...tree]
      .filter(([path]) => path.startsWith(folder) && (cityFile(path)?.city ?? city) === city)
      .map(([path, file]): [string, string] => [`${kind}/${path.slice(folder.length)}`, file])
  })
}
