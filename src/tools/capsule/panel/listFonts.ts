import type { CapsuleParams } from '../params/capsuleParams'

/** Names of fonts, and for each what stands in a look: the font, and what to take where there is none. */
export type Fonts = Readonly<Record<string, string>>

const COMMON: Fonts = {
  Overpass: '"Overpass", "Nimbus Sans L", Arial, sans-serif',
  'Nimbus Sans L': '"Nimbus Sans L", Arial, sans-serif',
  Arial: 'Arial, sans-serif',
  'System UI': '-apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Helvetica, Arial, sans-serif',
  'Segoe UI': '"Segoe UI", Tahoma, Geneva, Verdana, sans-serif',
  Roboto: 'Roboto, "Helvetica Neue", Arial, sans-serif',
  Helvetica: '"Helvetica Neue", Helvetica, Arial, sans-serif',
  Tahoma: 'Tahoma, Geneva, sans-serif',
  Verdana: 'Verdana, Geneva, sans-serif',
  'Trebuchet MS': '"Trebuchet MS", Helvetica, sans-serif',
  Georgia: 'Georgia, "Times New Roman", serif',
  'Times New Roman': '"Times New Roman", Times, serif',
  'Courier New': '"Courier New", Courier, monospace',
  Monospace: 'monospace',
  Serif: 'serif',
  'Sans Serif': 'sans-serif',
}

/** The page's own, then what most computers have, then what the look has beside. */
export function listFonts(params: CapsuleParams, faces: Iterable<Pick<FontFace, 'family'>>): Fonts {
  const families = new Set([...faces].map(({ family }) => family.replace(/^["']|["']$/g, '').trim()))
  const own = [...families].sort((a, b) => a.localeCompare(b))
  const inUse = [params.fontFamily, params.sign1FontFamily, params.sign2FontFamily] as string[]
  const fonts: Record<string, string> = {}
  const listed = new Set<string>()
  for (const [name, value] of [
    ...own.map((name) => [name, `${name.includes(' ') ? `"${name}"` : name}, Arial, sans-serif`]),
    ...Object.entries(COMMON),
    ...inUse.map((value) => [`Custom: ${value}`, value]),
  ]) {
    if (!listed.has(value)) fonts[name] = value
    listed.add(value)
  }
  return fonts
}
