import type { CompletionRecord } from '@/core/cityCatalogue'
import { formatTime } from '@/core/TimeFormat'
import type { ClueMode } from '../clueMode'

// All paths are drawn on a canvas of 120 by 120 units.

const TURN = 2 * Math.PI

/** Outline of the seal: a disc with a scalloped edge. */
export const sealScallopPath = (() => {
  const lobes = 20
  const at = (radius: number, lobe: number) => {
    const angle = (lobe / lobes) * TURN
    return `${60 + radius * Math.cos(angle)} ${60 + radius * Math.sin(angle)}`
  }
  const edge = Array.from({ length: lobes }, (_, lobe) => `Q ${at(57, lobe + 0.5)} ${at(52, lobe + 1)}`)
  return `M ${at(52, 0)} ${edge.join(' ')} Z`
})()

export const sealStarPath = (() => {
  const points = Array.from({ length: 10 }, (_, i) => {
    const radius = i % 2 ? 3.6 : 7.5
    const angle = (i / 10 - 0.25) * TURN
    return `${(60 + radius * Math.cos(angle)).toFixed(2)} ${(38 + radius * Math.sin(angle)).toFixed(2)}`
  })
  return `M ${points.join(' L ')} Z`
})()

export const SEAL_HEART =
  'M60 35 C 56.5 30, 51 31.5, 51 36 C 51 40.5, 56 43.5, 60 47 C 64 43.5, 69 40.5, 69 36 C 69 31.5, 63.5 30, 60 35 Z'

/** What a seal is given for: the soulmate found, or every landmark visited on dates. */
export type SealKind = 'city' | 'dates'

const TIMES = {
  city: { full: 'playTime', half: 'halfCluesPlayTime', off: 'noCluesPlayTime' },
  dates: { full: 'datesPlayTime', half: 'datesHalfCluesPlayTime', off: 'datesNoCluesPlayTime' },
} as const satisfies Record<SealKind, Record<ClueMode, keyof CompletionRecord>>

/** Whether the player has visited every landmark of the city on dates, in any clue mode. */
export const hasDatesSeal = (record: CompletionRecord = {}): boolean =>
  Object.values(TIMES.dates).some((time) => record[time])

/** The best time in this clue mode. Null if the seal was earned only in others. */
export function sealTime(kind: SealKind, mode: ClueMode, record: CompletionRecord = {}): string | null {
  const time = record[TIMES[kind][mode]]
  return time ? formatTime(time) : null
}

/** Font size with which a time fits into the ring of the seal. */
export const sealTimeSize = ({ length }: string): number => (length <= 5 ? 24 : length === 6 ? 20 : 17)

/** Font size with which the clue mode fits into the foot of the ring. Asian characters are wider. */
export const sealLabelSize = ({ length }: string, isAsian: boolean): number =>
  Math.min(isAsian ? 8.5 : 10, 118 / length)
