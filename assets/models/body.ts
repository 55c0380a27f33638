import { Vector3 } from 'three'
import { mix, smoothstep } from '@/core/maths'
import { through } from './curve'
import type { Bones, Surface } from './Surface'
import { mirrored, tailFeathers } from './skeleton'

/**
 * Cross-sections of the body from the tail to the face: place along the bird, middle height, half width, rise above the
 * middle, depth below it.
 */
const trunk = through([
  [0, -8.6, 2.86, 0.02, 0.02, 0.02],
  [0.6, -8.3, 2.86, 0.95, 0.13, 0.2],
  [1.5, -7.2, 2.84, 1.42, 0.33, 0.5],
  [3, -5.6, 2.76, 1.72, 0.72, 1.02],
  [4.5, -3.9, 2.6, 2.02, 1.2, 1.6],
  [6, -2.0, 2.46, 2.3, 1.64, 2.1],
  [7.5, -0.1, 2.42, 2.42, 1.86, 2.38],
  [8.7, 1.2, 2.52, 2.08, 1.78, 2.2],
  [9.7, 2.1, 2.74, 1.6, 1.5, 1.74],
  [10.5, 2.8, 2.96, 1.2, 1.24, 1.24],
  [11.2, 3.4, 3.1, 1.04, 1.14, 1.02],
  [12, 4.05, 3.14, 0.98, 1.05, 0.94],
  [12.7, 4.55, 3.08, 0.74, 0.78, 0.72],
  [13.2, 4.82, 3.02, 0.45, 0.46, 0.44],
  [13.5, 4.92, 3.0, 0.02, 0.02, 0.02],
])

const trunkEnd = 13.5
const fineRows = Array.from({ length: 62 }, (_, row) => (trunkEnd * row) / 61)
const lowPolyRows = [0, 3.5, 5.6, 7, 8, 8.8, 9.6, 10.4, 11.1, 11.8, 12.4, 12.9, 13.3, trunkEnd]
const top = 0.9 // exponent of the back's curve; below 1 the back is flat

/** The cross-section at a place along the bird. */
function sectionAt(z: number): number[] {
  let [from, to] = [0, trunkEnd]
  for (let i = 0; i < 20; i++) {
    const t = (from + to) / 2
    if (trunk(t)[0] < z) from = t
    else to = t
  }
  return trunk(from).slice(1)
}

/** Height of the back at a point seen from above. Beside the body it is the height of the flank. */
export function backHeight(x: number, z: number): number {
  const [middle, halfWidth, above] = sectionAt(z)
  return middle + above * Math.max(0, 1 - (x / halfWidth) ** 2) ** (top / 2)
}

/** A point over the left flank: `degrees` down from the spine, and `height` above the skin. */
export function onFlank(z: number, degrees: number, height: number): Vector3 {
  const [middle, halfWidth, above, below] = sectionAt(Math.max(z, -5))
  const angle = (degrees * Math.PI) / 180
  const [side, up] = [Math.sin(angle), Math.cos(angle)]
  const rise = up > 0 ? above * up ** top : below * up
  return new Vector3(side * (halfWidth + height), middle + rise + up * height, z)
}

/**
 * Shares of the bones at a place along the body. The rump follows the middle feathers of the tail, so that it droops
 * with them.
 */
export function bodyBones(z: number): Bones {
  const head = smoothstep(2.5, 3.7, z)
  const neck = smoothstep(0.9, 2.5, z) - head
  const tail = smoothstep(-4.8, -7, z)
  const middle = { [tailFeathers[0]]: tail / 2, [mirrored(tailFeathers[0])]: tail / 2 }
  return { body: 1 - neck - head - tail, neck: neck, head: head, ...middle }
}

export const addBody = (surface: Surface): void => wrap(surface, fineRows, 32)
/** Adds a body with few vertices, for birds seen from far away. Most of them are at the head. */
export const addLowPolyBody = (surface: Surface): void => wrap(surface, lowPolyRows, 12)

/** Adds the body's skin. `rows`: positions in the table `trunk`. */
function wrap(surface: Surface, rows: readonly number[], around: number): void {
  surface.rings(rows.length, around, (row, step) => {
    const [z, middle, halfWidth, above, below] = trunk(rows[row])
    const angle = (2 * Math.PI * step) / around
    const [side, up] = [-Math.sin(angle), Math.cos(angle)]
    // A flat back and a keeled breast: wide above, narrowing below.
    const keel = up < 0 ? mix(1, 0.86, up * up) : 1
    const y = middle + (up > 0 ? above * up ** top : below * up)
    return { at: new Vector3(halfWidth * side * keel, y, z), bones: bodyBones(z) }
  })
}
