import type { Shape } from './Sculptor'

/** Four legs of iron that lean together, with platforms between them and a mast on top. */
export const lattice: Shape = (s, { width, height }) => {
  /** Half the distance between the legs: they grow steeper on their way up. */
  const reach = (share: number) => (width / 2) * 0.86 * (1 - share) ** 2.6 + 0.012 * height
  const levels = [0, 0.09, 0.18, 0.27, 0.36, 0.47, 0.59, 0.72, 0.86]
  for (const [i, low] of levels.slice(0, -1).entries()) {
    const high = levels[i + 1]
    const [a, b, y, top] = [reach(low), reach(high), low * height, high * height]
    const thick = 0.055 * width * (1 - 0.8 * low)
    const corners: [number, number][] = [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ]
    corners.forEach(([x, z], k) => {
      const [nx, nz] = corners[(k + 1) % 4]
      s.beam([x * a, y, z * a], [x * b, top, z * b], thick)
      if (i < 2) return // visitors walk in between the legs
      s.beam([x * a, y, z * a], [nx * b, top, nz * b], 0.35 * thick)
      s.beam([nx * a, y, nz * a], [x * b, top, z * b], 0.35 * thick)
    })
  }
  for (const share of [0.18, 0.36, 0.86]) {
    const side = 2 * reach(share) + 0.05 * width
    s.box(0, 0, side, side, share * height, (share + 0.018) * height)
  }
  s.box(0, 0, 0.03 * width, 0.03 * width, 0.878 * height, height)
}
