import { Facade, Roof } from '@/procgen/records'
import { rods } from './parts'
import { ellipse, type Sculptor, type Shape, type Size, type Vector } from './Sculptor'

/** A stadium: rows of seats around a lawn, under a roof that is open in the middle. */
export const stadium: Shape = (s, size) => {
  bowl(s, size)
  ribs(s, size, 24)
}

/** A round hall for games and concerts, under a roof that hangs from its rim. */
export const arena: Shape = (s, size) =>
  s.loft(
    rings(
      size,
      [0.94, 0],
      [0.97, 0.2],
      [0.97, 0.9],
      [1, 0.92],
      [1, 1],
      [0.93, 1],
      [0.9, 0.94],
      [0.5, 0.9],
      [0.1, 0.89],
    ),
  )

/** Ellipses for `Sculptor.loft`, each as a share of the width and depth, and of the height. */
export const rings = ({ width, depth, height }: Size, ...profile: (readonly [share: number, y: number])[]) =>
  profile.map(([share, y]) => ({ y: y * height, outline: ellipse(0, 0, width * share, depth * share, 32) }))

/**
 * A point on an ellipse around a stadium. `share`: the ellipse's size as a share of the stadium's. `turn`: 0 to 1, once
 * around.
 */
export const onRing = ({ width, depth }: Size, share: number, y: number, turn: number): Vector => [
  (Math.cos(2 * Math.PI * turn) * width * share) / 2,
  y,
  (Math.sin(2 * Math.PI * turn) * depth * share) / 2,
]

/** Adds the stands, the lawn and the roof of a stadium. */
export function bowl(s: Sculptor, size: Size): void {
  const lawn = 0.6 / size.height
  const edge = [0.9, 0.8] as const
  s.loft(rings(size, [0.92, 0], [0.97, 0.8], [0.97, 0.96], [0.7, 0.9], [0.7, 0.85], edge), false)
  s.paint(Facade.concrete, Roof.concrete)
  s.loft(rings(size, edge, [0.72, 0.42], [0.7, 0.34], [0.52, lawn]), false)
  s.paint(Facade.concrete, Roof.grass)
  s.loft(rings(size, [0.52, lawn]))
  s.paint(Facade.stone, Roof.metal)
}

/** Adds ribs that run over the roof and down to the ground. */
function ribs(s: Sculptor, size: Size, count: number): void {
  const { height } = size
  for (let i = 0; i < count; i++) {
    const at = (share: number, y: number) => onRing(size, share, y * height, (i + 0.5) / count)
    rods(s, [at(0.95, 0), at(0.99, 0.97), at(0.71, 0.92)], 0.03 * height)
  }
}
