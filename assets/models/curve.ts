/**
 * A smooth curve through a table, each row of which holds the parameter, then any number of values. It never swings
 * beyond its rows (Steffen's monotone interpolation), so that outlines have no bumps which the table lacks.
 */
export function through(rows: readonly (readonly number[])[]): (t: number) => number[] {
  const slopes = rows.map((row, i) => row.map((_, column) => slopeAt(rows, i, column)))
  return (t) => {
    let i = 0
    while (i < rows.length - 2 && t > rows[i + 1][0]) i++
    const [from, to] = [rows[i], rows[i + 1]]
    const span = to[0] - from[0]
    const u = Math.min(1, Math.max(0, (t - from[0]) / span))
    return from.slice(1).map((start, k) => {
      const end = to[k + 1]
      const [out, into] = [slopes[i][k + 1] * span, slopes[i + 1][k + 1] * span]
      return start + u * (out + u * (3 * (end - start) - 2 * out - into + u * (out + into - 2 * (end - start))))
    })
  }
}

function slopeAt(rows: readonly (readonly number[])[], i: number, column: number): number {
  const steepness = (a: number, b: number) => (rows[b][column] - rows[a][column]) / (rows[b][0] - rows[a][0])
  if (i === 0) return steepness(0, 1)
  if (i === rows.length - 1) return steepness(i - 1, i)
  const [before, after] = [steepness(i - 1, i), steepness(i, i + 1)]
  if (before * after <= 0) return 0
  const [left, right] = [rows[i][0] - rows[i - 1][0], rows[i + 1][0] - rows[i][0]]
  const mean = (before * right + after * left) / (left + right)
  return Math.sign(before) * Math.min(Math.abs(mean), 2 * Math.abs(before), 2 * Math.abs(after))
}

/** Like `through`, for a cycle of length 1: after the last row the curve goes on to the first. */
export function aroundCycle(rows: readonly (readonly number[])[]): (t: number) => number[] {
  const shifted = (by: number) => rows.map(([t, ...values]) => [t + by, ...values])
  const line = through([...shifted(-1), ...rows, ...shifted(1)])
  return (t) => line(t - Math.floor(t))
}

/**
 * A cubic B-spline for rows of values at 0, 1, 2… It is smoother than `through`, but touches only the first and the
 * last row.
 */
export function drawnBy(rows: readonly (readonly number[])[]): (t: number) => number[] {
  const last = rows.length - 1
  const before = rows[0].map((value, k) => 2 * value - rows[1][k])
  const behind = rows[last].map((value, k) => 2 * value - rows[last - 1][k])
  const pulls = [before, ...rows, behind]
  return (t) => {
    const i = Math.min(last - 1, Math.max(0, Math.floor(t)))
    const u = Math.min(1, Math.max(0, t - i))
    const weights = [(1 - u) ** 3, 3 * u ** 3 - 6 * u ** 2 + 4, 3 * (u + u ** 2 - u ** 3) + 1, u ** 3]
    return rows[0].map((_, k) => weights.reduce((sum, weight, j) => sum + (weight * pulls[i + j][k]) / 6, 0))
  }
}
