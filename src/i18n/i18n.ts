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

/** Languages that players can choose, each with its own name. */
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

/** All texts of the game: `$t` in templates, `i18n.global.t` elsewhere. Missing translations are shown in English. */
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

/** Sets the first language. Call it before the page shows any text. The language of the device doesn't count. */
export async function startLanguage(): Promise<void> {
  const steamLocale = getSteamLocale()
  await show(storedLocale() || steamLocale || 'en')
}

/** Changes and stores the language. It may be called during a game. */
export async function setLocale(code: string): Promise<void> {
  storeLocale(code)
  await show(code)
}

let newest = ''

/** Shows the page in a language, once its texts have loaded. */
async function show(code: string): Promise<void> {
  newest = code
  const { availableLocales, setLocaleMessage, locale } = i18n.global
  if (!availableLocales.includes(code)) {
    const messages = await fileOf(code)?.().catch(() => null) // without a connection the texts are in English
    if (messages) setLocaleMessage(code, messages)
  }
  if (code !== newest) return // another language was chosen meanwhile
  locale.value = code
  void ensureNameTables(code) // names of places follow when they have loaded
  loadCjkFonts(code)
}

/** The current language if it has texts, else English. It is safe for formatting numbers, unlike a stored code. */
export function currentLocale(): string {
  const { locale, availableLocales } = i18n.global
  return availableLocales.includes(locale.value) ? locale.value : 'en'
}

/** Phrases of a list, without placeholders or plurals; empty if there is no such list. */
export function getMessageList(key: string): string[] {
  const list: unknown = i18n.global.tm(key)
  return Array.isArray(list) ? list : []
}
