import { execFile } from 'node:child_process'
import { copyFile, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { ASIAN_FONTS, type AsianLanguage, charactersOf } from '../assets/fonts/characters'
import { projectRoot } from './load.mjs'

const folder = join(projectRoot, 'assets/fonts')
const packageOf = (font: string) => `@expo-google-fonts/${font.replace('NotoSans', 'noto-sans-').toLowerCase()}`

/**
 * npm run cut-fonts: cuts the Asian fonts down to the characters that the game shows now. The whole fonts are large and
 * needed only here, so they are installed in a temporary folder.
 */
export default async function main(): Promise<number> {
  const temporaryFolder = await mkdtemp(join(tmpdir(), 'fonts-'))
  const packages = Object.values(ASIAN_FONTS).map(({ font }) => `${packageOf(font)}@0.4.3`)
  const options = ['install', '--prefix', temporaryFolder, '--no-save', '--ignore-scripts', '--no-audit', '--no-fund']
  await promisify(execFile)('npm', [...options, 'subset-font@2.9.0', ...packages])
  const require = createRequire(join(temporaryFolder, 'index.js'))
  const cut: (font: Buffer, text: string, options: { targetFormat: 'woff2' }) => Promise<Buffer> =
    require('subset-font')

  const held: Partial<Record<AsianLanguage, string>> = {}
  for (const language of Object.keys(ASIAN_FONTS) as AsianLanguage[]) {
    const { font } = ASIAN_FONTS[language]
    const characters = await charactersOf(language)
    held[language] = characters
    for (const [weight, ending] of [
      ['400Regular', ''],
      ['900Black', '-black'],
    ]) {
      const whole = await readFile(require.resolve(`${packageOf(font)}/${weight}/${font}_${weight}.ttf`))
      const piece = await cut(whole, characters, { targetFormat: 'woff2' })
      await writeFile(join(folder, `${font}-cjk-subset${ending}.woff2`), piece)
      console.log(`${font} ${weight}: ${characters.length} characters, ${(piece.length / 1000).toFixed(0)} kB`)
    }
  }
  await writeFile(join(folder, 'held.json'), `${JSON.stringify(held, null, 2)}\n`)
  await copyFile(require.resolve(`${packages[0].replace('@0.4.3', '')}/LICENSE_FONT`), join(folder, 'LICENSE'))
  await rm(temporaryFolder, { recursive: true })
  return 0
}
