import { colonnade, sides } from './parts'
import { rectangle, type Sculptor, type Shape, type Vector } from './Sculptor'

/** Adds a wide roof whose slopes grow steeper towards a gable, with eaves that hang far over. */
export function sweepingRoof(
  s: Sculptor,
  x: number,
  z: number,
  width: number,
  depth: number,
  eaves: number,
  top: number,
): void {
  const rise = top - eaves
  const ring = (share: number, w: number, d: number) => ({
    y: eaves + share * rise,
    outline: rectangle(x, z, w * width, d * depth),
  })
  s.loft([ring(0, 1, 1), ring(0.05, 1, 1), ring(0.24, 0.86, 0.76), ring(0.52, 0.74, 0.48)])
  s.gabled(x, z, 0.66 * width, 0.46 * depth, eaves + 0.5 * rise, eaves + 0.54 * rise, top)
  s.box(x, z, 0.7 * width, 0.035 * depth, eaves + 0.92 * rise, top)
  s.face(...rectangle(x, z, width, depth).map(([cx, cz]): Vector => [cx, eaves, cz]))
}

/** A temple: steps, and a hall behind columns, under one great roof. */
export const temple: Shape = (s, { width, depth, height }) => {
  const foot = 0.08 * height
  const eaves = 0.42 * height
  s.hipped(0, 0, 0.92 * width, 0.92 * depth, 0, 0.3 * foot, foot, 0.04 * width)
  s.box(0, 0, 0.68 * width, 0.62 * depth, foot, eaves)
  for (const side of sides) {
    const [x, z] = [0.4 * width, side * 0.38 * depth]
    colonnade(s, [-x, z], [x, z], 6, 0.02 * width + 0.1, foot, eaves)
  }
  sweepingRoof(s, 0, 0, width, depth, eaves, height)
}
