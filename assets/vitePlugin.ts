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

  return {
    name: 'asset-tree',
    configResolved(config) {
      tree = new AssetTree(config.root, workshops)
      outDir = resolve(config.root, config.build.outDir)
      building = config.command === 'build'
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
      const whole = await leaveOutParts(files)
      await mkdir(join(outDir, 'data'), { recursive: true })
      await writeFile(join(outDir, 'data/cities.json'), JSON.stringify(whole))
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

/** Drops the files of cities that were only made in part, and names the whole ones. */
async function leaveOutParts(files: Map<string, string>): Promise<string[]> {
  const { cityFile, wholeCities } = await load<typeof import('./cities/files')>('assets/cities/files.ts')
  const whole = wholeCities(files)
  for (const path of files.keys()) {
    const city = cityFile(path)?.city
    if (city && !whole.includes(city)) files.delete(path)
  }
  console.log(whole.length ? `cities: ${whole.join(', ')}` : 'No city yet: npm run make-city -- london')
  return whole
}
