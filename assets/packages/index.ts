import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import type { Workshop } from '../workshop'

const { resolve } = createRequire(import.meta.url)

const weights = [300, 400, 500, 600, 700, 800, 900]
const scripts = ['latin', 'latin-ext', 'cyrillic']
const faces = weights.flatMap((weight) => scripts.map((script) => ({ script, weight })))

const faceFile = (script: string, weight: number) => `overpass-${script}-${weight}-normal.woff2`

/** Path in the asset tree → file of an installed package. */
const copies: Record<string, string> = {
  'data/land-110m.json': 'world-atlas/land-110m.json',
}
for (const name of ['draco_decoder.js', 'draco_decoder.wasm', 'draco_wasm_wrapper.js'])
  copies[`draco/${name}`] = `three/examples/jsm/libs/draco/gltf/${name}`
for (const { script, weight } of faces)
  copies[`fonts/${faceFile(script, weight)}`] = `@fontsource/overpass/files/${faceFile(script, weight)}`

const styleSheet = 'fonts/overpass.css'

/** Files that installed packages bring along. */
export const workshop: Workshop = {
  reads: ['package-lock.json'],
  files: [...Object.keys(copies), styleSheet],
  make: (path) => (path === styleSheet ? fontFaces() : readFile(resolve(copies[path]))),
}

/** The package's own rules for these faces, beside which our copies of the files lie. */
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
