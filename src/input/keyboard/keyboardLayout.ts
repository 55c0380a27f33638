type LayoutMap = ReadonlyMap<string, string>

let request: Promise<LayoutMap | null> | undefined
let layout: LayoutMap | null = null

/** Asks the browser, once a page, what is printed on the player's keys. Not every browser tells. */
export function loadKeyboardLayoutMap(): Promise<LayoutMap | null> {
  request ??= askForLayout()
  return request
}

async function askForLayout(): Promise<LayoutMap | null> {
  const { keyboard } = navigator as Navigator & { keyboard?: { getLayoutMap?(): Promise<LayoutMap> } }
  try {
    layout = (await keyboard?.getLayoutMap?.()) ?? null
  } catch {
    // Refused, as in a frame of another site: the labels stay American.
  }
  return layout
}

/** What the key shows on the player's keyboard: KeyW is Z on a French one. The fallback until the layout is known. */
export function keyboardLayoutLabel(code: string, fallback: string): string {
  return layout?.get(code)?.toUpperCase() || fallback
}
