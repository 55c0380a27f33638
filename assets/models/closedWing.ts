import { mix } from '@/core/maths'
import { bodyBones, onFlank } from './body'
import { through } from './curve'
import { blade } from './feather'
import type { Surface } from './Surface'

/**
 * The folded flight feathers as one shell over the flank: place along the body, upper and lower edge in degrees down
 * from the spine, and how far it stands out.
 */
const shell = through([
  [0, 0.4, 34, 74, 0],
  [1, -0.9, 10, 88, 0.3],
  [2, -2.4, 8, 84, 0.36],
  [3, -4.8, 12, 66, 0.32],
  [4, -7.2, 22, 50, 0.24],
  [5, -9.6, 30, 34, 0.1],
])

/** Cross-section of the shell, from its upper to its lower edge: share of the way, and share of the shell's height. */
const section = [
  [0, 0],
  [0.3, 0.6],
  [0.75, 1],
  [1, 0],
]

/**
 * Rows of coverts on the shell, from the lowest layer up: where the feathers begin, how far they reach back, and by how
 * many degrees they rise.
 */
const rows = [
  { from: 0.6, length: 4.4, rise: 22, count: 3 },
  { from: 0.9, length: 2.8, rise: 14, count: 4 },
  { from: 1.7, length: 2, rise: 8, count: 4 },
]

/** Adds the folded left wing with few vertices, for birds seen from far away. */
export function addLowPolyClosedWing(surface: Surface): void {
  surface.sheet(6, section.length, (row, step) => {
    const [z, upper, lower, lift] = shell(row)
    const [across, height] = section[step]
    return vertex(z, mix(upper, lower, across), height * lift)
  })
  for (const [row, { from, length, rise, count }] of rows.entries()) {
    for (let i = 0; i < count; i++) {
      const upper = i / (count - 1)
      const down = mix(82, 32, upper)
      const tip = mix(0.36, 0.08, upper) + 0.03 * row
      const width = 2.4 / count
      blade(surface, { length, leading: width, trailing: width, isLowPoly: true }, (along, across, height) => {
        const lift = mix(-0.15, tip, along / length)
        return vertex(from - along, down - (rise * along) / length + across * 24, lift + height)
      })
    }
  }
}

const vertex = (z: number, degrees: number, height: number) => ({
  at: onFlank(z, degrees, height),
  bones: bodyBones(Math.max(-4.8, Math.min(0.9, z))),
})
