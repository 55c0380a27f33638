import type { IncomingMessage, ServerResponse } from 'node:http'
import { availableParallelism } from 'node:os'
import { join, resolve } from 'node:path'
import sirv from 'sirv'
import type { Plugin } from 'vite'
import { builders } from './builders.ts'
import type { Cargo } from './cargo'
import { copyAll, putFile } from './disk.ts'
import { AssetTree, isAssetPath } from './tree.ts'

/** Lets browsers keep files, but ask each time whether they have changed. */
const fresh = { dev: true, etag: true, extensions: [] }

/** Serves the asset tree in development and preview. */
export function assetTree(): Plugin {
  let tree: AssetTree
  let outDir = ''
  return {
    name: 'asset-tree',
    apply: 'serve',
    configResolved(config) {
      tree = new AssetTree(config.root, builders)
      outDir = resolve(config.root, config.build.outDir)
    },
    configureServer({ middlewares }) {
      middlewares.use(serve(tree))
      // Half of the cores are left to files that the page requests.
      const atOnce = Math.ceil(availableParallelism() / 2)
      tree.makeAll({ atOnce }).catch((error) => console.error(String(error)))
    },
    // Files of the build come first, as for players.
    configurePreviewServer: ({ middlewares }) => void middlewares.use(sirv(outDir, fresh)).use(serve(tree)),
    closeServer: () => tree.close(),
    closePreviewServer: () => tree.close(),
  }
}

/**
 * Answers requests for the asset tree: with the file, which may have to be made first, or with 404. Other requests go
 * on to the next handler.
 */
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

/** The page `capsule/` for plain file servers. It leads to the game's page, which opens the studio. */
const CAPSULE_PAGE = `<!doctype html>
<meta charset="utf-8" />
<title>Zoduzu Dunmerrow</title>
<script>
  location.replace('../' + location.search + '#capsule')
</script>
`

/**
 * Copies the game's files into the build, and tells the page which ones they are. `load` imports a TypeScript module by
 * its path in the project.
 */
export function assetCargo(load: <Module>(file: string) => Promise<Module>): Plugin {
  let cargo: Cargo
  let versions: Record<string, string> = {}
  let root = ''
  let outDir = ''
  let buildType = ''
  const isForPhones = () => buildType === 'mobile'

  return {
    name: 'asset-cargo',
    apply: 'build',
    configResolved(config) {
      root = config.root
      outDir = resolve(root, config.build.outDir)
      buildType = config.env.VITE_BUILD_TYPE ?? 'web'
    },
    async buildStart() {
      const { gatherCargo, hashFolders } = await load<typeof import('./cargo')>('assets/cargo.ts')
      const tree = new AssetTree(root, builders)
      cargo = await gatherCargo(tree, isForPhones())
      await tree.close()
      if (buildType === 'web') versions = await hashFolders(cargo.files) // apps replace all their files at once
    },
    load(id) {
      if (!id.endsWith('/src/core/carried.ts')) return null
      const [cities, files] = [cargo.cities, versions].map((value) => JSON.stringify(value))
      return `export const carriedCities = ${cities}\nexport const fileVersions = ${files}`
    },
    transformIndexHtml: (html) =>
      versions.fonts ? html.replace('overpass.css', `overpass.css?${versions.fonts}`) : html,
    async writeBundle() {
      if (!isForPhones()) await putFile(join(outDir, 'capsule/index.html'), CAPSULE_PAGE)
      await copyAll(cargo.files, outDir)
    },
  }
}
