/** Index of the plural form for a count. Russian has three forms: 1 голубь, 2 голубя, 5 голубей. */
export function russianPlural(count: number, forms: number): number {
  if (forms < 3) return count === 1 ? 0 : 1
  const ones = count % 10
  const tens = Math.floor((count % 100) / 10)
  if (ones === 1 && tens !== 1) return 0
  return ones >= 2 && ones <= 4 && tens !== 1 ? 1 : 2
}
