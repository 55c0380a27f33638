import { Vector3 } from 'three'
import { drawnBy } from '../curve'

/**
 * Cross-sections of a pigeon from its tail to its bill, in centimetres from the ground: the upper end (ahead, up), the
 * lower end (ahead, up), and half the width. A position along the spine counts them from 0.
 */
const sections = drawnBy([
  [-18, 4.1, -18, 3.9, 1.6],
  [-15, 5.3, -15, 4.8, 2.0],
  [-12, 6.7, -12.2, 5.4, 2.5],
  [-9, 9.5, -9.4, 5.4, 3.2],
  [-6, 11.5, -6.4, 4.9, 4.1],
  [-3, 13.2, -3, 4.4, 4.9],
  [-0.3, 14.5, 0.8, 4.6, 5.3],
  [1.6, 15.4, 4.8, 6.0, 5.3],
  [2.8, 16.5, 8.0, 8.8, 4.7],
  [3.4, 17.8, 9.2, 12.2, 3.8],
  [3.7, 19.2, 8.7, 15.1, 2.9],
  [4.0, 20.6, 7.8, 17.2, 2.2],
  [4.6, 22.1, 7.5, 18.7, 1.85],
  [6.1, 23.2, 8.0, 19.1, 1.75],
  [8.1, 23.2, 8.7, 19.3, 1.62],
  [9.7, 22.3, 9.4, 19.5, 1.15],
  [10.3, 20.95, 10.2, 19.8, 0.62],
  [11.3, 20.58, 11.2, 20.0, 0.28],
])

/** The last cross-section. */
export const FRONT = 17
export const EYE = { section: 13.35, angle: 1.5 }

/** A point of the skin. `angle`: radians down from the spine, to the left. */
export function skin(section: number, angle: number): Vector3 {
  const [topZ, topY, lowZ, lowY, width] = sections(section)
  const up = Math.cos(angle)
  return new Vector3(
    width * Math.sin(angle),
    (topY + lowY + up * (topY - lowY)) / 2,
    (topZ + lowZ + up * (topZ - lowZ)) / 2,
  )
}

export function middle(section: number): Vector3 {
  const [topZ, topY, lowZ, lowY] = sections(section)
  return new Vector3(0, (topY + lowY) / 2, (topZ + lowZ) / 2)
}

/** A point `height` centimetres above the skin. */
export function over(section: number, angle: number, height: number): Vector3 {
  const step = 0.02
  const along = skin(section + step, angle).sub(skin(section - step, angle))
  const down = skin(section, angle + step).sub(skin(section, angle - step))
  return skin(section, angle).addScaledVector(along.cross(down).normalize(), height)
}
