import { readStored, storeValue } from '@/core/storage'

const storageKey = 'selectedLanguage'

/** Language that the player has chosen last; null for none. */
export const storedLocale = (): string | null => readStored(storageKey)

export const storeLocale = (code: string): void => storeValue(storageKey, code)
