import { keyCodeGlyph } from './keyBindings'

type LayoutMap = ReadonlyMap<string, string>

let request: Promise<LayoutMap | null> | undefined
let layout: LayoutMap | null = null

/** Asks the browser, once a page, what is printed on the player's keys. Not every browser tells. */
export function loadKeyboardLayoutMap(): Promise<LayoutMap | null> {
  request ??= askForLayout()
  return request
}

async function askForLayout(): Promise<LayoutMap | null> {
  try {
    const { keyboard } = navigator as Navigator & { keyboard?: { getLayoutMap?(): Promise<LayoutMap> } }
    layout = (await keyboard?.getLayoutMap?.()) ?? null
  } catch {
    // Refused, as in a frame of another site: the labels stay American.
  }
  return layout
}

/** What the key shows on the player's keyboard: KeyW is Z on a French one. The fallback until the layout is known. */
export function keyboardLayoutLabel(code: string, fallback: string): string {
  const character = layout?.get(code)
  const capital = character?.toUpperCase()
  return (capital?.length === 1 ? capital : character) || fallback // keys with an ß have no SS on them
}

/** A short label for any key, as it is printed. */
export const printedKey = (code: string | undefined): string =>
  code ? keyboardLayoutLabel(code, keyCodeGlyph(code)) : ''
