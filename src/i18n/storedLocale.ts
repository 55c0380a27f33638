import { readStored, storeValue } from '@/core/storage'

const storageKey = 'selectedLanguage'

/** What the player chose last. */
export const storedLocale = (): string | null => readStored(storageKey)

export const storeLocale = (code: string): void => storeValue(storageKey, code)
