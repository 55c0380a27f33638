import { Facade, Roof } from '@/procgen/records'
import { colonnade, corners, disc, rods, sides, spread } from '../parts'
import { ellipse, type Shape, type Vector } from '../Sculptor'

export const grandCentral: Shape = (s) => {
  s.paint(Facade.stone, Roof.metal)
  s.box(0, 0, 90, 88, 0, 24)
  s.box(0, 10, 78, 44, 24, 33)
  s.hipped(0, 10, 78, 44, 33, 33.4, 38, 16)
  for (const x of [-20, 0, 20]) s.arch(x, 46, 20, 6, 0, 28, 10.4, 24)
  for (const x of [-28, -12, 12, 28])
    for (const dx of sides) s.beam([x + 2 * dx, 6, 49.6], [x + 2 * dx, 25, 49.6], 1.8, false)
  s.box(0, 46, 64, 8, 28, 31)
  // The clock, and a statue above it.
  disc(s, 0, 33.5, 46, 4.6)
  s.loft([
    {
      y: 31,
      outline: [
        [-10, 43],
        [10, 43],
        [10, 47],
        [-10, 47],
      ],
    },
    {
      y: 36,
      outline: [
        [-4, 43.6],
        [4, 43.6],
        [4, 46],
        [-4, 46],
      ],
    },
    {
      y: 41,
      outline: [
        [-0.5, 44],
        [0.5, 44],
        [0.5, 45],
        [-0.5, 45],
      ],
    },
  ])
}

/** A hall with two wings of white ribs. */
export const oculus: Shape = (s) => {
  for (const z of spread(-50, 50, 31)) {
    const swell = Math.sqrt(Math.max(0, 1 - (z / 52) ** 2))
    for (const side of sides) {
      rods(
        s,
        [
          [side * (3 + 13 * swell), 0, z],
          [side * (2 + 9 * swell), 10 + 8 * swell, z],
          [side * 1.6, 12 + 17 * swell, z],
          [side * (5 + 17 * swell), 16 + 33 * swell, z],
        ],
        1.1,
      )
    }
  }
  s.paint(Facade.glass, Roof.glass)
  s.loft([
    { y: 0, outline: ellipse(0, 0, 30, 100, 20) },
    { y: 14, outline: ellipse(0, 0, 20, 92, 20) },
    { y: 27, outline: ellipse(0, 0, 3, 70, 20) },
  ])
}

/** A round museum whose ramp winds upwards and outwards. */
export const guggenheim: Shape = (s) => {
  s.paint(Facade.plaster, Roof.concrete)
  s.box(0, 0, 72, 34, 0, 8)
  for (const [i, diameter] of [27, 29.5, 32, 34.5].entries()) {
    const y = 8 + 4.8 * i
    s.turned(18, 2, 28, [diameter - 1, y], [diameter, y + 3.6], [diameter - 3, y + 3.7], [diameter - 3, y + 4.8])
  }
  s.dome(18, 2, 22, 26.5, 2, 12)
  s.turned(-20, 4, 20, [18, 8], [18, 15], [14, 15.2], [14, 18])
  s.box(4, -14, 44, 8, 0, 28)
}

/** A vase made of stairs. */
export const vessel: Shape = (s) => {
  for (let level = 0; level < 8; level++) {
    const [low, high] = [level, level + 1].map((k) => 8 + 15 * (k / 8) ** 0.8)
    const y = (level / 8) * 46
    for (let i = 0; i < 10; i++) {
      const at = (k: number, radius: number, height: number): Vector => {
        const angle = (k / 10) * 2 * Math.PI
        return [radius * Math.cos(angle), height, radius * Math.sin(angle)]
      }
      const turn = level % 2 ? 0.5 : 0
      s.beam(at(i + turn, low, y), at(i + turn + 0.5, high, y + 5.75), 2, false)
      s.beam(at(i + turn, low, y), at(i + turn - 0.5, high, y + 5.75), 2, false)
    }
  }
}

/** A globe of steel. */
export const unisphere: Shape = (s) => {
  const [radius, middle] = [18, 25]
  const at = (lat: number, lon: number): Vector => [
    radius * Math.cos(lat) * Math.cos(lon),
    middle + radius * Math.sin(lat),
    radius * Math.cos(lat) * Math.sin(lon),
  ]
  const turns = spread(0, 2 * Math.PI, 19)
  for (const lat of spread(-1.2, 1.2, 7))
    rods(
      s,
      turns.map((lon) => at(lat, lon)),
      0.5,
    )
  for (const lon of spread(0, Math.PI, 10).slice(1))
    rods(
      s,
      turns.map((lat) => at(lat, lon)),
      0.5,
    )
  const lands = [
    [0.8, 0.2, 0.5],
    [0.5, 0.5, 0.45],
    [-0.3, 0.9, 0.4],
    [0.7, 2.4, 0.6],
    [0.1, 2.6, 0.5],
    [0.8, 3.8, 0.7],
    [0.4, 4.4, 0.5],
    [-0.4, 5.2, 0.35],
  ]
  for (const [lat, lon, size] of lands) {
    s.face(
      at(lat - size / 2, lon - size / 2),
      at(lat + size / 2, lon - size / 2),
      at(lat + size / 2, lon + size / 2),
      at(lat - size / 2, lon + size / 2),
    )
  }
  for (const [x, z] of corners) s.beam([x * 7, 0, z * 7], [x * 2, 8, z * 2], 1.4)
  s.turned(0, 0, 24, [36, 0], [36, 0.8])
  rods(
    s,
    turns.map(
      (lon): Vector => [radius * 1.03 * Math.cos(lon), middle + 8 * Math.sin(lon), radius * 1.03 * Math.sin(lon)],
    ),
    0.4,
  )
}

export const libraryWithLions: Shape = (s) => {
  s.box(0, -6, 116, 66, 0, 22)
  s.hipped(0, -22, 92, 24, 22, 23, 30, 9)
  for (const x of [-9, 0, 9]) s.arch(x, 31, 9, 9, 0, 19, 5, 14)
  colonnade(s, [-13.5, 37], [13.5, 37], 8, 1.6, 3, 16)
  s.box(0, 33, 31, 10, 19, 25)
  for (const side of sides) {
    colonnade(s, [side * 20, 27.8], [side * 52, 27.8], 9, 1.4, 4, 18)
    s.gabled(side * 52, 25, 13, 8, 0, 21, 26, 'z')
    s.box(side * 19, 38, 3, 5, 0, 3)
  }
  s.hipped(0, 38, 44, 12, 0, 0.2, 3, 3)
}
