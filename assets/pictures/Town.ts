/*
 * Builds a whole town as soon as it is constructed: rows of blocks that grow larger and plainer
 * with distance, then the river banks, four bridges, a cathedral and a clock tower. Streets, banks
 * and bridges take their course from one river function, so a new bend moves them all. Variation
 * comes from hashes of coordinates instead of a random generator. Shapes go to the inherited
 * building methods, lamps to a list kept here.
 */
import { smoothstep } from '@/core/maths'
import { Masonry, matter, type Plot } from './masonry'
import { clouds, hash } from './noise'

const storey = 3.4

/** Distance from the viewer up to which blocks have yards and single houses. Metres. */
const detailed = 1500

/** A town on both banks of a river, as triangles and lamps. */
export class Town extends Masonry {
  /**
   * Lamps are points only: no shape is added for them.
   */
  readonly lamps: [x: number, y: number, z: number, strength: number][] = []

  /**
   * `river` gives the x of the river's middle line at a depth z. It is set right after `super()`,
   * before the building calls below, which all read it.
   */
  constructor(readonly river: (z: number) => number) {
    super()
    this.#blocks()
    this.#banks()
    this.#bridge(640, 5)
    this.#bridge(1150, 4)
    this.#bridge(1900, 5)
    this.#bridge(2900, 4)
    this.#cathedral(river(1500) - 350, 1500)
    this.#clockTower(river(880) + this.halfRiver(880) + 52, 880)
  }

  /** Distance of a place from the river's middle line, at right angles to the water. Metres. */
  fromRiver(x: number, z: number): number {
    // Treats the river as straight near z. With a slant of 1.25, a place 100 m away along x is 80
    // m from the middle line.
    return Math.abs(x - this.river(z)) / this.#slant(z)
  }

  /** Half the width of the river, metres. */
  halfRiver(z: number): number {
    return 62 + 12 * Math.sin(z / 400)
  }

  /** How much wider the river is along x than at right angles to the water. */
  #slant(z: number): number {
    // The slope is taken over 10 m of z, so the river function is also called 5 m before and after
    // a place. The result is at least 1.
    const slope = (this.river(z + 5) - this.river(z - 5)) / 10
    return Math.sqrt(1 + slope * slope)
  }

  /**
   * Rows follow one another away from the viewer. Up to `detailed` a block cell measures 84 by 58
   * m, streets included; at z = 3000 it is 129 by 88 m, which keeps the number of distant blocks
   * down.
   */
  #blocks(): void {
    let z = 120
    while (z < 7600) {
      const beyond = Math.max(0, z - detailed)
      const depth = 58 + beyond * 0.02
      const width = 84 + beyond * 0.03
      // Rows widen with distance. At z = 120 the reach is 374 m to either side, which gives
      // columns -5 to 4.
      const reach = 0.95 * z + 260
      const shift = 40 * hash(z, 3)
      for (let column = Math.floor(-reach / width); column * width < reach; column++) {
        // Streets bend with the ground, so no two are quite parallel.
        const x = column * width + shift + 70 * Math.sin(z / 620) + 25 * Math.sin(column * 1.7)
        const middle = z + 22 * Math.sin(x / 330)
        // Room between the block's centre and a strip of 30 m along the water. Blocks whose centre
        // lies in the river or that strip are dropped.
        const free = this.fromRiver(x, middle) - this.halfRiver(middle) - 30
        if (free < 0) continue
        // Beside the river a block is as wide as there is room.
        const cut = Math.max(0, (width / 2 - free) / 2)
        // With a width of 84 and 20 m free, `cut` is 11: the centre moves 11 m away from the river
        // and the plot shrinks from 71 to 49 m. Its near side then stays 6.5 m clear of the strip.
        const plot = {
          x: x + (x < this.river(middle) ? -cut : cut),
          z: middle,
          width: width - 13 - 2 * cut,
          depth: depth - 12,
        }
        const isPark = clouds(x / 420 + 9, middle / 420, 2) > 0.74
        if (isPark || width / 2 + free < 30) this.#grove(plot)
        else if (z < detailed) this.#terraces(plot)
        else this.#mass(plot)
      }
      z += depth
    }
  }

  #grove({ x, z, width }: Plot): void {
    for (let i = 0; i < 14; i++)
      this.#tree(x + (width / 2) * (2 * hash(i, x) - 1), z + 24 * (2 * hash(i, z + 1) - 1), 7 + 5 * hash(i, x + z))
  }

  /** Adds houses around a yard, wall to wall, each with its own height, roof and chimneys. */
  #terraces({ x, z, width, depth }: Plot): void {
    const storeys = 4 + Math.floor(3 * hash(x, z))
    const deep = 13
    for (const row of [-1, 1]) {
      // Each house's width sets the next start. When less than 20 m remain, one house takes them
      // all, so no sliver is built; a rest of 5 m or less stays open.
      for (let at = -width / 2; at < width / 2 - 5; ) {
        const lot = hash(Math.round(at * 10 + x), Math.round(z) + row)
        const rest = width / 2 - at
        const front = rest < 20 ? rest : 8 + 9 * lot
        const plot = { x: x + at + front / 2, z: z + (row * (depth - deep)) / 2, width: front, depth: deep }
        this.#house(plot, storeys + Math.round(1.6 * (hash(Math.round(x + at), row + 9) - 0.5)), lot)
        at += front
      }
    }
    const roof = storey * storeys - 2
    // Side wings close the yard between the two rows. Their roofs are 4 m longer than their walls
    // and so run 2 m into the houses at either end.
    for (const side of [-1, 1]) {
      const lot = hash(x + side, z)
      const wing = { x: x + (side * (width - 11)) / 2, z, width: 11, depth: depth - 2 * deep }
      this.box(wing, 0, roof, matter.wall, lot)
      this.hip({ ...wing, width: 11.6, depth: wing.depth + 4 }, roof, roof + 4, lot, 1)
    }
    if (hash(x, z + 5) > 0.95) this.#church(x, z, 0.9 + 0.4 * hash(z, x))
    for (let at = -width / 2; at < width / 2; at += 28) this.lamps.push([x + at, 6, z - depth / 2 - 5, 0.8])
  }

  #house(plot: Plot, storeys: number, lot: number): void {
    const { x, z, width, depth } = plot
    const eaves = storey * storeys
    const ridge = eaves + 3.6 + 1.6 * lot
    this.box(plot, 0, eaves, matter.wall, lot)
    this.gable({ ...plot, depth: depth + 1 }, eaves, ridge, lot)
    const partyWall = x - width / 2
    this.box({ x: partyWall + 0.7, z: z - 1.5, width: 1.2, depth: 3.4 }, eaves + 1, ridge + 2.2, matter.stone, lot)
    // Farther houses get no dormers. Nearer ones have them only on the side facing the viewer: a
    // house 12 m wide gets three, at 2.6, 6 and 9.4 m.
    if (z > 700) return
    for (let at = 2.6; at < width - 1.6; at += 3.4) {
      const dormer = { x: partyWall + at, z: z - depth / 2 + 2.4, width: 1.7, depth: 3 }
      this.box(dormer, eaves + 0.4, eaves + 2.7, matter.wall, lot)
    }
  }

  /** Adds a distant block in simple shapes. Around the town's two centres it may be a tower. */
  #mass({ x, z, width, depth }: Plot): void {
    const lot = hash(x, z)
    // Closeness to a town centre, 1 at the first and 0.8 at the second. The larger value counts,
    // so the two never add up.
    const centre = Math.max(
      smoothstep(900, 0, Math.hypot(x + 1500, (z - 3900) * 0.8)),
      0.8 * smoothstep(750, 0, Math.hypot(x - 2700, (z - 4700) * 0.8)),
    )
    const rise = centre * hash(z + 1, x) ** 1.5
    // With `centre` 1 and a hash of 0.5, `rise` is about 0.35 and the tower about 141 m high.
    // Where `centre` is 0.16 or less, no hash up to 1 gives a tower.
    if (rise > 0.16) {
      this.#tower(x, z, 60 + 230 * rise, lot)
      return
    }
    for (const part of [-1, 1]) {
      const own = hash(x + part, z)
      const eaves = 13 + 14 * own + 26 * centre
      const half = { x: x + (part * width) / 4, z, width: width / 2 - 1, depth }
      // The walls of the halves stand 1 m apart, while their roofs meet.
      this.box(half, 0, eaves, matter.wall, own)
      this.hip({ ...half, width: width / 2 }, eaves, eaves + 6, own, 0.7)
    }
    if (hash(x, z + 5) > 0.985) this.#church(x, z, 1.2 + 0.6 * lot)
    if (lot > 0.55) this.lamps.push([x - width / 2 - 6, 8, z - depth / 2 - 5, 1])
  }

  #tower(x: number, z: number, height: number, lot: number): void {
    const side = 30 + 18 * lot
    const turn = 0.5 * lot
    this.box({ x, z, width: side, depth: side, turn }, 0, height, matter.tower, lot)
    this.box({ x, z, width: 0.72 * side, depth: 0.72 * side, turn }, height, height * 1.12 + 6, matter.tower, lot)
    // The mast starts at the main roof, so its lower part is hidden in the upper storeys.
    if (lot > 0.6) this.box({ x, z, width: 2.5, depth: 2.5 }, height, height * 1.35 + 12, matter.stone, lot)
  }

  #church(x: number, z: number, size: number): void {
    const tower = { x, z, width: 8 * size, depth: 8 * size }
    const nave = { x, z: z + 16 * size, width: 15 * size, depth: 28 * size }
    this.box(tower, 0, 36 * size, matter.stone, 0.4)
    this.hip({ ...tower, width: 6.4 * size, depth: 6.4 * size }, 36 * size, 60 * size, 0.9)
    this.box(nave, 0, 15 * size, matter.stone, 0.5)
    this.hip(nave, 15 * size, 24 * size, 0.2, 1)
  }

  /** Adds a cathedral with a large dome and two towers. */
  #cathedral(x: number, z: number): void {
    const nave = { x, z, width: 62, depth: 110 }
    this.box(nave, 0, 30, matter.stone, 0.6)
    this.hip(nave, 30, 40, 0.3, 1)
    // Pairs of radius and height, from the bottom up. The first lies at 28 m, below the nave's
    // eaves at 30, so that no gap shows. Two radii at 58 m make a ledge.
    const dome = [21, 28, 21, 58, 24, 58, 24, 61, 20, 63, 19, 73, 15.5, 82, 9, 89, 4, 91.5, 3.4, 100, 0.4, 108]
    this.turned(x, z, dome, 24, 0.8)
    for (const side of [x - 22, x + 22]) {
      this.box({ x: side, z: z - 52, width: 11, depth: 11 }, 0, 48, matter.stone, 0.6)
      this.turned(side, z - 52, [5, 48, 5, 56, 3, 61, 0.3, 68], 10, 0.7)
    }
  }

  #clockTower(x: number, z: number): void {
    const square = (side: number) => ({ x, z, width: side, depth: side })
    this.box(square(12), 0, 62, matter.stone, 0.7)
    this.box(square(14), 62, 76, matter.stone, 0.9)
    this.hip(square(13), 76, 84, 0.3)
    // Starts inside the roof below, which ends at 84 m, so its foot is covered.
    this.box(square(6.5), 79, 87, matter.stone, 0.7)
    this.hip(square(7.5), 87, 101, 0.3)
    this.lamps.push([x, 69, z - 8, 3.2])
    const hall = { x: x + 60, z: z + 34, width: 110, depth: 34 }
    this.box(hall, 0, 24, matter.wall, 0.9)
    this.hip(hall, 24, 33, 0.3, 0.9)
  }

  /** Adds trees and lamps along the water. */
  #banks(): void {
    for (let z = 150; z < 4200; z += z < 1600 ? 11 : 24) {
      for (const side of [-1, 1]) {
        // The slant turns a distance at right angles to the water into one along x. Without it the
        // trees would crowd the water at bends.
        const x = this.river(z) + side * (this.halfRiver(z) + 12) * this.#slant(z)
        this.#tree(x + side * 6, z, 7 + 3 * hash(z, side))
        if (Math.round(z / 11) % 3 === 0) this.lamps.push([x - side * 4, 5, z, 1.3])
      }
    }
  }

  #bridge(z: number, arches: number): void {
    const middle = this.river(z)
    const half = this.halfRiver(z) * 1.25 + 14
    const span = (2 * half) / arches
    this.box({ x: middle, z, width: 2 * half + 40, depth: 15 }, 9, 11.5, matter.stone, 0.7)
    // One round for each arch. The 1 m margin keeps rounding errors in the sum from starting
    // another arch at the far bank.
    for (let from = middle - half; from < middle + half - 1; from += span) {
      this.box({ x: from, z, width: 6, depth: 17 }, -2, 12.5, matter.stone, 0.6)
      // The arch as a row of blocks that hang lower towards the piers.
      for (let part = 1 / 24; part < 1; part += 1 / 12) {
        // Nearly 0 in the middle of the arch and about 6.2 m beside the piers, so the underside
        // falls from 8.8 to 2.6 m.
        const hang = 8 * Math.abs(2 * part - 1) ** 3
        this.box({ x: from + part * span, z, width: span / 12 + 0.1, depth: 13 }, 8.8 - hang, 9.2, matter.stone, 0.65)
      }
    }
    for (let x = -half; x <= half; x += span / 2)
      for (const side of [-7, 7]) this.lamps.push([middle + x, 16, z + side, 1.4])
  }

  #tree(x: number, z: number, size: number): void {
    const lot = hash(x * 7, z * 7)
    // All rings of a tree need the same number of corners, as the faces join them by index. Trees
    // beyond 700 m make do with 24 faces instead of 36.
    const sides = z < 700 ? 9 : 6
    const ring = (y: number, radius: number, turn: number) =>
      Array.from({ length: sides }, (_, i) => {
        // A `turn` of 0.5 sets a ring's corners between those of its neighbours.
        const angle = ((i + turn) * 2 * Math.PI) / sides
        const wide = radius * size * (0.85 + 0.3 * hash(i + x, y * 9 + z))
        return [x + wide * Math.cos(angle), (y + 0.25 * hash(z + i, y + x)) * size, z + wide * Math.sin(angle)] as const
      })
    const crown = [
      ring(0.2, 0.3, 0),
      ring(0.5, 0.58, 0.5),
      ring(0.85, 0.62, 0),
      ring(1.2, 0.45, 0.5),
      ring(1.45, 0.12, 0),
    ]
    for (let level = 1; level < crown.length; level++)
      for (let i = 0; i < sides; i++) {
        // Wraps to 0 after the last corner, which closes the ring.
        const next = (i + 1) % sides
        this.quad(crown[level - 1][i], crown[level - 1][next], crown[level][next], crown[level][i], matter.tree, lot)
      }
  }
}
