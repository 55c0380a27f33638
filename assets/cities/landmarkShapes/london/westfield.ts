import { Facade, Roof } from '@/procgen/records'
import { rods, sides, spread } from '../parts'
import type { Sculptor, Shape, Vector } from '../Sculptor'

/** A shopping centre: shops under one roof, with streets of glass between them. */
export const westfield: Shape = (s, { width, depth, height }) => {
  const roof = 0.72 * height
  s.box(0, 0, width, depth, 0, roof)
  s.paint(Facade.plaster, Roof.tar)
  for (const x of sides)
    for (const z of sides) s.box(x * 0.38 * width, z * 0.36 * depth, 0.16 * width, 0.2 * depth, roof, 0.95 * height)
  s.box(0, 0, 0.32 * width, 0.34 * depth, roof, 0.9 * height)
  for (const side of sides) {
    gallery(s.at(0, side * 0.24 * depth), 0.86 * width, 0.09 * depth, roof, height)
    gallery(s.at(side * 0.23 * width, 0, 90), 0.4 * depth, 0.09 * width, roof, height)
  }
}

/** Adds a roof of glass along x, with hoops. */
function gallery(s: Sculptor, length: number, width: number, bottom: number, top: number): void {
  s.paint(Facade.glass, Roof.glass)
  s.vault(0, 0, length, width, bottom, bottom + 1, top - 0.6)
  s.paint(Facade.metal, Roof.metal)
  for (const x of spread(-length / 2, length / 2, Math.round(length / 24))) {
    const hoop = spread(0, Math.PI, 4).map(
      (angle): Vector => [x, bottom + 1 + (top - bottom - 1.4) * Math.sin(angle), -(width / 2 + 0.2) * Math.cos(angle)],
    )
    rods(s, hoop, 1.2)
  }
}
