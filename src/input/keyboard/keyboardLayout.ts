import { keyCodeGlyph } from './keyBindings'

type LayoutMap = ReadonlyMap<string, string>

let request: Promise<LayoutMap | null> | undefined
let layout: LayoutMap | null = null

/** Asks the browser, once per page, what is printed on the player's keys. Null: the browser does not tell. */
export function loadKeyboardLayoutMap(): Promise<LayoutMap | null> {
  request ??= askForLayout()
  return request
}

async function askForLayout(): Promise<LayoutMap | null> {
  try {
    const { keyboard } = navigator as Navigator & { keyboard?: { getLayoutMap?(): Promise<LayoutMap> } }
    layout = (await keyboard?.getLayoutMap?.()) ?? null
  } catch {
    // The browser refuses, for example in a frame of another site. Then the labels are those of an American keyboard.
  }
  return layout
}

/** What is printed on a key of the player's keyboard: KeyW is Z on a French one. `fallback`: if that is not known. */
export function keyboardLayoutLabel(code: string, fallback: string): string {
  const character = layout?.get(code)
  const capital = character?.toUpperCase()
  return (capital?.length === 1 ? capital : character) || fallback // the capital of ß would be SS, which is on no key
}

/** A short label for any key, as it is printed on the player's keyboard. */
export const printedKey = (code: string | undefined): string =>
  code ? keyboardLayoutLabel(code, keyCodeGlyph(code)) : ''
