/*
 * Tests the choice of language, the fallback to English, plurals and raw phrase lists on the real
 * `i18n` instance. All tests share that instance: the locale is reset after each one, but messages
 * added under codes such as "xx" or "ru" stay. Storage and the desktop app are replaced by stubs.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { currentLocale, getMessageList, i18n, LANGUAGE_OPTIONS, setLocale, startLanguage } from './i18n'

vi.mock('./cjkFonts') // fonts need a page

const { t } = i18n.global

const stubStorage = (entries: Record<string, string> = {}) => {
  const map = new Map(Object.entries(entries))
  // A missing key must give null, as in a browser. `set` is bound because it would otherwise run
  // with the stub as `this` and throw.
  vi.stubGlobal('localStorage', { getItem: (key: string) => map.get(key) ?? null, setItem: map.set.bind(map) })
  return map
}

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  i18n.global.locale.value = 'en'
})

test('the language is the last choice, else that of Steam, else English', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const steam = (getSteamLanguage: () => string) => ({ getSteamLanguage })
  const fails = () => {
    throw new Error('The client is gone.')
  }
  // Null means that nothing is stored. An empty stored choice counts as none, so "pt_br" from
  // Steam leads to "pt-BR".
  const cases: [chosen: string | null, shell: object | undefined, language: string][] = [
    [null, undefined, 'en'],
    [null, {}, 'en'],
    ['fr', steam(() => 'ja'), 'fr'],
    [null, steam(() => 'zh'), 'zh-CN'],
    [null, steam(() => 'zh_tw'), 'zh-TW'],
    ['', steam(() => 'pt_br'), 'pt-BR'],
    [null, steam(() => 'ko'), 'ko'],
    [null, steam(() => ''), 'en'],
    [null, steam(fails), 'en'],
  ]
  for (const [chosen, desktopShell, language] of cases) {
    vi.stubGlobal('desktopShell', desktopShell)
    const stored = stubStorage(chosen === null ? {} : { selectedLanguage: chosen })
    await startLanguage()
    expect(i18n.global.locale.value).toBe(language)
    // Starting leaves the storage as it was: a language taken from Steam is not saved as the
    // player's choice.
    expect(stored.get('selectedLanguage') ?? null).toBe(chosen)
  }
  // Of all the cases, only the Steam call that throws gives a warning; an empty answer passes
  // silently.
  expect(warn).toHaveBeenCalledOnce()
})

test('a page without storage has texts and can change its language', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const denied = () => {
    throw new DOMException('Access is denied for this document.', 'SecurityError')
  }
  vi.stubGlobal('localStorage', { getItem: denied, setItem: denied })
  await startLanguage()
  expect(i18n.global.locale.value).toBe('en')
  await setLocale('fr')
  expect(i18n.global.locale.value).toBe('fr')
  // Starting and changing the language without storage give one warning together.
  expect(warn).toHaveBeenCalledOnce()
})

test('missing texts and unknown languages are shown in English', async () => {
  const stored = stubStorage()
  // Registering the messages makes "xx" an available locale, so `setLocale` looks for no file.
  i18n.global.setLocaleMessage('xx', { pauseMenu: { resume: 'Xesume' }, rejections: { phrases: ['x'], community: [] } })

  await setLocale('xx')
  expect([currentLocale(), stored.get('selectedLanguage')]).toEqual(['xx', 'xx'])
  expect([t('pauseMenu.resume'), t('pauseMenu.mainMenu')]).toEqual(['Xesume', 'Main Menu'])
  expect(t('pauseMenu.resume', {}, { locale: 'en' })).toBe('Resume')
  // A key that English lacks too comes back as the key itself.
  expect(t('pauseMenu.flyAway')).toBe('pauseMenu.flyAway')
  expect(getMessageList('rejections.phrases')).toEqual(['x'])
  // An empty list counts as found, not as a missing translation.
  expect(getMessageList('rejections.community')).toEqual([])

  // There is no file for this code, yet it becomes the locale. `currentLocale` then answers "en";
  // passing "es_419" itself to `toLocaleString` would throw a RangeError, as the underscore is not
  // valid in a language tag.
  await setLocale('es_419')
  expect(t('pauseMenu.resume')).toBe('Resume')
  expect((1234).toLocaleString(currentLocale())).toBe('1,234')
  expect(LANGUAGE_OPTIONS[0]).toEqual({ value: 'en', label: 'English' })
})

test('texts contain names and counts', () => {
  const unit = (key: string, count: number) => t(`units.${key}`, count)
  // Zero takes the plural form in English.
  expect([0, 1, 2].map((count) => unit('hours', count))).toEqual(['hours', 'hour', 'hours'])
  expect(t('cities.london-abridged.subtitle')).toBe('United Kingdom')
  expect(
    t('gameOver.afterTime', {
      hours: 0,
      hoursUnit: unit('hours', 0),
      minutes: 1,
      minutesUnit: unit('minutes', 1),
      seconds: 30,
      secondsUnit: unit('seconds', 30),
      count: '1,204',
      pigeonsUnit: unit('pigeons', 1204),
    }).split('\n'),
  ).toEqual([
    'After 0 hours, 1 minute, and 30 seconds,',
    'encountering 1,204 pigeons along the way,',
    'you found who you were looking for.',
  ])
})

test('Russian has three plural forms', () => {
  // Replaces the whole Russian table, and the locale is set directly so that no file is loaded
  // over it.
  i18n.global.setLocaleMessage('ru', { three: 'голубь | голубя | голубей', two: 'один | много' })
  i18n.global.locale.value = 'ru'
  const counts = (key: string, form: string) =>
    [0, 1, 2, 4, 5, 11, 12, 14, 19, 20, 21, 22, 24, 25, 101, 111, 112].filter((count) => t(key, count) === form)
  // The last digit decides, except from 11 to 14: 21 and 101 take the first form, 11 and 111 the
  // third.
  expect(counts('three', 'голубь')).toEqual([1, 21, 101])
  expect(counts('three', 'голубя')).toEqual([2, 4, 22, 24])
  expect(counts('three', 'голубей')).toEqual([0, 5, 11, 12, 14, 19, 20, 25, 111, 112])
  // With two forms the first is for exactly 1, so 21 takes the second.
  expect(counts('two', 'один')).toEqual([1])
  // This Russian table has no units, so the English text with its two forms is used, and 5 must
  // not ask for a third.
  expect([0, 1, 2, 5].map((count) => t('units.hours', count))).toEqual(['hours', 'hour', 'hours', 'hours'])
})

test('the phrases of a list are returned unchanged', () => {
  // In `t`, these characters would be read as plural separators, links and placeholders.
  const phrases = ['no.', 'no | thank you', '*leaves* @_@ {:|']
  i18n.global.setLocaleMessage('yy', { phrases })
  i18n.global.locale.value = 'yy'
  expect(getMessageList('phrases')).toEqual(phrases)
  // A group of texts, a single text and a missing key all give an empty list.
  expect(['pauseMenu', 'pauseMenu.resume', 'nowhere.at.all'].map(getMessageList)).toEqual([[], [], []])
})
