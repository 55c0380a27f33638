import { Vector3 } from 'three'
import { mix } from '@/core/maths'
import { drawnBy } from '../curve'
import type { Surface } from '../Surface'
import { onPatch } from './atlas'
import { FRONT, over, skin } from './form'

const BODY_ROWS = 150
const AROUND = 64
/** The first cross-section of the body. Those before it are hidden in the tail. */
const FIRST = 0.3

export function addBody(surface: Surface): void {
  surface.rings(BODY_ROWS, AROUND, (row, step) => {
    const section = FIRST + ((FRONT - FIRST) * row) / (BODY_ROWS - 1)
    const turn = step / AROUND
    return {
      at: skin(section, -2 * Math.PI * turn),
      section,
      bones: {},
      uv: onPatch('body', section / FRONT, 1 - Math.abs(1 - 2 * turn)),
    }
  })
}

/**
 * The folded wing from its bend to its tip: section of the body, upper and lower edge in radians from the spine, height
 * above the skin.
 */
const fold = drawnBy([
  [8.5, 1.3, 1.45, -0.1],
  [8.2, 0.92, 1.78, 0.25],
  [7.4, 0.56, 2.03, 0.5],
  [6.3, 0.36, 2.14, 0.6],
  [5, 0.24, 2.1, 0.62],
  [3.8, 0.17, 2.05, 0.6],
  [2.7, 0.17, 1.98, 0.55],
  [1.7, 0.22, 1.85, 0.45],
  [0.8, 0.4, 1.6, 0.32],
  [0, 0.75, 1.2, 0.15],
])
const FOLD_END = 9
const WING_ROWS = 100
const WING_ACROSS = 36

/** Upper and lower edge of the folded wing over a section of the body, in radians from the spine. */
export function edgesOfFold(section: number): { upper: number; lower: number } {
  let [from, to] = [0, FOLD_END]
  for (let i = 0; i < 12; i++) {
    const place = (from + to) / 2
    if (fold(place)[0] > section) from = place
    else to = place
  }
  const [, upper, lower] = fold(from)
  return { upper, lower }
}

/** Adds the folded left wing: a shell over the flank, with an inner side. */
export function addFoldedWing(surface: Surface): void {
  surface.rings(WING_ROWS, 2 * WING_ACROSS, (row, step) => {
    const along = row / (WING_ROWS - 1)
    const [section, upper, lower, height] = fold(FOLD_END * (1 - along))
    const isOutside = step < WING_ACROSS
    const down = (isOutside ? WING_ACROSS - 1 - step : step - WING_ACROSS) / (WING_ACROSS - 1)
    const vault = (1 - Math.abs(2 * down - 1) ** 3) ** 0.5
    const lift = isOutside ? height * vault : -0.25 * vault
    return {
      at: over(section, mix(upper, lower, down), lift),
      section,
      bones: {},
      uv: onPatch('wing', along, down),
    }
  })
}

/** Cross-sections of the tail from the rump to its end: position ahead and up, half width, half thickness. */
const tail = drawnBy([
  [-7, 8.6, 2.2, 0.5],
  [-10, 7.1, 2.5, 0.5],
  [-13, 5.8, 2.75, 0.4],
  [-16, 4.7, 2.95, 0.3],
  [-18.6, 3.8, 3.05, 0.2],
  [-20.4, 3.2, 3.05, 0.12],
  [-21.2, 2.9, 2.95, 0.08],
  [-21.4, 2.85, 2.8, 0.01],
])
const TAIL_END = 7
const TAIL_ROOT = -7
const TAIL_LENGTH = 14.4
const TAIL_ROWS = 30
const TAIL_AROUND = 32

export function addTail(surface: Surface): void {
  surface.rings(TAIL_ROWS, TAIL_AROUND, (row, step) => {
    const along = 1 - row / (TAIL_ROWS - 1)
    const [z, y, halfWidth, halfHeight] = tail(TAIL_END * along)
    const angle = (2 * Math.PI * step) / TAIL_AROUND
    const side = -Math.sin(angle)
    const round = 0.9 * along ** 4 * side ** 4
    const at = new Vector3(halfWidth * side, y + halfHeight * Math.cos(angle) - 0.35 * side * side, z + round)
    return {
      at,
      section: 0,
      bones: {},
      uv: onPatch('tail', (TAIL_ROOT - z) / TAIL_LENGTH, 1 - Math.abs(1 - (2 * step) / TAIL_AROUND)),
    }
  })
}
