import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { build, type Rolldown } from 'vite'
import type { AssetBuilder } from '../builder'

const { resolve } = createRequire(import.meta.url)

const weights = [300, 400, 500, 600, 700, 800, 900]
const scripts = ['latin', 'latin-ext', 'cyrillic']
const faces = weights.flatMap((weight) => scripts.map((script) => ({ script, weight })))

const faceFile = (script: string, weight: number) => `overpass-${script}-${weight}-normal.woff2`

/** Files of installed packages, by the path in the asset tree to which they are copied. */
const copies: Record<string, string> = {
  'data/land-110m.json': 'world-atlas/land-110m.json',
}
for (const name of ['draco_decoder.js', 'draco_decoder.wasm', 'draco_wasm_wrapper.js'])
  copies[`draco/${name}`] = `three/examples/jsm/libs/draco/gltf/${name}`
for (const { script, weight } of faces)
  copies[`fonts/${faceFile(script, weight)}`] = `@fontsource/overpass/files/${faceFile(script, weight)}`

const styleSheet = 'fonts/overpass.css'

/**
 * The licences of all libraries in the page. A build writes this file; in development a trial build makes it when the
 * credits first ask for it.
 */
export const libraryList = 'data/libraries.json'

/** The licences of the files that are copied from packages, in the form of `libraryList`. The credits show both. */
const licenceList = 'data/packages.json'
const licences = [
  { name: 'Overpass', of: '@fontsource/overpass', text: '@fontsource/overpass/LICENSE' },
  { name: 'world-atlas', of: 'world-atlas', text: 'world-atlas/LICENSE' },
  { name: 'Draco', of: 'draco3dgltf', text: 'typescript/LICENSE.txt' }, // Draco's package has no copy of it
]

/** Copies files from installed packages. */
export const builder: AssetBuilder = {
  reads: ['package-lock.json', 'assets/fonts/LICENSE'],
  files: [...Object.keys(copies), styleSheet, licenceList],
  offers: (path) => path === libraryList,
  make(path) {
    if (path === styleSheet) return fontFaces()
    if (path === libraryList) return listLibraries()
    return path === licenceList ? listLicences() : readFile(resolve(copies[path]))
  },
}

async function listLibraries(): Promise<Uint8Array> {
  process.env.COPY_ASSETS = 'no' // a worker thread has its own environment
  const { output } = (await build({ logLevel: 'silent', build: { write: false } })) as Rolldown.RolldownOutput
  const list = output.find(({ fileName }) => fileName === libraryList)
  return Buffer.from(list?.type === 'asset' ? list.source : '[]')
}

async function listLicences(): Promise<Uint8Array> {
  const list = licences.map(async ({ name, of, text }) => {
    const { version, license } = JSON.parse(await readFile(resolve(`${of}/package.json`), 'utf8'))
    return { name, version, identifier: license, text: await readFile(resolve(text), 'utf8') }
  })
  const noto = { name: 'Noto Sans', identifier: 'OFL-1.1', text: await readFile('assets/fonts/LICENSE', 'utf8') }
  return Buffer.from(JSON.stringify([...(await Promise.all(list)), noto]))
}

/** The style sheet of the game's typeface: the package's own rules, which now point to our copies of the font files. */
async function fontFaces(): Promise<Uint8Array> {
  const rules = await Promise.all(
    faces.map(async ({ script, weight }) => {
      const css = await readFile(resolve(`@fontsource/overpass/${weight}.css`), 'utf8')
      const rule = css.split('\n\n').find((block) => block.includes(`/* overpass-${script}-${weight}-normal */`))
      if (!rule) throw new Error(`Overpass has no ${script} face of weight ${weight}`)
      return rule.replace(/src: .*/, `src: url(./${faceFile(script, weight)}) format('woff2');`)
    }),
  )
  return Buffer.from(rules.join('\n\n'))
}
