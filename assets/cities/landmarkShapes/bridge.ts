import type { Shape } from './Sculptor'

const DECK = 3

/** A bridge along its width. A tall one has two towers, from which the deck hangs. */
export const bridge: Shape = (s, { width, depth, height }) => {
  s.solid()
  const wide = Math.max(4, depth)
  for (const edge of [-1, 1]) s.box(0, edge * (wide / 2 - 0.4), width, 0.8, -1, DECK)
  if (height < 20) {
    const piers = Math.max(2, Math.round(width / 45))
    for (let i = 1; i < piers; i++) s.box((i / piers - 0.5) * width, 0, 5, wide + 3, -1, 0.2)
    return
  }
  for (const side of [-1, 1]) {
    const x = 0.17 * width * side
    for (const edge of [-1, 1]) {
      const z = edge * (wide / 2 + 1)
      s.box(x, z, 9, 5, -1, 0.78 * height)
      s.pyramid(x, z, 9, 5, 0.78 * height, height)
      s.beam([x, 0.66 * height, z], [side * 0.5 * width, DECK, z], 1.2)
      s.box(0, z, 0.34 * width, 2, 0.62 * height, 0.67 * height)
    }
    s.gabled(x, 0, 9, wide, 0.45 * height, 0.78 * height, 0.92 * height)
  }
}
