/*
 * Draws two ships whose length runs along z, with the bow at the positive end. Both begin with the
 * same `hull` and set a deck and its buildings on it in shares of the landmark's size. Gun barrels
 * keep a fixed thickness and aeroplanes a fixed size, whatever the ship measures.
 */
import { sides } from './parts'
import type { Outline, Sculptor, Shape } from './Sculptor'

/** A warship with guns at both ends of two funnels. Its bow points where the landmark's front looks. */
export const warship: Shape = (s, { width, depth: length, height }) => {
  s.solid()
  hull(s, width, length, 0.16 * height)
  const deck = 0.16 * height
  s.box(0, 0, 0.62 * width, 0.42 * length, deck, 0.32 * height)
  s.box(0, 0.12 * length, 0.5 * width, 0.09 * length, 0.32 * height, 0.56 * height)
  s.box(0, 0.12 * length, 0.6 * width, 0.04 * length, 0.5 * height, 0.54 * height)
  for (const z of [0.02, -0.1]) {
    s.turned(0, z * length, 10, [0.3 * width, 0.3 * height], [0.26 * width, 0.62 * height])
    s.beam([0, 0.3 * height, (z + 0.045) * length], [0, height, (z + 0.04) * length], 0.7)
    // The mast leans from z + 0.045 at its foot to z + 0.04 at its top. At 0.8 of the height it is
    // near 0.041, where this crossbar meets it.
    s.beam([-0.3 * width, 0.8 * height, (z + 0.041) * length], [0.3 * width, 0.8 * height, (z + 0.041) * length], 0.4)
  }
  // `rise` lifts the two inner turrets, and `way` points the guns away from the middle. At a
  // height of 40 the inner barrels start at 11.8 and pass over the outer turrets, which end at
  // 9.2.
  for (const [z, rise, way] of [
    [0.32, 0, 1],
    [0.25, 0.09, 1],
    [-0.25, 0.09, -1],
    [-0.32, 0, -1],
  ]) {
    const y = deck + rise * height
    s.hipped(0, z * length, 0.38 * width, 0.045 * length, deck, y + 1.6, y + 2.8, 0.8)
    for (const x of [-0.1, 0, 0.1])
      s.beam([x * width, y + 1.8, z * length], [x * width, y + 2.6, (z + 0.06 * way) * length], 0.45, false)
  }
}

/** An aircraft carrier: a flat deck over the whole length, a bridge on one side, and aeroplanes in rows. */
export const carrier: Shape = (s, { width, depth: length, height }) => {
  s.solid()
  const deck = 0.3 * height
  hull(s, 0.7 * width, length, 0.8 * deck)
  s.box(0, -0.01 * length, 0.9 * width, 0.93 * length, 0.8 * deck, deck)
  const island = 0.36 * width
  s.box(island, 0.04 * length, 0.14 * width, 0.16 * length, deck, 0.52 * height)
  s.box(island, 0.07 * length, 0.12 * width, 0.06 * length, 0.52 * height, 0.66 * height)
  s.beam([island, 0.5 * height, 0.04 * length], [island, height, 0.04 * length], 1)
  for (let i = 0; i < 12; i++) {
    // The aeroplanes alternate between two rows, from 0.4 of the length near the bow to -0.392
    // near the stern.
    const [x, z] = [(i % 2 ? 0.06 : -0.26) * width, (0.4 - 0.072 * i) * length]
    s.limb(5, [[x, deck + 1.8, z - 7], 0.6], [[x, deck + 1.8, z], 1.8], [[x, deck + 1.6, z + 7], 0.3])
    for (const side of sides)
      s.face(
        [x, deck + 1.9, z + 2],
        [x, deck + 1.9, z - 4],
        [x + side * 5, deck + 1.9, z - 4.6],
        [x + side * 5, deck + 1.9, z - 3],
      )
  }
}

/**
 * The lower outline is narrower and its bow ends at 0.47 instead of 0.5, so the sides flare and
 * the stem leans forward.
 */
function hull(s: Sculptor, width: number, length: number, top: number): void {
  const outline = (beam: number, bow: number): Outline =>
    [
      [-0.36, -0.5],
      [0.36, -0.5],
      [0.5, -0.3],
      [0.5, 0.2],
      [0.3, 0.38],
      [0.02, bow],
      [-0.02, bow],
      [-0.3, 0.38],
      [-0.5, 0.2],
      [-0.5, -0.3],
    ].map(([x, z]) => [x * width * beam, z * length] as const)
  s.loft([
    { y: -1, outline: outline(0.84, 0.47) },
    { y: top, outline: outline(1, 0.5) },
  ])
}
