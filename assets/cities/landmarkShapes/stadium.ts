import { Facade, Roof } from '@/procgen/records'
import { rods } from './parts'
import { ellipse, type Sculptor, type Shape, type Size, type Vector } from './Sculptor'

/** Stands around a lawn, under a roof that leaves it open. */
export const stadium: Shape = (s, size) => {
  bowl(s, size)
  ribs(s, size, 24)
}

/** A place on the ring of a stadium; `share` is of its own width and depth. */
export const onRing = ({ width, depth }: Size, share: number, y: number, turn: number): Vector => [
  (Math.cos(2 * Math.PI * turn) * width * share) / 2,
  y,
  (Math.sin(2 * Math.PI * turn) * depth * share) / 2,
]

export function bowl(s: Sculptor, { width, depth, height }: Size): void {
  const ring = (share: number, y: number) => ({ y, outline: ellipse(0, 0, width * share, depth * share, 32) })
  s.loft(
    [
      ring(0.92, 0),
      ring(0.97, 0.8 * height),
      ring(0.97, 0.96 * height),
      ring(0.7, 0.9 * height),
      ring(0.7, 0.85 * height),
      ring(0.9, 0.8 * height), // the roof from below
    ],
    false,
  )
  s.paint(Facade.concrete, Roof.concrete)
  s.loft([ring(0.9, 0.8 * height), ring(0.72, 0.42 * height), ring(0.7, 0.34 * height), ring(0.52, 0.6)], false)
  s.paint(Facade.concrete, Roof.grass)
  s.face(
    ...ellipse(0, 0, 0.52 * width, 0.52 * depth, 32)
      .toReversed()
      .map(([x, z]): Vector => [x, 0.6, z]),
  )
  s.paint(Facade.stone, Roof.metal)
}

/** Over the roof and down to the ground. */
function ribs(s: Sculptor, size: Size, count: number): void {
  const { height } = size
  for (let i = 0; i < count; i++) {
    const at = (share: number, y: number) => onRing(size, share, y * height, (i + 0.5) / count)
    rods(s, [at(0.95, 0), at(0.99, 0.97), at(0.71, 0.92)], 0.03 * height)
  }
}
