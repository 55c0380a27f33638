import { Facade, Roof } from '@/procgen/records'
import { colonnade, corners, ribbedDome, rods, sides, spread } from '../parts'
import { ellipse, type Outline, rectangle, type Shape, type Vector } from '../Sculptor'
import { sweepingRoof } from '../temple'

/** A station of red brick, a third of a kilometre long, with a dome over the hall at either end. */
export const tokyoStation: Shape = (s) => {
  s.paint(Facade.stone, Roof.metal)
  s.hipped(0, 0, 300, 20, 0, 18, 26, 6)
  s.hipped(0, 4, 44, 30, 0, 20, 32, 9)
  for (const side of sides) {
    const x = side * 122
    s.turned(x, 2, 8, [40, 0], [40, 20], [36, 21], [34, 25])
    s.dome(x, 2, 33, 25, 12, 16)
    s.turned(x, 2, 8, [7, 36], [7, 40], [0.4, 46])
    for (const dx of [-21, 21]) s.hipped(x + dx, 7, 8, 10, 0, 23, 31, 3)
    s.hipped(side * 158, 0, 16, 28, 0, 18, 27, 6)
    s.hipped(side * 62, 4, 14, 26, 0, 18, 27, 5)
    for (const dx of spread(32, 100, 9)) s.gabled(side * dx, 9, 3.4, 3.4, 17, 21, 23.6, 'z')
  }
}

/** A parliament: two equal halves, with a stepped pyramid over the middle. */
export const dietBuilding: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  for (const side of sides) {
    s.box(side * 62, 0, 80, 50, 0, 20)
    s.box(side * 62, 0, 46, 30, 20, 25)
    s.box(side * 92, 0, 20, 60, 0, 22)
    colonnade(s, [side * 30, 26], [side * 78, 26], 11, 1.8, 2, 18)
  }
  s.box(0, 0, 46, 66, 0, 26)
  colonnade(s, [-13, 40], [13, 40], 6, 2.2, 0, 20)
  s.box(0, 36, 34, 12, 20, 25)
  s.box(0, 0, 27, 27, 26, 42)
  for (const turn of [0, 90, 180, 270]) colonnade(s.at(0, 0, turn), [-9, 14], [9, 14], 5, 1.8, 28, 40)
  for (const [i, side] of [24, 21, 18, 15, 12, 9, 6, 3].entries()) s.box(0, 0, side, side, 42 + 2.6 * i, 44.6 + 2.6 * i)
  s.pyramid(0, 0, 2.6, 2.6, 62.8, 66)
}

/** A stadium under white cloth that is held up by air. */
export const tokyoDome: Shape = (s) => {
  const pillow = (share: number): Outline =>
    ellipse(0, 0, 2, 2, 32).map(([x, z]) => {
      const bulge = 1 / (Math.abs(x) ** 3 + Math.abs(z) ** 3) ** (1 / 3)
      return [98 * share * x * bulge, 98 * share * z * bulge] as const
    })
  const ring = (y: number, share: number) => ({ y, outline: pillow(share) })
  s.loft([
    ring(0, 1),
    ring(22, 1),
    ring(23, 0.96),
    ring(34, 0.86),
    ring(44, 0.68),
    ring(51, 0.46),
    ring(55, 0.22),
    ring(56, 0.06),
  ])
  for (const t of spread(-0.6, 0.6, 7)) {
    for (const turn of [45, 135]) {
      const at = (u: number): Vector => [
        t * 90,
        24 + 32.4 * Math.max(0, 1 - (t * 0.95) ** 2 - (u * 0.95) ** 2) ** 0.55,
        u * 90,
      ]
      const reach = Math.sqrt(1 - t * t) * 0.96
      rods(s.at(0, 0, turn), spread(-reach, reach, 9).map(at), 0.9)
    }
  }
}

/** A hall with eight sides, under a roof like the slopes of Mount Fuji. */
export const budokan: Shape = (s) => {
  s.turned(0, 0, 8, [80, 0], [80, 16], [92, 16.4], [92, 18], [66, 23], [44, 29], [26, 35], [16, 36], [10, 37])
  for (let i = 0; i < 8; i++) {
    const angle = ((i + 0.5) / 8) * 2 * Math.PI
    const at = (radius: number, y: number): Vector => [radius * Math.cos(angle), y, radius * Math.sin(angle)]
    rods(s, [at(46, 18), at(33, 23.4), at(22, 29.4), at(13, 35.4)], 1.2)
    s.beam(at(43.6, 0), at(43.6, 17), 2.4, false)
  }
  s.turned(0, 0, 10, [4, 36], [5.4, 38], [4, 40], [0.3, 42])
}

/** A sports hall whose roof hangs like a tent from a cable between two masts. */
export const yoyogiGymnasium: Shape = (s) => {
  const ring = (y: number, length: number, depth: number, shift: number): { y: number; outline: Outline } => ({
    y,
    outline: ellipse(0, 0, length, depth, 28).map(([x, z]) => [x, z + (shift * x) / 100] as const),
  })
  s.loft([
    ring(0, 190, 104, 8),
    ring(10, 200, 116, 10),
    ring(12, 200, 116, 10),
    ring(16, 172, 78, 6),
    ring(22, 150, 44, 3),
    ring(29, 136, 20, 1),
    ring(35, 126, 5, 0),
  ])
  for (const side of sides) {
    s.box(side * 64, 0, 5, 7, 0, 40)
    s.beam([side * 64, 39, 0], [side * 104, 4, 0], 2.2)
  }
  rods(
    s,
    spread(-1, 1, 9).map((t): Vector => [64 * t, 33.5 + 5.5 * t * t, 0]),
    2,
  )
}

export const internationalForum: Shape = (s) => {
  s.paint(Facade.glass, Roof.glass)
  const lens = (grow: number): Outline =>
    [...spread(-1, 1, 12), ...spread(1, -1, 12)].map((t, i) => {
      const side = i < 12 ? -1 : 1
      return [102 * t, side * Math.max(0.3, (15 + grow) * (1 - t * t))] as const
    })
  s.loft([
    { y: 0, outline: lens(0) },
    { y: 56, outline: lens(1) },
    { y: 60, outline: lens(-9) },
  ])
  for (const t of spread(-0.9, 0.9, 19)) s.beam([102 * t, 58, -15 * (1 - t * t)], [102 * t, 58, 15 * (1 - t * t)], 1)
}

/** A museum like a storehouse on four legs. */
export const edoMuseum: Shape = (s) => {
  s.paint(Facade.concrete, Roof.metal)
  for (const [x, z] of corners) s.box(x * 46, z * 18, 15, 15, 0, 30)
  s.box(0, 0, 150, 56, 0, 4)
  s.loft([
    { y: 26, outline: rectangle(0, 0, 112, 50) },
    { y: 34, outline: rectangle(0, 0, 156, 56) },
    { y: 48, outline: rectangle(0, 0, 156, 56) },
    { y: 62, outline: rectangle(0, 0, 126, 26) },
  ])
  s.face(...rectangle(0, 0, 112, 50).map(([x, z]): Vector => [x, 26, z]))
}

/** A hall like a black bowl, with a golden flame on its roof. */
export const flameHall: Shape = (s) => {
  s.loft([
    { y: 0, outline: rectangle(0, 0, 18, 36) },
    { y: 20, outline: rectangle(0, 0, 28, 48) },
    { y: 22, outline: rectangle(0, 0, 28, 48) },
  ])
  s.limb(
    12,
    [[0, 26, 20], 0.6],
    [[0, 27.6, 15], 6],
    [[0, 28.6, 7], 9.6],
    [[0, 29, -1], 9],
    [[0, 29.6, -9], 6],
    [[0, 31.4, -16], 3],
    [[0, 34.6, -21], 0.3],
  )
}

export const imperialPalace: Shape = (s) => {
  const halls = [
    [0, 16, 96, 24, 16],
    [0, -16, 70, 18, 13],
    [-60, 0, 26, 44, 13],
    [60, 0, 26, 44, 13],
  ]
  for (const [x, z, width, depth, top] of halls) {
    s.box(x, z, 0.82 * width, 0.7 * depth, 0, 6)
    sweepingRoof(s, x, z, width, depth, 6, top)
  }
}

/** A temple gate of two storeys, with a very large lantern between its columns. */
export const thunderGate: Shape = (s) => {
  for (const side of sides) {
    s.box(side * 4, 0, 2.4, 4, 0, 5.4)
    for (const z of [-2.2, 2.2]) for (const x of [2.2, 5.2]) s.beam([side * x, 0, z], [side * x, 6, z], 0.6)
  }
  s.limb(10, [[0, 1.6, 0], 1.6], [[0, 2.2, 0], 3], [[0, 4.6, 0], 3], [[0, 5.4, 0], 1.6])
  s.box(0, 0, 10.4, 4.6, 5.4, 7)
  sweepingRoof(s, 0, 0, 13, 8, 7, 12)
}

/** A cathedral in the shape of a cross, with a dome of green copper and a bell tower in front. */
export const nikolaiCathedral: Shape = (s) => {
  s.box(0, -6, 16, 30, 0, 14)
  s.box(0, -6, 28, 14, 0, 14)
  s.turned(0, -6, 8, [16, 14], [16, 20])
  ribbedDome(s, [0, -6], 16.4, 20, 9, 8)
  s.turned(0, -6, 8, [3, 28], [3, 31], [0.2, 35])
  s.box(0, 15, 9, 9, 0, 20)
  s.hipped(0, 15, 9, 9, 20, 21, 31, 4)
}
