/*
 * Colours one point of a bird. The point's weights within its triangle blend the corners' normals,
 * for smooth shading, and their places on the resting bird, where `coat` looks up the plumage. The
 * pattern thus stays fixed to the body whatever the pose. Light from sky and sun then tints the
 * plumage, and a bright rim is added on top.
 */
import { mix, smoothstep } from '@/core/maths'
import { type Air, type Colour, light, skylight, sunlight } from './air'
import type { Birds } from './Birds'
import type { Sight } from './sight'

const back = light('#36415f')
const wing = light('#46527a')
const dark = light('#12151f')
const pale = light('#98a3bf')
const green = light('#2c7a62')
const violet = light('#7c3f86')
const iris = light('#f08030')
const cere = light('#d8d4dc')

export function paintPlumage(colour: Colour, sight: Sight, birds: Birds, face: number, air: Air): void {
  const { dx, dy, dz } = sight
  const [a, b, c] = shares(birds.corners, face * 9, sight)
  const blend = (list: number[], at: number) => a * list[at] + b * list[at + 3] + c * list[at + 6]
  const at = face * 9
  const normal = [blend(birds.normals, at), blend(birds.normals, at + 1), blend(birds.normals, at + 2)]
  const length = Math.hypot(...normal)
  // The normal is turned towards the viewer, as wings are seen from above and below. `facing` is
  // then 1 for a surface seen head-on and near 0 at the outline.
  const side = normal[0] * dx + normal[1] * dy + normal[2] * dz > 0 ? -1 : 1
  const [nx, ny, nz] = normal.map((value) => (side * value) / length)
  const facing = -(nx * dx + ny * dy + nz * dz)

  // `places` describes a single bird that all birds share, so the remainder leads from any bird's
  // triangle to the matching one there.
  const place = at % birds.places.length
  const wide = Math.abs(blend(birds.places, place))
  coat(colour, wide, blend(birds.places, place + 1), blend(birds.places, place + 2), facing)

  const sky = 0.9 * (0.5 + 0.5 * ny)
  const sun = air.towardsSun(nx, ny, nz)
  // The cube confines the rim to the outline: 0.125 at a `facing` of 0.5, nothing head-on.
  const rim = (1 - facing) ** 3
  for (let i = 0; i < 3; i++) {
    colour[i] *= 0.25 + sky * skylight[i] + 1.1 * sun * sunlight[i]
    colour[i] += rim * (0.1 * skylight[i] + 1.3 * sunlight[i] * (0.08 + sun))
  }
}

/**
 * Colour of a rock pigeon at a point of the bird at rest: two bars on the wing, dark tips, a pale rump, and a neck
 * whose colour changes with the angle of view.
 */
function coat(colour: Colour, wide: number, tall: number, long: number, facing: number): void {
  // With the larger edge first, smoothstep falls: 1 up to 1.8 from the middle of the bird, 0 from
  // 2.6.
  const body = smoothstep(2.6, 1.8, wide)
  const neck = 0.9 * body * smoothstep(1.1, 1.9, long) * smoothstep(3.7, 3, long)
  const rump = 0.85 * body * smoothstep(-3.3, -3.8, long) * smoothstep(-6.4, -5.8, long)
  const behind = long + 0.045 * wide * wide // the bars follow the hind edge of the wing
  const bars =
    0.85 *
    smoothstep(2.2, 3.4, wide) *
    smoothstep(8.4, 7, wide) *
    Math.max(band(behind, -0.9, 0.3), 0.8 * band(behind, 0.5, 0.2))
  const ends = Math.max(0.8 * smoothstep(9.5, 13.5, wide), smoothstep(-10.3, -10.8, long))
  const sheen = 0.5 + 0.5 * Math.sin(facing * 7 + long * 1.9)
  const mark = headMark(wide, tall, long)
  for (let i = 0; i < 3; i++) {
    const plain = mix(mix(wing[i], back[i], body), pale[i], rump)
    // Marks on the head replace the plumage entirely. Elsewhere the neck's sheen is laid over bars
    // and tips.
    colour[i] = mark?.[i] ?? mix(mix(plain, dark[i], Math.max(bars, ends)), mix(green[i], violet[i], sheen), neck)
  }
}

/**
 * Gives 1 near `middle` and fades to 0 outside: for a `half` of 0.3, full up to 0.24 away and gone
 * at 0.45.
 */
const band = (value: number, middle: number, half: number) =>
  smoothstep(half * 1.5, half * 0.8, Math.abs(value - middle))

function headMark(wide: number, tall: number, long: number): Colour | undefined {
  const fromEye = Math.hypot(tall - 3.38, long - 4.14)
  // `wide` has to be checked too, or the eye would show on every part of the head at that height
  // and length.
  if (wide > 0.8 && wide < 1.2 && fromEye < 0.2) return fromEye < 0.09 ? dark : iris
  if (long < 4.72 || wide > 1) return undefined
  return long < 5.05 && tall > 3.1 ? cere : dark
}

/** Weights of a triangle's corners at one of its points. */
function shares(corners: number[], at: number, { x, y, z }: Sight): [number, number, number] {
  const [ax, ay, az] = [corners[at], corners[at + 1], corners[at + 2]]
  const [ux, uy, uz] = [corners[at + 3] - ax, corners[at + 4] - ay, corners[at + 5] - az]
  const [vx, vy, vz] = [corners[at + 6] - ax, corners[at + 7] - ay, corners[at + 8] - az]
  const [px, py, pz] = [x - ax, y - ay, z - az]
  const uu = ux * ux + uy * uy + uz * uz
  const uv = ux * vx + uy * vy + uz * vz
  const vv = vx * vx + vy * vy + vz * vz
  const pu = px * ux + py * uy + pz * uz
  const pv = px * vx + py * vy + pz * vz
  // Solves p = b·u + c·v for the two edges from the first corner. The fallback to 1 avoids
  // dividing by zero for a triangle without area. Halfway between the second and third corners the
  // weights are 0, 0.5 and 0.5.
  const scale = 1 / (uu * vv - uv * uv || 1)
  const b = (vv * pu - uv * pv) * scale
  const c = (uu * pv - uv * pu) * scale
  return [1 - b - c, b, c]
}
