import { Facade, Roof } from '@/procgen/records'
import { corners, disc, pinnacles, sides, steeple } from '../parts'
import type { Sculptor, Shape } from '../Sculptor'

/**
 * The palace's two towers are also landmarks of their own. As such they are larger by this much, so that they cover the
 * same towers here. Metres.
 */
const SHELL = 0.4

/**
 * The palace with both towers: seen from the river the clock tower stands on the right, the great square one on the
 * left.
 */
export const parliament: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  for (const z of [40, 8, -24]) s.gabled(0, z, 256, 11, 0, 22, 28)
  for (const x of [-123, -78, -34, 0, 34, 78, 123]) s.gabled(x, 8, 11, 66, 0, 22, 28, 'z')
  pinnacles(s, [-128, 46], [128, 46], 27, 1.8, 0, 31)
  for (const x of [-124, -66, 66, 124]) {
    s.hipped(x, 40, 17, 14, 0, 30, 38, 4)
    for (const [dx, dz] of corners) steeple(s, x + dx * 8, 40 + dz * 6.5, 2.6, 0, 32, 41)
  }
  // The old hall, and the spire over the central lobby.
  s.gabled(78, -39, 74, 22, 0, 15, 29)
  s.turned(0, 8, 8, [21, 20], [20, 46], [14, 50], [12, 64], [1, 91])
  s.beam([0, 90, 8], [0, 107, 8], 0.35) // the highest point, over which the palace's label hangs
  for (const x of [-40, 46]) steeple(s, x, -8, 8, 20, 46, 58)
  s.gabled(136, 10, 22, 12, 0, 20, 26)
  squareTower(s.at(-115.5, -27.7), 0)
  clockTower(s.at(149.3, 1.2), 0)
}

export const victoriaTower: Shape = (s) => squareTower(s, SHELL)
export const bigBen: Shape = (s) => clockTower(s, SHELL)

function squareTower(s: Sculptor, more: number): void {
  const side = 20 + more
  s.box(0, 0, side, side, 0, 84)
  s.pyramid(0, 0, side - 4, side - 4, 84, 90)
  for (const [x, z] of corners) {
    s.turned((x * side) / 2, (z * side) / 2, 8, [5 + more, 0], [5 + more, 90], [5.6, 91], [0.4, 99])
  }
  for (const turn of [0, 90, 180, 270]) {
    const face = s.at(0, 0, turn)
    for (const x of [-5, 0, 5]) face.box(x, side / 2, 1.2, 1.2, 0, 88)
    face.box(0, side / 2, side, 1.4, 56, 58)
    face.box(0, side / 2, side, 1.4, 78, 80)
  }
  s.beam([0, 88, 0], [0, 104, 0], 0.8)
}

function clockTower(s: Sculptor, more: number): void {
  const side = 12 + more
  s.box(0, 0, side, side, 0, 52)
  s.hipped(0, 0, side + 2.4, side + 2.4, 51, 64, 66, 1.4)
  s.hipped(0, 0, side - 1, side - 1, 64, 70, 79, 3.2)
  s.hipped(0, 0, side - 6, side - 6, 79, 83, 96)
  for (const [x, z] of corners) {
    const edge = side / 2
    s.beam([x * edge, 0, z * edge], [x * edge, 52, z * edge], 1.6, false)
    steeple(s, x * (edge + 0.6), z * (edge + 0.6), 1.6, 62, 68, 72)
  }
  for (const turn of [0, 90, 180, 270]) {
    const face = s.at(0, 0, turn)
    const z = side / 2 + 1.2
    for (const x of sides) face.box(x * 2, side / 2, 0.8, 1, 0, 50)
    // The clock face, a little in front of the wall.
    disc(face, 0, 57.5, z, 8.2)
    face.gabled(0, side / 2 - 2, 3, 3, 68, 73, 75.5, 'z')
  }
}
