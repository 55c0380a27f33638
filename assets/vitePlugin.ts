import { createReadStream } from 'node:fs'
import { copyFile, mkdir, stat, writeFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { dirname, extname, join } from 'node:path'
import type { Plugin } from 'vite'
import { load } from '../scripts/load.mjs'
import { AssetTree, isAssetPath } from './tree.ts'
import { workshops } from './workshops.ts'

const mimeTypes: Record<string, string> = {
  '.css': 'text/css',
  '.glb': 'model/gltf-binary',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

/** Serves the asset tree in development and preview, and copies it beside the built page. */
export function assetTree({ copy = true } = {}): Plugin {
  let tree: AssetTree
  let outDir = ''
  let building = false

  const serve = (request: IncomingMessage, response: ServerResponse, next: () => void) => {
    const path = decodeURIComponent((request.url ?? '').split(/[?#]/)[0]).slice(1)
    if (!isAssetPath(path)) return next()
    answer(tree, path, request, response).catch((error) => {
      console.error(String(error))
      response.writeHead(500).end()
    })
  }

  return {
    name: 'asset-tree',
    configResolved(config) {
      tree = new AssetTree(config.root, workshops)
      outDir = join(config.root, config.build.outDir)
      building = config.command === 'build'
    },
    async buildStart() {
      if (building && !copy) return
      const made = await tree.makeAll()
      if (made) console.log(`assets: made ${made} files`)
    },
    configureServer: (server) => void server.middlewares.use(serve),
    configurePreviewServer: (server) => void server.middlewares.use(serve),
    async closeBundle() {
      if (!building) return
      if (copy) {
        const files = await tree.list()
        const whole = await leaveOutParts(files)
        await mkdir(join(outDir, 'data'), { recursive: true })
        await writeFile(join(outDir, 'data/cities.json'), JSON.stringify(whole))
        for (const [path, file] of files) {
          await mkdir(dirname(join(outDir, path)), { recursive: true })
          await copyFile(file, join(outDir, path))
        }
      }
      await tree.close()
    },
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

async function answer(tree: AssetTree, path: string, request: IncomingMessage, response: ServerResponse) {
  const file = await tree.file(path)
  if (!file) return void response.writeHead(404).end()
  const { size } = await stat(file)
  const headers = {
    'Content-Type': mimeTypes[extname(file)] ?? 'application/octet-stream',
    'Cache-Control': 'no-cache',
    'Accept-Ranges': 'bytes',
  }
  // Media elements ask for ranges and refuse to seek without them.
  const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '')
  const start = range ? Number(range[1]) : 0
  const end = range?.[2] ? Math.min(Number(range[2]), size - 1) : size - 1
  if (range && start > end) return void response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
  response.writeHead(range ? 206 : 200, {
    ...headers,
    'Content-Length': end - start + 1,
    ...(range && { 'Content-Range': `bytes ${start}-${end}/${size}` }),
  })
  if (request.method === 'HEAD' || !size) return void response.end()
  createReadStream(file, { start, end }).pipe(response)
}
