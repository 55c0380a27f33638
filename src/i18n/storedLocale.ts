const storageKey = 'selectedLanguage'

/** What the player chose last. A page may be denied its storage: then the choice lasts until it closes. */
export function storedLocale(): string | null {
  try {
    return localStorage.getItem(storageKey)
  } catch {
    return null
  }
}

export function storeLocale(code: string): void {
  try {
    localStorage.setItem(storageKey, code)
  } catch (error) {
    console.warn("The language couldn't be stored:", error)
  }
}
