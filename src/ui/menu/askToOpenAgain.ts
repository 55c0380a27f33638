import { i18n } from '@/i18n/i18n'

/** After a click whose code can't be had: a new version may have taken the place of this page's files. */
export function askToOpenAgain(error: unknown): void {
  console.error('The game could not be loaded:', error)
  if (confirm(i18n.global.t('game.loadFailed'))) location.reload()
}

/** What browsers say when an `import()` finds no file. */
export const isCodeMissing = (error: unknown): boolean =>
  error instanceof TypeError && /imported module|module script/i.test(error.message)
