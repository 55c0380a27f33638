import { Facade, Roof } from '@/procgen/records'
import { corners, rods, sides } from '../parts'
import type { Shape, Vector } from '../Sculptor'

/** A bridge whose road lies at height 0 and passes through both towers. */
export const towerBridge: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  for (const side of sides) {
    const x = side * 40
    s.loft([
      { y: -3, outline: pier(x, 21, 58) },
      { y: 0.2, outline: pier(x, 20, 56) },
    ])
    s.at(x, 0, 90).arch(0, 0, 22, 15, 0, 46, 10.5, 12)
    for (const y of [14, 30, 45]) for (const face of sides) s.box(x + face * 7.6, 0, 0.8, 20, y, y + 1.4)
    s.hipped(x, 0, 14, 20, 46, 47, 60, 5)
    for (const [dx, dz] of corners) {
      s.turned(x + dx * 7.6, dz * 11, 8, [4.2, 0], [4.2, 49], [4.8, 50], [0.3, 61])
    }
    for (const face of sides) {
      s.gabled(x, face * 9, 6, 5, 46, 52, 58, 'z')
      s.gabled(x + face * 6, 0, 4, 7, 46, 52, 58)
    }
    s.beam([x, 59, 0], [x, 65, 0], 0.7)
    // A smaller gate at each bank, where the chains end.
    const gate = side * 118
    s.at(gate, 0, 90).arch(0, 0, 24, 7, 0, 17, 12, 11)
    s.hipped(gate, 0, 7, 24, 17, 17.2, 22)
    for (const edge of sides) {
      const z = edge * 9.6
      const chain: Vector[] = [0, 0.25, 0.5, 0.75, 1].map((t) => [x + side * (7 + 71 * t), 37 - 61 * t + 41 * t * t, z])
      rods(s, chain, 1.8)
      rods(
        s,
        chain.map(([cx, cy, cz]): Vector => [cx, Math.max(3, cy - 4 + (2 * Math.abs(cy - 20)) / 20), cz]),
        1.1,
      )
      for (const [cx, cy] of chain.slice(1, -1)) s.beam([cx, 2, z], [cx, cy, z], 0.6, false)
      s.box(x + side * 42, z, 70, 0.9, -0.6, 2.4)
    }
  }
  for (const z of sides) {
    s.box(0, z * 9.6, 64, 0.9, -0.6, 2.2)
    s.box(0, z * 6, 66, 3.4, 41, 45.5)
    s.face([-33, 41, z * 6 - 1.7], [33, 41, z * 6 - 1.7], [33, 41, z * 6 + 1.7], [-33, 41, z * 6 + 1.7])
  }
}

const pier = (x: number, width: number, depth: number) =>
  [
    [0, -0.5],
    [0.5, -0.34],
    [0.5, 0.34],
    [0, 0.5],
    [-0.5, 0.34],
    [-0.5, -0.34],
  ].map(([dx, dz]) => [x + dx * width, dz * depth] as const)
