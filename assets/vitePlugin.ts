import { copyFile, mkdir, writeFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { dirname, join, resolve } from 'node:path'
import sirv from 'sirv'
import type { Plugin } from 'vite'
import { load } from '../scripts/load.mjs'
import { AssetTree, isAssetPath } from './tree.ts'
import { workshops } from './workshops.ts'

/** The browser keeps what it has got, and asks each time whether that still holds. */
const fresh = { dev: true, etag: true, extensions: [] }

/** Serves the asset tree in development and preview, and copies it beside the built page. */
export function assetTree({ copy = true } = {}): Plugin {
  let tree: AssetTree
  let outDir = ''
  let building = false
  let isForPhones = false

  return {
    name: 'asset-tree',
    configResolved(config) {
      tree = new AssetTree(config.root, workshops)
      outDir = resolve(config.root, config.build.outDir)
      building = config.command === 'build'
      isForPhones = config.env.VITE_BUILD_TYPE === 'mobile'
    },
    async buildStart() {
      if (building && !copy) return
      const made = await tree.makeAll()
      if (made) console.log(`assets: made ${made} files`)
    },
    configureServer: ({ middlewares }) => void middlewares.use(serve(tree)),
    // First what the build carries, as for players.
    configurePreviewServer: ({ middlewares }) => void middlewares.use(sirv(outDir, fresh)).use(serve(tree)),
    closeServer: () => tree.close(),
    closePreviewServer: () => tree.close(),
    async closeBundle() {
      if (!building) return
      const files = await tree.list()
      const carried = await leaveOutCities(files, isForPhones)
      await mkdir(join(outDir, 'data'), { recursive: true })
      await writeFile(join(outDir, 'data/cities.json'), JSON.stringify(carried))
      for (const [path, file] of copy ? files : []) {
        await mkdir(dirname(join(outDir, path)), { recursive: true })
        await copyFile(file, join(outDir, path))
      }
      await tree.close()
    },
  }
}

/** Answers for the folders of the tree: the file, which may be made by now, or 404. All else is for the next in line. */
function serve(tree: AssetTree) {
  const send = sirv(tree.root, fresh)
  return async (request: IncomingMessage, response: ServerResponse, next: () => void) => {
    const path = (request.url ?? '').split(/[?#]/)[0].slice(1)
    if (!isAssetPath(path)) return next()
    const fail = (status: number) => void response.writeHead(status).end()
    try {
      const file = await tree.file(decodeURIComponent(path))
      if (!file) return fail(404)
      request.url = encodeURI(file.slice(tree.root.length))
      send(request, response, () => fail(404))
    } catch (error) {
      console.error(String(error))
      fail(500)
    }
  }
}

/**
 * Drops the files of cities that the build does not carry, and names those that it does: all that were made whole, and
 * for phones those of them that `APP_CITIES` names. Phones download the others, but for their maps. The tile behind the
 * start menu stays, except on phones, which have a painting there.
 */
async function leaveOutCities(files: Map<string, string>, isForPhones: boolean): Promise<string[]> {
  const { cityFile, wholeCities } = await load<typeof import('./cities/files')>('assets/cities/files.ts')
  const { TITLE_TILE } = await load<typeof import('../src/menu/titleTile')>('src/menu/titleTile.ts')
  const whole = wholeCities(files)
  const named = (process.env.APP_CITIES ?? '').split(/[\s,]+/)
  const carried = isForPhones ? whole.filter((city) => named.includes(city)) : whole
  for (const path of files.keys()) {
    if (path === TITLE_TILE && !isForPhones) continue
    const city = cityFile(path)?.city
    const isMap = path.startsWith('map')
    if (city && !carried.includes(city) && !(isForPhones && isMap && whole.includes(city))) files.delete(path)
  }
  if (isForPhones)
    console.log(`cities in the app: ${carried.join(', ') || 'none'}; maps of: ${whole.join(', ') || 'none'}`)
  else if (whole.length) console.log(`cities: ${whole.join(', ')}`)
  else console.log('This build has no real city yet, only generated ones. Make one with: npm run make-city -- london')
  return carried
}
