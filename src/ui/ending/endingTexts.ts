import { currentLocale, i18n } from '@/i18n/i18n'

export interface PlayTime {
  hours: number
  minutes: number
  seconds: number
}

/** Result of a game in which the players look for each other. */
export interface FindEachOtherResult {
  finderName: string
  foundName: string
  isFinderLocalPlayer: boolean
  isFoundLocalPlayer: boolean
}

export function victoryTitle(result: FindEachOtherResult | null): string {
  const { t } = i18n.global
  if (!result) return t('gameOver.congratulations')
  const { finderName, foundName } = result
  if (result.isFinderLocalPlayer) return t('gameOver.youFound', { name: foundName })
  if (result.isFoundLocalPlayer) return t('gameOver.foundYou', { name: finderName })
  return t('gameOver.finderFound', { finderName, foundName })
}

export const formatCount = (count: number): string => count.toLocaleString(currentLocale())

/** The sentence "After 5 minutes and 3 seconds, …", in three lines. */
export function timeSentence({ hours, minutes, seconds }: PlayTime, pigeons: number): string {
  const { t } = i18n.global
  const hoursUnit = t('units.hours', hours)
  const sentence = t('gameOver.afterTime', {
    hours,
    minutes,
    seconds,
    count: formatCount(pigeons),
    hoursUnit,
    minutesUnit: t('units.minutes', minutes),
    secondsUnit: t('units.seconds', seconds),
    pigeonsUnit: t('units.pigeons', pigeons),
  })
  return hours > 0 ? sentence : withoutHours(sentence, hoursUnit)
}

/** Removes the hours from the sentence, and the comma before "and" that some languages have: two units need none. */
const withoutHours = (sentence: string, hoursUnit: string): string =>
  sentence
    .replace(new RegExp(`(?<!\\d)0\\s*${hoursUnit}\\s*[,、]?\\s*`), '')
    .replace(', and ', ' and ')
    .replace(', e ', ' e ')
    .replace(', и ', ' и ')
