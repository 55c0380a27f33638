import { writeNumber } from '@/core/writeNumber'

/** Formats a score: up to 99,999 in full, above that in thousands with one decimal, such as "123.4k". */
export const formatScore = (score: number): string =>
  score < 100_000 ? writeNumber(score) : `${(score / 1000).toFixed(1)}k`
