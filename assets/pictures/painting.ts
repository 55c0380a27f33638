import { type Air, type Colour, light } from './air'
import type { Birds } from './Birds'
import type { Exposure } from './finish'
import { clouds, hash, hills, mix, step } from './noise'
import { matter, type Town } from './Town'
import type { View } from './View'

interface Scene {
  /** Twice as wide and high as the picture: four looks a pixel. */
  view: View
  air: Air
  town: Town
  birds: Birds
}

const brick = [light('#6d5a5f'), light('#7a6a6c'), light('#8c8287'), light('#5c5464'), light('#96897f')]
const slate = [light('#4a4f66'), light('#5b5a70'), light('#6f5a60'), light('#414a62')]
const leaves = light('#5f6f62')
const stone = light('#7f7885')
const asphalt = light('#3a3c4e')
const skylight = light('#b9b6d6')
const sunlight = light('#ffb681')
const lampLight = light('#ffb765')
const deep = light('#2c3c58')

/** Paints a scene: for every pixel what is seen, the light on it, and the air before it. */
export function paint({ view, air, town, birds }: Scene): Exposure {
  const width = view.width / 2
  const height = view.height / 2
  const out = new Float32Array(width * height * 3)
  const houses = town.matters.length
  const normals = flatNormals(town.corners)
  const colour: Colour = [0, 0, 0]
  const mirrored: Colour = [0, 0, 0]
  const { eye, right, up, ahead, focus } = view

  const look = (x: number, y: number) => {
    const seen = view.seen[y * view.width + x]
    const across = (x + 0.5 - view.width / 2) / focus
    const above = (view.height / 2 - y - 0.5) / focus
    const length = Math.sqrt(1 + across * across + above * above)
    const dx = (ahead.x + across * right.x + above * up.x) / length
    const dy = (ahead.y + across * right.y + above * up.y) / length
    const dz = (ahead.z + across * right.z + above * up.z) / length
    if (seen < 0 && dy > -0.004) return air.sky(colour, dx, dy, dz)
    const distance = seen < 0 ? -eye.y / dy : length / view.nearness[y * view.width + x]
    const px = eye.x + dx * distance
    const py = eye.y + dy * distance
    const pz = eye.z + dz * distance
    if (seen < 0) ground(px, pz, dx, dy, dz, distance)
    else if (seen < houses) house(seen, px, py, pz, dx, dy, dz, distance)
    else feather(seen - houses, px, py, pz, dx, dy, dz)
    air.veil(colour, dx, dz, distance, eye.y, Math.max(0, py))
  }

  const ground = (x: number, z: number, dx: number, dy: number, dz: number, distance: number) => {
    const bank = town.fromRiver(x, z) - town.riverWidth(z)
    if (bank < 0) return water(x, z, dx, dy, dz, distance, bank)
    const dim = 0.35 + 0.25 * hills(x / 30, z / 30)
    // A pool of light under every lamp, along the water and in the streets.
    const along = bank < 22 ? Math.hypot(bank - 9, ((z + 1000) % 33) - 16.5) : lampless(x, z)
    const pool = 0.5 * Math.exp(-((along / 5.5) ** 2))
    for (let i = 0; i < 3; i++) colour[i] = asphalt[i] * skylight[i] * dim + pool * lampLight[i] * 0.4
  }

  const water = (x: number, z: number, dx: number, dy: number, dz: number, distance: number, bank: number) => {
    // Waves flatten with distance; what is left of them draws the reflections long.
    const calm = 1 / (1 + distance / 900)
    const tilt = 0.1 * calm * (clouds(x / 7, z / 2.6, 4) - 0.5)
    const sway = 0.05 * calm * (clouds(x / 3 + 40, z / 4, 3) - 0.5)
    let [mx, my, mz] = [dx - 2 * dy * sway, -dy + 2 * tilt, dz - 2 * dy * tilt]
    const length = Math.hypot(mx, my, mz)
    my = Math.max(0.01, my / length)
    mx /= length
    mz /= length
    air.sky(mirrored, mx, my, mz)
    const fresnel = 0.12 + 0.88 * (1 - my) ** 3
    const shore = 0.55 * step(-26, 0, bank + 8 * (hills(x / 7, z / 40) - 0.5))
    for (let i = 0; i < 3; i++) colour[i] = mix(deep[i] * 0.5, mirrored[i], fresnel) * (1 - shore)
  }

  const house = (
    face: number,
    x: number,
    y: number,
    z: number,
    dx: number,
    dy: number,
    dz: number,
    distance: number,
  ) => {
    const lot = town.lots[face]
    const of = town.matters[face]
    let [nx, ny, nz] = [normals[face * 3], normals[face * 3 + 1], normals[face * 3 + 2]]
    if (nx * dx + ny * dy + nz * dz > 0) [nx, ny, nz] = [-nx, -ny, -nz]
    if (of === matter.tree) [nx, ny, nz] = [0, 1.7 * step(1, 13, y) - 0.7, 0] // a crown has no facets
    const open = of === matter.roof ? 1 : 0.35 + 0.65 * step(0, 26, y) // little sky looks into a street
    const sky = open * (0.55 + 0.45 * ny)
    const sun = Math.max(0, air.towardsSun(nx, ny, nz)) * step(6, 30, y)
    const base =
      of === matter.tree
        ? leaves
        : of === matter.roof
          ? slate[Math.floor(lot * 4)]
          : of === matter.wall
            ? brick[Math.floor(lot * 5)]
            : stone
    const leafy = of === matter.tree ? 0.45 + 1.1 * clouds(x / 1.5 + y, z / 1.5 - y, 3) : 1
    const own = leafy * (0.85 + 0.3 * ((lot * 37) % 1))
    for (let i = 0; i < 3; i++) colour[i] = base[i] * own * (0.95 * sky * skylight[i] + 1.1 * sun * sunlight[i])
    if (of === matter.roof || of === matter.tower) {
      // Slates are smooth: looked at flatly, they take the colour of the sky behind them.
      const along = 2 * (nx * dx + ny * dy + nz * dz)
      const gleam = air.towardsSun(dx - along * nx, dy - along * ny, dz - along * nz) ** 14
      const course = of === matter.roof ? 0.75 + 0.5 * hash(Math.round(x / 1.1 + z / 1.3), Math.round(y / 0.7)) : 1
      for (let i = 0; i < 3; i++) colour[i] = colour[i] * course + 0.3 * gleam * sunlight[i] * course
    }
    if ((of === matter.wall || of === matter.tower) && Math.abs(ny) < 0.3)
      windows(lot, x, y, z, nx, nz, distance, of === matter.tower)
  }

  const windows = (
    lot: number,
    x: number,
    y: number,
    z: number,
    nx: number,
    nz: number,
    distance: number,
    tower: boolean,
  ) => {
    // Far away, several windows share one light.
    const scale = distance < 900 ? 1 : distance < 2000 ? 2 : 3
    const u = (x * nz - z * nx) / (2.9 * scale)
    const v = y / (3.4 * scale)
    const column = Math.floor(u)
    const floor = Math.floor(v)
    const inside = Math.abs(u - column - 0.5) < 0.24 && Math.abs(v - floor - 0.52) < 0.3
    if (!inside || y < 2) return
    const chance = hash(column * 3 + Math.round(lot * 999), floor)
    const lit = chance > (tower ? 0.86 : 0.8)
    const warmth = 0.35 + 1.1 * hash(floor, column)
    for (let i = 0; i < 3; i++) colour[i] = lit ? lampLight[i] * warmth : colour[i] * 0.55 + 0.02 * skylight[i]
  }

  const feather = (face: number, x: number, y: number, z: number, dx: number, dy: number, dz: number) => {
    const [a, b, c] = shares(birds.corners, face * 9, x, y, z)
    const at = (list: number[], from: number) => a * list[from] + b * list[from + 3] + c * list[from + 6]
    const from = face * 9
    let [nx, ny, nz] = [at(birds.normals, from), at(birds.normals, from + 1), at(birds.normals, from + 2)]
    const length = Math.hypot(nx, ny, nz)
    const side = nx * dx + ny * dy + nz * dz > 0 ? -1 : 1
    nx *= side / length
    ny *= side / length
    nz *= side / length
    const facing = -(nx * dx + ny * dy + nz * dz)
    const place = from % birds.places.length
    const [wide, tall, long] = [
      Math.abs(at(birds.places, place)),
      at(birds.places, place + 1),
      at(birds.places, place + 2),
    ]
    plumage(colour, wide, tall, long, facing)
    const rim = (1 - facing) ** 3
    const sun = Math.max(0, air.towardsSun(nx, ny, nz))
    const sky = 0.5 + 0.5 * ny
    for (let i = 0; i < 3; i++) {
      colour[i] =
        colour[i] * (0.25 + 0.9 * sky * skylight[i] + 1.1 * sun * sunlight[i]) +
        rim * (0.1 * skylight[i] + 1.3 * sunlight[i] * (0.08 + sun))
    }
  }

  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const pixel = (y * width + x) * 3
      const corner = 2 * y * view.width + 2 * x
      const alike =
        view.seen[corner] < 0 &&
        view.seen[corner + 1] < 0 &&
        view.seen[corner + view.width] < 0 &&
        view.seen[corner + view.width + 1] < 0
      const looks = alike ? 1 : 4
      for (let number = 0; number < looks; number++) {
        look(2 * x + (number & 1), 2 * y + (number >> 1))
        for (let i = 0; i < 3; i++) out[pixel + i] += colour[i] / looks
      }
    }
  }
  shine({ width, height, light: out }, view, town)
  return { width, height, light: out }
}

const plumes = {
  back: light('#36415f'),
  wing: light('#46527a'),
  dark: light('#12151f'),
  pale: light('#98a3bf'),
  green: light('#2c7a62'),
  violet: light('#7c3f86'),
  eye: light('#f08030'),
  cere: light('#d8d4dc'),
}

/**
 * A rock pigeon's coat, by the place on a bird at rest: two bars on the wing, dark tips, a pale rump, a neck that
 * changes its colour with the eye's place.
 */
function plumage(out: Colour, wide: number, tall: number, long: number, facing: number): void {
  const body = step(2.6, 1.8, wide)
  const neck = body * step(1.1, 1.9, long) * step(3.7, 3, long)
  const rump = body * step(-3.3, -3.8, long) * step(-6.4, -5.8, long)
  const behind = long + 0.045 * wide * wide // the bars follow the hind edge of the wing
  const bars =
    step(2.2, 3.4, wide) * step(8.4, 7, wide) * Math.max(band(behind, -0.9, 0.3), 0.8 * band(behind, 0.5, 0.2))
  const dark = Math.max(0.8 * step(9.5, 13.5, wide), step(-10.3, -10.8, long), 0.85 * bars)
  const turn = 0.5 + 0.5 * Math.sin(facing * 7 + long * 1.9)
  for (let i = 0; i < 3; i++) {
    const coat = mix(plumes.back[i], plumes.wing[i], 1 - body)
    const patterned = mix(mix(coat, plumes.pale[i], 0.85 * rump), plumes.dark[i], dark)
    out[i] = mix(patterned, mix(plumes.green[i], plumes.violet[i], turn), 0.9 * neck)
  }
  const face = long > 4.72 && wide < 1 ? (long < 5.05 && tall > 3.1 ? plumes.cere : plumes.dark) : undefined
  const fromEye = Math.hypot(tall - 3.38, long - 4.14)
  const eye = wide > 0.8 && wide < 1.2 && fromEye < 0.2 ? (fromEye < 0.09 ? plumes.dark : plumes.eye) : undefined
  const mark = eye ?? face
  if (mark) for (let i = 0; i < 3; i++) out[i] = mark[i]
}

const band = (value: number, middle: number, half: number) => step(half * 1.5, half * 0.8, Math.abs(value - middle))

/** How far the next street lamp is, roughly. */
function lampless(x: number, z: number): number {
  const [column, row] = [Math.floor(x / 27), Math.floor(z / 27)]
  return Math.hypot(x - 27 * (column + 0.4 + 0.2 * hash(column, row)), z - 27 * (row + 0.4 + 0.2 * hash(row, column)))
}

/** Lamps: each a point of light, if nothing stands before it. */
function shine({ width, height, light }: Exposure, view: View, town: Town): void {
  for (const [x, y, z, strength] of town.lamps) {
    const [px, py, depth] = view.project(x, y, z)
    if (depth < 1 || px < 0 || py < 0 || px >= view.width || py >= view.height) continue
    if (view.nearness[Math.floor(py) * view.width + Math.floor(px)] > 1.004 / depth) continue
    const radius = Math.max(0.6, (view.focus * 0.55) / depth / 2)
    const power = (strength * 1.5 * Math.exp(-depth / 2600)) / Math.max(1, radius)
    const [cx, cy] = [px / 2, py / 2]
    const reach = Math.ceil(radius * 3)
    for (let dy = -reach; dy <= reach; dy++)
      for (let dx = -reach; dx <= reach; dx++) {
        const [ix, iy] = [Math.floor(cx) + dx, Math.floor(cy) + dy]
        if (ix < 0 || iy < 0 || ix >= width || iy >= height) continue
        const away = ((ix + 0.5 - cx) ** 2 + (iy + 0.5 - cy) ** 2) / (radius * radius)
        for (let i = 0; i < 3; i++) light[(iy * width + ix) * 3 + i] += power * Math.exp(-away) * lampLight[i]
      }
  }
}

function flatNormals(corners: number[]): Float32Array {
  const normals = new Float32Array(corners.length / 3)
  for (let i = 0; i < corners.length; i += 9) {
    const [ux, uy, uz] = [corners[i + 3] - corners[i], corners[i + 4] - corners[i + 1], corners[i + 5] - corners[i + 2]]
    const [vx, vy, vz] = [corners[i + 6] - corners[i], corners[i + 7] - corners[i + 1], corners[i + 8] - corners[i + 2]]
    const normal = [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx]
    const length = Math.hypot(...normal) || 1
    normals.set(
      normal.map((value) => value / length),
      i / 3,
    )
  }
  return normals
}

/** How much of each corner is in a point of a triangle. */
function shares(corners: number[], at: number, x: number, y: number, z: number): [number, number, number] {
  const [ux, uy, uz] = [
    corners[at + 3] - corners[at],
    corners[at + 4] - corners[at + 1],
    corners[at + 5] - corners[at + 2],
  ]
  const [vx, vy, vz] = [
    corners[at + 6] - corners[at],
    corners[at + 7] - corners[at + 1],
    corners[at + 8] - corners[at + 2],
  ]
  const [px, py, pz] = [x - corners[at], y - corners[at + 1], z - corners[at + 2]]
  const uu = ux * ux + uy * uy + uz * uz
  const uv = ux * vx + uy * vy + uz * vz
  const vv = vx * vx + vy * vy + vz * vz
  const pu = px * ux + py * uy + pz * uz
  const pv = px * vx + py * vy + pz * vz
  const scale = 1 / (uu * vv - uv * uv || 1)
  const b = (vv * pu - uv * pv) * scale
  const c = (uu * pv - uv * pu) * scale
  return [1 - b - c, b, c]
}
