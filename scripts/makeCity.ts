import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { CITY_PACK_FOLDERS, type PackCityId } from '@/state/packs/packFolders'
import { builders } from '../assets/builders'
import { filesOf } from '../assets/cities/files'
import { type MapCityId, mapCityIds } from '../assets/cities/landmarks'
import { writePack } from '../assets/cities/pack'
import { AssetTree } from '../assets/tree'
import { projectRoot } from './load.mjs'

const help = `npm run make-city -- london paris   makes all their files
npm run make-city -- all             ${mapCityIds.join(', ')}
npm run make-city -- paris --pack    lays it out in packs/, too: phones download it from a server with these folders`

const isPackCity = (city: MapCityId): city is PackCityId => city in CITY_PACK_FOLDERS

export default async function makeCities(options: string[]): Promise<number> {
  const isPacked = options.includes('--pack')
  const words = options.filter((word) => word !== '--pack')
  const cities = words.includes('all')
    ? mapCityIds
    : words.filter((word): word is MapCityId => mapCityIds.includes(word as MapCityId))
  if (!cities.length || (cities.length < words.length && !words.includes('all'))) {
    console.log(help)
    return 2
  }
  const tree = new AssetTree(projectRoot, builders)
  if (isPacked) await tree.makeAll() // makes landmark models and their walls too, which packs contain
  for (const city of cities) {
    const from = performance.now()
    const paths = filesOf(city)
    let [done, bytes, tiles] = [0, 0, 0]
    await Promise.all(
      paths.map(async (path) => {
        const file = await tree.file(path)
        if (!file) throw new Error(`${path} was not made`)
        const { size } = await stat(file)
        bytes += size
        if (path.endsWith('.glb')) tiles += size
        if (process.stdout.isTTY) process.stdout.write(`\r${city}: ${++done} of ${paths.length} files `)
      }),
    )
    const count = paths.filter((path) => path.endsWith('.glb')).length
    const seconds = (performance.now() - from) / 1000
    const mega = (size: number) => `${(size / 1e6).toFixed(1)} MB`
    console.log(
      `${process.stdout.isTTY ? '\r' : ''}${city}: ${count} tiles, ${mega(tiles)}; with maps and lists ${mega(bytes)}; ${seconds.toFixed(0)} s`,
    )
    if (!isPacked || !isPackCity(city)) continue
    const packed = await writePack(city, await tree.list(), join(projectRoot, 'packs'))
    console.log(`${city}: ${mega(packed)} for phones, in packs/${CITY_PACK_FOLDERS[city]}`)
  }
  await tree.close()
  return 0
}
