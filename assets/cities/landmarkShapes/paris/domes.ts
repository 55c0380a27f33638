/*
 * Stacks boxes, roofs and turned profiles at fixed heights to form domed buildings and a hospital.
 * A dome goes up from drum to ring of columns to shell to lantern, and these pieces are meant to
 * meet or overlap, so a changed height has to be carried on to the pieces above it. The measures
 * are literals, and the landmark's own size is not read.
 */
import { colonnade, portico, ribbedDome, ringOfColumns, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

export const pantheon: Shape = (s) => {
  s.box(0, -8, 34, 86, 0, 25)
  s.box(0, -6, 82, 32, 0, 25)
  s.gabled(0, -8, 16, 84, 24, 26, 30, 'z')
  s.gabled(0, -6, 80, 16, 24, 26, 30)
  colonnade(s, [-16, 39], [16, 39], 6, 2, 0, 18)
  portico(s, 0, 46, 37, 17, 0, 30, 6)
  s.turned(0, -6, 32, [38, 25], [38, 34], [25, 35], [25, 50], [31, 51], [31, 53], [24, 54], [24, 59])
  // The ring is 30 across, between the drum of 25 and the cornice of 31. Its top at 51 lies within
  // the cornice's flare from 50 to 51, so the columns carry it without a gap.
  ringOfColumns(s, [0, -6], 30, 32, 1.3, 34, 51)
  ribbedDome(s, [0, -6], 23.6, 59, 14.5, 12)
  s.turned(0, -6, 10, [6, 72], [5, 78], [3, 80], [0.3, 83])
}

/** The golden dome of the royal church. */
export const invalidesDome: Shape = (s) => {
  s.box(0, 0, 54, 54, 0, 28)
  s.box(0, 0, 58, 20, 0, 30)
  colonnade(s, [-11, 29], [11, 29], 6, 1.7, 0, 13)
  s.box(0, 28, 25, 5, 13, 15)
  portico(s, 0, 28, 22, 5, 15, 35, 4)
  s.turned(
    0,
    0,
    32,
    [36, 28],
    [36, 32],
    [27, 33],
    [27, 47],
    [33, 48],
    [33, 50],
    [27, 51],
    [27, 60],
    [29, 60.6],
    [28, 62],
  )
  ringOfColumns(s, [0, 0], 32, 20, 1.8, 32, 48)
  ribbedDome(s, [0, 0], 27, 62, 20, 12)
  // The shell ends at 62 + 20 = 82, so the lantern's foot at 81 is sunk into it.
  s.turned(0, 0, 10, [8, 81], [8, 83], [5.6, 83.4], [5.6, 91], [6, 91.4], [2, 94], [0.3, 107])
}

/** A hospital of several courts, and the church that leads to the dome. */
export const invalides: Shape = (s) => {
  for (const z of [84, 28, -28, -84]) s.hipped(0, z, 218, 15, 0, 18, 25, 6)
  for (const x of [-102, -62, -32, 32, 62, 102]) s.hipped(x, 0, 13, 170, 0, 18, 25, 5)
  for (const side of sides) s.hipped(side * 102, 84, 26, 22, 0, 22, 31, 8)
  s.arch(0, 88, 28, 14, 0, 27, 9, 15)
  s.vault(0, 88, 28, 14, 27, 27.4, 34, 'z')
  s.gabled(0, -112, 24, 66, 0, 20, 29, 'z')
  for (const x of spread(-90, 90, 19)) s.gabled(x, 91, 3.6, 3, 17, 21.6, 24, 'z')
}

/** A church on a hill with egg-shaped domes, white in the real city. */
export const sacreCoeur: Shape = (s) => {
  s.box(0, 0, 46, 56, 0, 21)
  s.box(0, 0, 32, 74, 0, 25)
  for (const x of [-9, 0, 9]) s.arch(x, 40, 9, 7, 0, 15, 5.6, 11)
  s.box(0, 40, 30, 8, 15, 17)
  s.gabled(0, 34, 19, 8, 17, 28, 34, 'z')
  for (const side of sides) {
    s.box(side * 11, 40, 4.4, 5, 17, 23) // two statues of riders
    for (const z of [-21, 21]) {
      const x = side * 16.5
      s.turned(x, z, 12, [11.5, 20], [11.5, 33], [12.4, 33.4], [11.4, 35])
      egg(x, z, 11.4, 35, 14)
      // The egg below tops out at 35 + 14 = 49; a start at 48 buries the foot of this tip.
      s.turned(x, z, 6, [2.4, 48], [2.4, 51], [0.2, 54])
    }
  }
  s.turned(0, 0, 24, [27, 24], [27, 35], [21, 36], [21, 53], [22.6, 53.6], [20.6, 55])
  ringOfColumns(s, [0, 0], 23, 20, 1.3, 36, 53)
  egg(0, 0, 20.6, 55, 22)
  s.turned(0, 0, 8, [4.4, 75], [4.4, 79], [0.2, 83])
  // The bells hang in a square tower behind.
  s.box(0, -38, 11, 11, 0, 54)
  for (const turn of [0, 90]) s.at(0, -38, turn).arch(0, 0, 11, 11, 54, 68, 6, 65)
  s.box(0, -38, 12, 12, 68, 70)
  egg(0, -38, 9.6, 70, 12)

  function egg(x: number, z: number, diameter: number, bottom: number, height: number): void {
    // Pairs of a share of the diameter and a share of the height: for the middle dome, [0.88,
    // 0.42] becomes a ring 18.1 wide at 55 + 22 * 0.42 = 64.24.
    const profile = [
      [1, 0],
      [0.98, 0.2],
      [0.88, 0.42],
      [0.7, 0.63],
      [0.46, 0.82],
      [0.2, 0.95],
      [0.05, 1],
    ] as const
    s.turned(x, z, 20, ...profile.map(([share, rise]) => [diameter * share, bottom + height * rise] as const))
  }
}
