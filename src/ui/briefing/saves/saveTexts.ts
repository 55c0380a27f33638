import { writeNumber } from '@/core/writeNumber'
import type { AutosaveEntry } from '@/state/saves/record'

/** A saved game in the list. Very old ones lack almost all fields. */
export type SavedGame = { id: string; isAutosave?: true } & Partial<Omit<AutosaveEntry, 'payload'>> & {
    payload?: Partial<AutosaveEntry['payload']>
  }

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Seconds as "12:30", and from an hour on as "1:02:05". */
export function formatElapsed(elapsed?: number): string {
  if (elapsed === undefined) return '--:--'
  const seconds = Math.max(0, Math.floor(elapsed))
  const hours = Math.floor(seconds / 3600)
  const minutes = Math.floor((seconds % 3600) / 60)
  return `${hours ? `${hours}:${twoDigits(minutes)}` : minutes}:${twoDigits(seconds % 60)}`
}

/** Formats a score with the digit grouping of the player's device, whatever language the game has. */
export const formatScore = (score = 0): string => writeNumber(score)

export const formatTimestamp = (timestamp: number): string =>
  new Date(timestamp).toLocaleString(undefined, { dateStyle: 'medium', timeStyle: 'short' })

/** Whether the game is played with half of the clues. */
export const hasHalfClues = ({ cluesEnabled, clueDensity = 1 }: Partial<AutosaveEntry['payload']> = {}): boolean =>
  cluesEnabled !== false && clueDensity < 1
