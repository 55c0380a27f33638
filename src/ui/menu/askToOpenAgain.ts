import { i18n } from '@/i18n/i18n'

/** Offers to reload the page when code can't be loaded: a new version may have replaced the page's files. */
export function askToOpenAgain(error: unknown): void {
  console.error('The game could not be loaded:', error)
  if (confirm(i18n.global.t('game.loadFailed'))) location.reload()
}

/** Whether an error means that an `import()` found no file. Browsers tell it only by their messages. */
export const isCodeMissing = (error: unknown): boolean =>
  error instanceof TypeError && /imported module|module script/i.test(error.message)
