import { clouds, hash, step } from './noise'

/** What a face of the town is made of. */
export const matter = { wall: 0, roof: 1, tower: 2, tree: 3, stone: 4 } as const
type Matter = (typeof matter)[keyof typeof matter]

/** A river through the middle, and everything that stands beside it. Metres; z is away from the painter. */
export class Town {
  readonly corners: number[] = []
  readonly matters: Matter[] = []
  /** A number of its own for every house, in [0, 1). */
  readonly lots: number[] = []
  readonly lamps: [x: number, y: number, z: number, strength: number][] = []

  constructor(readonly river: (z: number) => number) {
    this.#blocks()
    this.#banks()
    this.#landmarks()
  }

  /** Metres from the river's middle line, sideways. */
  fromRiver(x: number, z: number): number {
    const slope = (this.river(z + 5) - this.river(z - 5)) / 10
    return Math.abs(x - this.river(z)) / Math.sqrt(1 + slope * slope)
  }

  riverWidth(z: number): number {
    return 62 + 12 * Math.sin(z / 400)
  }

  box(x: number, z: number, width: number, depth: number, from: number, to: number, of: Matter, lot: number, turn = 0) {
    const cos = Math.cos(turn)
    const sin = Math.sin(turn)
    const corner = (right: number, back: number, y: number) => [
      x + right * width * 0.5 * cos + back * depth * 0.5 * sin,
      y,
      z - right * width * 0.5 * sin + back * depth * 0.5 * cos,
    ]
    const ring = [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ]
    for (let side = 0; side < 4; side++) {
      const [a, b] = [ring[side], ring[(side + 1) % 4]]
      this.quad(
        corner(a[0], a[1], from),
        corner(b[0], b[1], from),
        corner(b[0], b[1], to),
        corner(a[0], a[1], to),
        of,
        lot,
      )
    }
    const top = ring.map(([right, back]) => corner(right, back, to))
    this.quad(top[0], top[1], top[2], top[3], of === matter.wall ? matter.roof : of, lot)
  }

  /** Four sides that meet in a point, or in a ridge when `ridge` is above 0. */
  hip(
    x: number,
    z: number,
    width: number,
    depth: number,
    from: number,
    to: number,
    of: Matter,
    lot: number,
    ridge = 0,
  ) {
    const [w, d] = [width / 2, depth / 2]
    const a = [x - w, from, z - d]
    const b = [x + w, from, z - d]
    const c = [x + w, from, z + d]
    const e = [x - w, from, z + d]
    const alongX = width > depth
    const left = [x - (alongX ? ridge * w : 0), to, z - (alongX ? 0 : ridge * d)]
    const right = [x + (alongX ? ridge * w : 0), to, z + (alongX ? 0 : ridge * d)]
    this.quad(a, b, alongX ? right : left, left, of, lot)
    this.quad(c, e, alongX ? left : right, right, of, lot)
    this.quad(b, c, right, alongX ? right : left, of, lot)
    this.quad(e, a, left, alongX ? left : right, of, lot)
  }

  quad(a: number[], b: number[], c: number[], d: number[], of: Matter, lot: number): void {
    this.corners.push(...a, ...b, ...c, ...a, ...c, ...d)
    this.matters.push(of, of)
    this.lots.push(lot, lot)
  }

  /** A roof whose ridge runs from side to side, so that neighbours make one long roof. */
  gable(x: number, z: number, width: number, depth: number, from: number, to: number, lot: number) {
    const [w, d] = [width / 2, depth / 2]
    const left = [x - w, to, z]
    const right = [x + w, to, z]
    this.quad([x - w, from, z - d], [x + w, from, z - d], right, left, matter.roof, lot)
    this.quad([x + w, from, z + d], [x - w, from, z + d], left, right, matter.roof, lot)
    this.quad([x - w, from, z + d], [x - w, from, z - d], left, left, matter.wall, lot)
    this.quad([x + w, from, z - d], [x + w, from, z + d], right, right, matter.wall, lot)
  }

  /** A round thing, turned on a lathe: radius and height from the ground up. */
  turned(
    x: number,
    z: number,
    profile: readonly (readonly [radius: number, y: number])[],
    of: Matter,
    lot: number,
    sides = 16,
  ) {
    const point = ([radius, y]: readonly [number, number], side: number) => {
      const angle = (2 * Math.PI * side) / sides
      return [x + radius * Math.cos(angle), y, z + radius * Math.sin(angle)]
    }
    for (let i = 1; i < profile.length; i++)
      for (let side = 0; side < sides; side++)
        this.quad(
          point(profile[i - 1], side),
          point(profile[i - 1], side + 1),
          point(profile[i], side + 1),
          point(profile[i], side),
          of,
          lot,
        )
  }

  tree(x: number, z: number, size: number): void {
    const lot = hash(x * 7, z * 7)
    const sides = z < 700 ? 9 : 6
    const ring = (y: number, radius: number, turn: number) =>
      Array.from({ length: sides }, (_, i) => {
        const angle = ((i + turn) * 2 * Math.PI) / sides
        const wide = radius * size * (0.85 + 0.3 * hash(i + x, y * 9 + z))
        return [x + wide * Math.cos(angle), (y + 0.25 * hash(z + i, y + x)) * size, z + wide * Math.sin(angle)]
      })
    const rings = [
      ring(0.2, 0.3, 0),
      ring(0.5, 0.58, 0.5),
      ring(0.85, 0.62, 0),
      ring(1.2, 0.45, 0.5),
      ring(1.45, 0.12, 0),
    ]
    for (let level = 1; level < rings.length; level++)
      for (let i = 0; i < sides; i++) {
        const next = (i + 1) % sides
        this.quad(rings[level - 1][i], rings[level - 1][next], rings[level][next], rings[level][i], matter.tree, lot)
      }
  }

  #blocks(): void {
    let z = 120
    while (z < 7600) {
      const near = z < 1500
      const depth = near ? 58 : 58 + (z - 1500) * 0.02
      const width = near ? 84 : 84 + (z - 1500) * 0.03
      const reach = 0.95 * z + 260
      const shift = 40 * hash(z, 3)
      for (let column = Math.floor(-reach / width); column * width < reach; column++) {
        // Streets bend with the ground, so no two are quite parallel.
        const x = column * width + shift + 70 * Math.sin(z / 620) + 25 * Math.sin(column * 1.7)
        const middle = z + 22 * Math.sin(x / 330)
        const free = this.fromRiver(x, middle) - this.riverWidth(middle) - 30
        if (free < 0) continue
        // Beside the river a block is as wide as there is room.
        const cut = Math.max(0, (width / 2 - free) / 2)
        const away = x < this.river(middle) ? -cut : cut
        const green = clouds(x / 420 + 9, middle / 420, 2)
        if (width / 2 + free < 30 || green > 0.74) this.#grove(x + away, middle, width * 0.45 - cut, width)
        else if (near) this.#terraces(x + away, middle, width - 13 - 2 * cut, depth - 12)
        else this.#mass(x + away, middle, width - 14 - 2 * cut, depth - 13)
      }
      z += depth
    }
  }

  #grove(x: number, z: number, reach: number, room: number): void {
    const count = Math.min(14, Math.floor(room / 5))
    for (let i = 0; i < count; i++)
      this.tree(x + reach * (2 * hash(i, x) - 1), z + 24 * (2 * hash(i, z + 1) - 1), 7 + 5 * hash(i, x + z))
  }

  /** Houses around a yard, wall to wall, each with its own height, roof and chimneys. */
  #terraces(x: number, z: number, width: number, depth: number): void {
    const storeys = 4 + Math.floor(3 * hash(x, z))
    const deep = 13
    for (const row of [-1, 1]) {
      let at = -width / 2
      while (at < width / 2 - 5) {
        const lot = hash(Math.round(at * 10 + x), Math.round(z) + row)
        const front = width / 2 - at < 20 ? width / 2 - at : 8 + 9 * lot
        const eaves = 3.4 * (storeys + Math.round(1.6 * (hash(Math.round(x + at), row + 9) - 0.5)))
        const hx = x + at + front / 2
        const hz = z + (row * (depth - deep)) / 2
        this.box(hx, hz, front, deep, 0, eaves, matter.wall, lot)
        const ridge = eaves + 3.6 + 1.6 * lot
        this.gable(hx, hz, front, deep + 1, eaves, ridge, lot)
        this.box(hx - front / 2 + 0.7, hz - 1.5, 1.2, 3.4, eaves + 1, ridge + 2.2, matter.stone, lot)
        if (z < 700)
          for (let dormer = 2.6; dormer < front - 1.6; dormer += 3.4)
            this.#dormer(hx - front / 2 + dormer, hz, deep, eaves, lot)
        at += front
      }
    }
    for (const side of [-1, 1]) {
      const lot = hash(x + side, z)
      const sx = x + (side * (width - 11)) / 2
      this.box(sx, z, 11, depth - 2 * deep, 0, 3.4 * storeys - 2, matter.wall, lot)
      this.hip(sx, z, 11.6, depth - 2 * deep + 4, 3.4 * storeys - 2, 3.4 * storeys + 2, matter.roof, lot, 1)
    }
    if (hash(x, z + 5) > 0.95) this.#church(x, z, 0.9 + 0.4 * hash(z, x))
    for (let at = -width / 2; at < width / 2; at += 28) this.lamps.push([x + at, 6, z - depth / 2 - 5, 0.8])
  }

  #dormer(x: number, z: number, deep: number, eaves: number, lot: number): void {
    this.box(x, z - deep / 2 + 2.4, 1.7, 3, eaves + 0.4, eaves + 2.7, matter.wall, lot)
  }

  #mass(x: number, z: number, width: number, depth: number): void {
    const lot = hash(x, z)
    // Two clusters of towers, far enough to be shapes in the haze.
    const centre = Math.max(
      step(900, 0, Math.hypot(x + 1500, (z - 3900) * 0.8)),
      0.8 * step(750, 0, Math.hypot(x - 2700, (z - 4700) * 0.8)),
    )
    const rise = centre * hash(z + 1, x) ** 1.5
    if (rise > 0.16) {
      const height = 60 + 230 * rise
      const side = 30 + 18 * lot
      this.box(x, z, side, side, 0, height, matter.tower, lot, 0.5 * lot)
      this.box(x, z, side * 0.72, side * 0.72, height, height * 1.12 + 6, matter.tower, lot, 0.5 * lot)
      if (lot > 0.6) this.box(x, z, 2.5, 2.5, height, height * 1.35 + 12, matter.stone, lot)
      return
    }
    for (const part of [-1, 1]) {
      const own = hash(x + part, z)
      const eaves = 13 + 14 * own + 26 * centre
      this.box(x + (part * width) / 4, z, width / 2 - 1, depth, 0, eaves, matter.wall, own)
      this.hip(x + (part * width) / 4, z, width / 2, depth, eaves, eaves + 6, matter.roof, own, 0.7)
    }
    if (hash(x, z + 5) > 0.985) this.#church(x, z, 1.2 + 0.6 * lot)
    if (lot > 0.55) this.lamps.push([x - width / 2 - 6, 8, z - depth / 2 - 5, 1])
  }

  #church(x: number, z: number, size: number): void {
    const side = 8 * size
    this.box(x, z, side, side, 0, 36 * size, matter.stone, 0.4)
    this.hip(x, z, side * 0.8, side * 0.8, 36 * size, 60 * size, matter.roof, 0.9)
    this.box(x, z + 16 * size, 15 * size, 28 * size, 0, 15 * size, matter.stone, 0.5)
    this.hip(x, z + 16 * size, 16 * size, 29 * size, 15 * size, 24 * size, matter.roof, 0.2, 1)
  }

  /** The dome that everybody knows, and the clock by the water. */
  #landmarks(): void {
    const [dx, dz] = [this.river(1500) - 350, 1500]
    this.box(dx, dz, 62, 110, 0, 30, matter.stone, 0.6)
    this.hip(dx, dz, 62, 110, 30, 40, matter.roof, 0.3, 1)
    this.turned(
      dx,
      dz,
      [
        [21, 28],
        [21, 58],
        [24, 58],
        [24, 61],
        [20, 63],
        [19, 73],
        [15.5, 82],
        [9, 89],
        [4, 91.5],
        [3.4, 100],
        [0.4, 108],
      ],
      matter.stone,
      0.8,
      24,
    )
    for (const side of [-1, 1]) {
      this.box(dx + side * 22, dz - 52, 11, 11, 0, 48, matter.stone, 0.6)
      this.turned(
        dx + side * 22,
        dz - 52,
        [
          [5, 48],
          [5, 56],
          [3, 61],
          [0.3, 68],
        ],
        matter.stone,
        0.7,
        10,
      )
    }
    const cz = 880
    const cx = this.river(cz) + this.riverWidth(cz) + 52
    this.box(cx, cz, 12, 12, 0, 62, matter.stone, 0.7)
    this.box(cx, cz, 14, 14, 62, 76, matter.stone, 0.9)
    this.hip(cx, cz, 13, 13, 76, 84, matter.roof, 0.3)
    this.box(cx, cz, 6.5, 6.5, 79, 87, matter.stone, 0.7)
    this.hip(cx, cz, 7.5, 7.5, 87, 101, matter.roof, 0.3)
    this.lamps.push([cx, 69, cz - 8, 3.2])
    this.box(cx + 60, cz + 34, 110, 34, 0, 24, matter.wall, 0.9)
    this.hip(cx + 60, cz + 34, 111, 35, 24, 33, matter.roof, 0.3, 0.9)
  }

  /** Embankments with trees and lamps, and the bridges that join them. */
  #banks(): void {
    for (let z = 150; z < 4200; z += z < 1600 ? 11 : 24) {
      for (const side of [-1, 1]) {
        const x =
          this.river(z) +
          side * (this.riverWidth(z) + 12) * Math.sqrt(1 + ((this.river(z + 5) - this.river(z - 5)) / 10) ** 2)
        this.tree(x + side * 6, z, 7 + 3 * hash(z, side))
        if (Math.round(z / 11) % 3 === 0) this.lamps.push([x - side * 4, 5, z, 1.3])
      }
    }
    for (const [z, arches] of [
      [640, 5],
      [1150, 4],
      [1900, 5],
      [2900, 4],
    ])
      this.#bridge(z, arches)
  }

  #bridge(z: number, arches: number): void {
    const middle = this.river(z)
    const half = this.riverWidth(z) * 1.25 + 14
    const span = (2 * half) / arches
    this.box(middle, z, 2 * half + 40, 15, 9, 11.5, matter.stone, 0.7)
    for (let arch = 0; arch < arches; arch++) {
      const from = middle - half + arch * span
      this.box(from, z, 6, 17, -2, 12.5, matter.stone, 0.6)
      // The arch as a row of blocks that hang lower towards the piers.
      for (let i = 0; i < 12; i++) {
        const part = (i + 0.5) / 12
        this.box(
          from + part * span,
          z,
          span / 12 + 0.1,
          13,
          8.8 - 8 * (2 * part - 1) ** 2 * Math.abs(2 * part - 1),
          9.2,
          matter.stone,
          0.65,
        )
      }
    }
    for (let x = -half; x <= half; x += span / 2)
      for (const side of [-7, 7]) this.lamps.push([middle + x, 16, z + side, 1.4])
  }
}
