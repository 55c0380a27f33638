/*
 * Lofts a hull from a narrower outline below the water up to the deck, then adds masts and yards,
 * all as shares of the landmark's size.
 */
import type { Shape } from './Sculptor'

const hull = (length: number, wide: number): [number, number][] => [
  [-0.5 * length, -0.3 * wide],
  [-0.42 * length, -0.5 * wide],
  [0.3 * length, -0.5 * wide],
  [0.5 * length, 0],
  [0.3 * length, 0.5 * wide],
  [-0.42 * length, 0.5 * wide],
  [-0.5 * length, 0.3 * wide],
]

/** A ship with three masts that lies along its longer side. */
export const ship: Shape = (s, { width, depth, height }) => {
  const length = Math.max(width, depth)
  const wide = Math.min(width, depth)
  // A quarter turn, not a swap of x and z: a swap would mirror the outline and reverse its order.
  const lie = (outline: [number, number][]): [number, number][] =>
    width >= depth ? outline : outline.map(([x, z]) => [-z, x])
  const deck = 0.14 * height
  s.loft([
    { y: -0.5, outline: lie(hull(0.94 * length, 0.7 * wide)) },
    { y: deck, outline: lie(hull(length, wide)) },
  ])
  for (const at of [-0.28, 0.02, 0.28]) {
    const [[x, z]] = lie([[at * length, 0]])
    // The mast near the middle reaches 0.99 of the height, the outer two 0.86.
    s.box(x, z, 0.8, 0.8, deck, height * (1 - Math.abs(at) / 2))
    for (const share of [0.4, 0.62]) {
      const [[ax, az], [bx, bz]] = lie([
        [at * length, -0.7 * wide],
        [at * length, 0.7 * wide],
      ])
      s.beam([ax, share * height, az], [bx, share * height, bz], 0.4)
    }
  }
}
