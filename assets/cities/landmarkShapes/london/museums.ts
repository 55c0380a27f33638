import { Facade, Roof } from '@/procgen/records'
import { colonnade, corners, portico, ribbedDome, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** A long front with a portico and a small dome. */
export const nationalGallery: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, -4, 140, 46, 0, 17)
  portico(s, 0, 23, 30, 12, 4, 27, 8)
  s.hipped(0, 26, 46, 8, 0, 0.3, 4, 2)
  s.turned(0, 10, 12, [15, 17], [15, 22], [13, 22.4])
  s.dome(0, 10, 13, 22.4, 7, 14)
  s.turned(0, 10, 6, [2, 29], [0.3, 32])
  for (const side of sides) {
    s.box(side * 34, 18, 13, 6, 0, 18)
    s.box(side * 63, 18, 13, 6, 0, 18)
    s.turned(side * 34, 16, 8, [6, 17], [6, 21], [2, 23.4])
    s.turned(side * 63, 16, 8, [6, 17], [6, 21], [2, 23.4])
    s.paint(Facade.stone, Roof.glass)
    for (const z of [-18, -3]) s.gabled(side * 40, z, 52, 9, 17, 18, 21)
    s.paint(Facade.stone, Roof.concrete)
  }
}

/** A temple front between two wings; behind it a round reading room under a roof of glass. */
export const britishMuseum: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  for (const side of sides) {
    s.box(side * 50, -6, 28, 124, 0, 20)
    s.box(side * 56, 64, 16, 22, 0, 18)
    colonnade(s, [side * 47, 54], [side * 47, 74], 5, 1.6, 2, 15)
    colonnade(s, [side * 20, 58], [side * 44, 58], 6, 1.6, 2, 15)
    s.box(side * 33, 56, 28, 6, 15, 18)
  }
  s.box(0, 44, 72, 20, 0, 20)
  s.box(0, -58, 72, 20, 0, 20)
  portico(s, 0, 62, 33, 14, 2, 28, 8)
  s.paint(Facade.glass, Roof.glass)
  s.hipped(0, -7, 72, 82, 17, 18, 24, 16)
  s.turned(0, -7, 24, [44, 0], [44, 25])
  s.dome(0, -7, 43, 25, 8, 24)
}

/** A round theatre of oak and thatch, without a roof over its yard. */
export const globeTheatre: Shape = (s) => {
  s.paint(Facade.plaster, Roof.thatch)
  const ring = (diameter: number, y: number) => [diameter, y] as const
  s.turned(
    0,
    0,
    20,
    ring(30, 0),
    ring(30, 9),
    ring(31.4, 8.8),
    ring(25, 13.4),
    ring(19, 9.4),
    ring(20, 9),
    ring(20, 0.5),
  )
  s.gabled(0, -8, 11, 8, 0, 10.4, 14, 'z')
  s.box(0, -5, 13, 8, 0, 2)
}

/** A tower with pipes, lifts and stairs on its outside, and a vault of glass in the middle. */
export const lloyds: Shape = (s) => {
  s.paint(Facade.metal, Roof.metal)
  s.box(0, 0, 46, 28, 0, 58)
  s.vault(0, 0, 16, 30, 58, 62, 74, 'z')
  for (const [x, z] of [
    [-27, -16],
    [27, -16],
    [-27, 14],
    [27, 14],
    [-12, 19],
    [14, -19],
  ]) {
    s.box(x, z, 9, 8, 0, 72)
    s.box(x, z, 11, 10, 72, 80)
    s.beam([x, 80, z], [x, 88, z], 1.2)
    for (const [dx, dz] of corners)
      s.limb(6, [[x + dx * 5.4, 0, z + dz * 4.8], 1.4], [[x + dx * 5.4, 76, z + dz * 4.8], 1.4])
  }
}

/** A tower that steps back on all sides. */
export const senateHouse: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  for (const [width, depth, top] of [
    [40, 50, 16],
    [34, 36, 34],
    [28, 28, 50],
    [23, 23, 58],
    [17, 17, 64],
  ])
    s.box(0, 0, width, depth, 0, top)
  for (const turn of [0, 90, 180, 270]) for (const x of spread(-8, 8, 3)) s.at(0, 0, turn).box(x, 14, 2.4, 1.4, 0, 52)
}

export const bailey: Shape = (s) => {
  s.hipped(0, 0, 48, 82, 0, 20, 27, 6)
  s.box(0, 0, 22, 22, 20, 30)
  s.turned(0, 0, 16, [17, 30], [17, 40], [18, 40.4], [15.6, 42])
  ribbedDome(s, [0, 0], 15.6, 42, 11, 8)
  s.turned(0, 0, 8, [4, 52], [3.6, 57], [1, 59])
  // The statue of Justice.
  s.limb(6, [[0, 58, 0], 1.8], [[0, 62, 0], 1.4], [[0, 65, 0], 0.6])
  s.beam([-3, 62.4, 0], [3, 62.4, 0], 0.6)
}
