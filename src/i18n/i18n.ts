import { createI18n } from 'vue-i18n'
import { loadCjkFonts } from './cjkFonts'
import english from './locales/en.json'
import { ensureNameTables } from './places/nameTables'
import { russianPlural } from './pluralRules'
import { getSteamLocale } from './steamLocale'
import { storedLocale, storeLocale } from './storedLocale'

type Messages = { [key: string]: Messages | string | string[] }

/** The texts of each language. A file is loaded when the player first chooses its language. */
const files = import.meta.glob<Messages>(['./locales/*.json', '!./locales/en.json'], { import: 'default' })
const fileOf = (code: string) => files[`./locales/${code}.json`]

/** The languages players choose from, each by its own name. */
export const LANGUAGE_OPTIONS = [
  { value: 'en', label: 'English' },
  { value: 'fr', label: 'Français' },
  { value: 'de', label: 'Deutsch' },
  { value: 'es', label: 'Español' },
  { value: 'ja', label: '日本語' },
  { value: 'ko', label: '한국어' },
  { value: 'pt-BR', label: 'Português (Brasil)' },
  { value: 'ru', label: 'Русский' },
  { value: 'zh-CN', label: '简体中文' },
  { value: 'zh-TW', label: '繁體中文' },
]

/** Every text of the game: `$t` in a template, `i18n.global.t` elsewhere. What a language lacks is said in English. */
export const i18n = createI18n<[Messages], string, false>({
  legacy: false,
  locale: 'en',
  fallbackLocale: 'en',
  messages: { en: english },
  pluralRules: { ru: russianPlural },
  missingWarn: false,
  fallbackWarn: false,
  warnHtmlMessage: false,
})

/** Before the page shows its first text. The language is never taken from the device. */
export async function startLanguage(): Promise<void> {
  const steamLocale = getSteamLocale()
  await show(storedLocale() || steamLocale || 'en')
}

/** The player picks another language, even while playing. */
export async function setLocale(code: string): Promise<void> {
  storeLocale(code)
  await show(code)
}

let newest = ''

/** The page changes in one go, once the words are there. */
async function show(code: string): Promise<void> {
  newest = code
  const { availableLocales, setLocaleMessage, locale } = i18n.global
  if (!availableLocales.includes(code)) {
    const messages = await fileOf(code)?.().catch(() => null) // without a connection it stays English
    if (messages) setLocaleMessage(code, messages)
  }
  if (code !== newest) return // somebody was quicker
  locale.value = code
  void ensureNameTables(code) // the names follow when they are there
  loadCjkFonts(code)
}

/** A language that has its texts, whatever was stored: safe to format numbers with. */
export function currentLocale(): string {
  const { locale, availableLocales } = i18n.global
  return availableLocales.includes(locale.value) ? locale.value : 'en'
}

/** A list of phrases, as they stand: nothing in them is a placeholder or a plural. Without such a list, none. */
export function getMessageList(key: string): string[] {
  const list: unknown = i18n.global.tm(key)
  return Array.isArray(list) ? list : []
}
