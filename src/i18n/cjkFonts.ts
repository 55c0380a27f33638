import { fileAddress } from '@/core/fileAddress'

/** Font of each Asian language: two files, with only the characters that the game's texts and names use. */
const files: Partial<Record<string, string>> = {
  ja: 'NotoSansJP-cjk-subset',
  ko: 'NotoSansKR-cjk-subset',
  'zh-CN': 'NotoSansSC-cjk-subset',
  'zh-TW': 'NotoSansTC-cjk-subset',
}

/** Font families to which the characters are added. Style sheets don't need to know the language. */
const families = ['Overpass', 'DunmerrowCJK']
/** One font face for each weight of Overpass, since browsers combine only faces of the same weight. */
const faces = [300, 400, 500, 600, 700, 800, 900].map((weight) => ({ weight, ending: weight < 700 ? '' : '-black' }))
const unicodeRange = 'U+1100-11FF, U+2E80-9FFF, U+AC00-D7AF, U+F900-FAFF, U+FE30-FE4F, U+FF00-FFEF, U+20000-3134F'
const idPrefix = 'cjk-font-'

/** Loads the font of a language and removes others: Han characters look different in each language. */
export function loadCjkFonts(locale: string): void {
  document.documentElement.lang = locale || 'en'
  const id = idPrefix + locale
  for (const style of document.querySelectorAll(`style[id^="${idPrefix}"]`)) if (style.id !== id) style.remove()

  const file = files[locale]
  if (!file || document.getElementById(id)) return
  const style = document.createElement('style')
  style.id = id
  style.textContent = families.flatMap((family) => faces.map((face) => fontFace(family, file, face))).join('\n')
  document.head.append(style)

  // Starts the download now instead of with the first text that needs it.
  for (const weight of [400, 900]) document.fonts?.load(`${weight} 16px Overpass`, '永あア한涼').catch(() => {})
}

const address = (file: string) => fileAddress(`fonts/${file}.woff2`)

/** CSS rule of a font face. The second address is for a font that has one file for all weights. */
const fontFace = (family: string, file: string, { weight, ending }: (typeof faces)[number]) => `@font-face {
  font-family: "${family}";
  src: url("${address(file + ending)}") format("woff2"), url("${address(file)}") format("woff2");
  font-weight: ${weight};
  font-style: normal;
  font-display: swap;
  unicode-range: ${unicodeRange};
}`
