import { writeNumber } from '@/core/writeNumber'

/** Written out, as the device groups digits; from a hundred thousand on in thousands, with one decimal. */
export const formatScore = (score: number): string =>
  score < 100_000 ? writeNumber(score) : `${(score / 1000).toFixed(1)}k`
