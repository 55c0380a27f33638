import { desktopShell } from '@/host/desktopShell'

const renamed = new Map([
  ['zh', 'zh-CN'],
  ['zh_tw', 'zh-TW'],
  ['pt_br', 'pt-BR'],
])

/** Language of the Steam client; undefined without one. */
export function getSteamLocale(): string | undefined {
  const shell = desktopShell()
  if (!shell?.getSteamLanguage) return undefined
  try {
    const code = shell.getSteamLanguage()
    return renamed.get(code) ?? (code || 'en')
  } catch (error) {
    console.warn('Steam language fetch failed, defaulting to English', error)
    return 'en'
  }
}
