import type { CapsuleParams } from '../../params/capsuleParams'

const GENERIC = /^(sans-serif|serif|monospace)$/i
const FAMILIES = [
  ['Overpass', '"Overpass", "Nimbus Sans L", Arial, sans-serif'],
  ['Nimbus Sans L', '"Nimbus Sans L", Arial, sans-serif'],
  ['Arial', 'Arial, sans-serif'],
  ['System UI', '-apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, Helvetica, Arial, sans-serif'],
  ['Segoe UI', '"Segoe UI", Tahoma, Geneva, Verdana, sans-serif'],
  ['Roboto', 'Roboto, "Helvetica Neue", Arial, sans-serif'],
  ['Helvetica', '"Helvetica Neue", Helvetica, Arial, sans-serif'],
  ['Tahoma', 'Tahoma, Geneva, sans-serif'],
  ['Verdana', 'Verdana, Geneva, sans-serif'],
  ['Trebuchet MS', '"Trebuchet MS", Helvetica, sans-serif'],
  ['Georgia', 'Georgia, "Times New Roman", serif'],
  ['Times New Roman', '"Times New Roman", Times, serif'],
  ['Courier New', '"Courier New", Courier, monospace'],
  ['Monospace', 'monospace'],
  ['Serif', 'serif'],
  ['Sans Serif', 'sans-serif'],
] as const

/**
 * The fonts to choose from for signs: those of the page, those that many computers have, and those that the signs use
 * now. Keys are labels, values are for `fontFamily` and the like.
 */
export function availableFontFamilyOptions(
  params: Pick<CapsuleParams, 'fontFamily' | 'sign1FontFamily' | 'sign2FontFamily'>,
  pageFonts = [...document.fonts].map(({ family }) => family),
): Map<string, string> {
  const options = new Map<string, string>()
  const known = new Set<string>()
  const add = (label: string, value: string) => {
    if (known.has(value)) return
    known.add(value)
    options.set(label, value)
  }
  const names = new Set(pageFonts.map((family) => family.replace(/^["']|["']$/g, '').trim()).filter(Boolean))
  for (const name of [...names].sort((a, b) => a.localeCompare(b))) add(name, withFallback(name))
  for (const [label, value] of FAMILIES) add(label, value)
  for (const value of [params.fontFamily, params.sign1FontFamily, params.sign2FontFamily])
    if (value) add(`Custom: ${value}`, value)
  return options
}

function withFallback(name: string): string {
  if (GENERIC.test(name)) return name
  if (name.toLowerCase() === 'arial') return 'Arial, sans-serif'
  return `${name.includes(' ') ? `"${name}"` : name}, Arial, sans-serif`
}
