import { mix } from '@/core/maths'
import { bodyBones, onFlank } from './body'
import { blade } from './feather'
import type { Surface } from './Surface'

interface Lain {
  from: number // place along the body
  down: number // degrees from the spine down the left flank
  rise: number // degrees that it climbs towards its tip
  length: number
  width: number // half
  lift: number
}

/** Layers from the longest, at the bottom, to the shoulder: where they begin, how far they reach and climb, height. */
const layers = [
  { from: 0.3, length: 5, rise: 26, lift: 0.2 },
  { from: 0.9, length: 3.2, rise: 18, lift: 0.3 },
  { from: 1.4, length: 2.2, rise: 12, lift: 0.36 },
  { from: 1.8, length: 1.5, rise: 8, lift: 0.4 },
]

/** The left wing of a bird at rest: every feather lies along the flank, the primaries under all others. */
export function addClosedWing(surface: Surface): void {
  for (let i = 0; i < 6; i++) {
    const [down, rise, length] = [74 - 3 * i, 46 - 3 * i, 8.8 - 0.75 * i]
    layFeather(surface, { from: -1.2 - 0.25 * i, down, rise, length, width: 0.6, lift: 0.08 + 0.03 * i })
  }
  for (let i = 0; i < 10; i++) {
    const upper = i / 9
    for (const layer of layers) {
      const down = mix(90, 14, upper)
      const from = layer.from - 0.5 * upper * upper
      const rise = layer.rise * (1 - upper)
      const lift = layer.lift * mix(1, 0.5, upper * upper) + 0.012 * i
      layFeather(surface, { from, down, rise, length: layer.length, width: 0.62, lift })
    }
  }
}

function layFeather(surface: Surface, { from, down, rise, length, width, lift }: Lain): void {
  blade(surface, { length, leading: width, trailing: width, tip: 0.22 }, (along, across, height) => {
    const z = from - along
    const angle = down - rise * (along / length) + across * 24
    const emerging = Math.min(1, (along + 0.02) / 0.8)
    const at = onFlank(z, angle, (lift + 0.05 * across) * emerging - 0.15 * (1 - emerging) + height)
    return { at, bones: bodyBones(Math.max(-4.8, Math.min(0.9, z))) }
  })
}
