import { readFile } from 'node:fs/promises'
import type { AssetBuilder } from '../builder'
import { ASIAN_FONTS } from './characters'

/** Fonts that hold only the characters the game shows. `npm run cut-fonts` makes them anew. */
const files = Object.values(ASIAN_FONTS).flatMap(({ font }) => [
  `fonts/${font}-cjk-subset.woff2`,
  `fonts/${font}-cjk-subset-black.woff2`,
])

export const builder: AssetBuilder = {
  reads: files.map((file) => `assets/${file}`),
  files,
  make: (path) => readFile(`assets/${path}`), // every command starts in the project's root
}
