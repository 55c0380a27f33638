import { readFile } from 'node:fs/promises'

/** Languages with a font of their own, and the files whose texts it has to show. */
export const ASIAN_FONTS = {
  ja: {
    font: 'NotoSansJP',
    texts: [
      ...textsOf('ja'),
      // Tokyo's names are Japanese in every language.
      '../cities/sketches/tokyo/sketch.json',
      '../cities/ground/SketchGround.ts',
      '../../src/core/cities/landmarks/tokyo.json',
    ],
  },
  ko: { font: 'NotoSansKR', texts: textsOf('ko') },
  'zh-CN': { font: 'NotoSansSC', texts: textsOf('zh-CN') },
  'zh-TW': { font: 'NotoSansTC', texts: textsOf('zh-TW') },
}

export type AsianLanguage = keyof typeof ASIAN_FONTS

function textsOf(language: string): string[] {
  const tables = ['locales', 'places/areas', 'places/landmarks'].map((folder) => `${folder}/${language}.json`)
  return ['i18n.ts', ...tables].map((file) => `../../src/i18n/${file}`) // i18n.ts names each language in its own script
}

/** What the game's own typeface lacks: Asian scripts with their punctuation. */
const ASIAN = /[\u1100-\u11ff\u2e80-\u9fff\uac00-\ud7af\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef\u{20000}-\u{3134f}]/gu

/** Every character that the game shows in this language, each once and in order. */
export async function charactersOf(language: AsianLanguage): Promise<string> {
  const files = await Promise.all(
    ASIAN_FONTS[language].texts.map((file) => readFile(new URL(file, import.meta.url), 'utf8')),
  )
  return [...new Set(files.join('').match(ASIAN))].sort().join('')
}
