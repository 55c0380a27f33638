/*
 * Turns the triangle numbers and depths already drawn into the view into a picture in linear
 * light. Each pixel averages its samples: `look` finds the point that a sample sees, has the
 * matching painter colour it and lays the haze over it. The lamps are added afterwards, straight
 * onto the averaged light. The view must hold the town and the birds before `paint` runs, as
 * nothing is drawn into it here.
 */
import { type Air, type Colour, lampLight } from './air'
import type { Birds } from './Birds'
import type { Exposure } from './finish'
import { paintGround } from './ground'
import { paintHouse } from './house'
import { paintPlumage } from './plumage'
import type { Sight } from './sight'
import type { Town } from './Town'
import type { View } from './View'

interface Scene {
  /**
   * Twice as wide and high as the picture, for four samples a pixel. The town's triangles come first, then the birds'.
   */
  view: View
  air: Air
  town: Town
  birds: Birds
}

/** Paints a scene: for every pixel the surface that is seen, the light on it, and the haze before it. */
export function paint(scene: Scene): Exposure {
  const { view, town } = scene
  const width = view.width / 2
  const height = view.height / 2
  const light = new Float32Array(width * height * 3)
  // Only the town needs flat normals; the birds bring their own, which are blended across each
  // triangle.
  const normals = flatNormals(town.corners)
  const colour: Colour = [0, 0, 0]
  // `colour` and `sight` are reused for every sample to spare allocations, so a painter must
  // overwrite `colour` and must not keep either of them.
  const sight: Sight = { dx: 0, dy: 0, dz: 0, distance: 0, x: 0, y: 0, z: 0 }
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const pixel = (y * width + x) * 3
      const first = 2 * y * view.width + 2 * x
      // An empty sample holds -1 and triangles count from 0, so the sum is -4 only if all four are
      // empty. Such a pixel has no edge to smooth, and one look is enough.
      const isOpen =
        view.seen[first] + view.seen[first + 1] + view.seen[first + view.width] + view.seen[first + view.width + 1] ===
        -4
      const looks = isOpen ? 1 : 4
      for (let number = 0; number < looks; number++) {
        look(colour, sight, scene, normals, 2 * x + (number & 1), 2 * y + (number >> 1))
        for (let i = 0; i < 3; i++) light[pixel + i] += colour[i] / looks
      }
    }
  }
  const exposure = { width, height, light }
  for (const lamp of town.lamps) shine(exposure, view, lamp)
  return exposure
}

function look(colour: Colour, sight: Sight, scene: Scene, normals: Float32Array, column: number, row: number): void {
  const { view, air, town, birds } = scene
  const { eye, right, up, ahead, focus } = view
  const pixel = row * view.width + column
  const face = view.seen[pixel]
  const across = (column + 0.5 - view.width / 2) / focus
  const above = (view.height / 2 - row - 0.5) / focus
  const length = Math.sqrt(1 + across * across + above * above)
  sight.dx = (ahead.x + across * right.x + above * up.x) / length
  sight.dy = (ahead.y + across * right.y + above * up.y) / length
  sight.dz = (ahead.z + across * right.z + above * up.z) / length
  // Just below the horizon the ground would be extremely far away: from an eye at 150 m, a `dy` of
  // -0.004 meets it after 37,500 m. Such rays count as sky, which also keeps the division below
  // away from zero.
  if (face < 0 && sight.dy > -0.004) {
    air.sky(colour, sight.dx, sight.dy, sight.dz)
    return
  }

  // The ground is the plane y = 0. For a triangle, `nearness` is one over the depth straight
  // ahead, and `length` stretches that along the ray: depth 10 with `length` 1.25 gives 12.5 m.
  sight.distance = face < 0 ? -eye.y / sight.dy : length / view.nearness[pixel]
  sight.x = eye.x + sight.dx * sight.distance
  sight.y = eye.y + sight.dy * sight.distance
  sight.z = eye.z + sight.dz * sight.distance
  const houses = town.matters.length
  if (face < 0) paintGround(colour, sight, town, air)
  else if (face >= houses) paintPlumage(colour, sight, birds, face - houses, air)
  else paintHouse(colour, sight, town, normals, face, air)
  air.veil(colour, sight, eye.y)
}

/** Adds the light of a lamp, if nothing hides it. */
function shine({ width, height, light }: Exposure, view: View, [x, y, z, strength]: Town['lamps'][number]): void {
  const [px, py, depth] = view.project(x, y, z)
  if (depth < 1 || px < 0 || py < 0 || px >= view.width || py >= view.height) return
  // The small margin keeps a lamp from being hidden by a surface at its own depth. At 1000 m, only
  // something nearer than about 996 m hides it.
  if (view.nearness[Math.floor(py) * view.width + Math.floor(px)] > 1.004 / depth) return
  const radius = Math.max(0.6, (view.focus * 0.55) / depth / 2)
  const power = (strength * 1.5 * Math.exp(-depth / 2600)) / Math.max(1, radius)
  // At three radii the glow has fallen to exp(-9), about 0.0001, so the cut can't be seen.
  const reach = Math.ceil(radius * 3)
  for (
    let row = Math.max(0, Math.floor(py / 2) - reach);
    row <= Math.min(height - 1, Math.floor(py / 2) + reach);
    row++
  )
    for (
      let column = Math.max(0, Math.floor(px / 2) - reach);
      column <= Math.min(width - 1, Math.floor(px / 2) + reach);
      column++
    ) {
      const away = ((column + 0.5 - px / 2) ** 2 + (row + 0.5 - py / 2) ** 2) / (radius * radius)
      for (let i = 0; i < 3; i++) light[(row * width + column) * 3 + i] += power * Math.exp(-away) * lampLight[i]
    }
}

function flatNormals(corners: number[]): Float32Array {
  const normals = new Float32Array(corners.length / 3)
  for (let i = 0; i < corners.length; i += 9) {
    const [ux, uy, uz] = [corners[i + 3] - corners[i], corners[i + 4] - corners[i + 1], corners[i + 5] - corners[i + 2]]
    const [vx, vy, vz] = [corners[i + 6] - corners[i], corners[i + 7] - corners[i + 1], corners[i + 8] - corners[i + 2]]
    const [x, y, z] = [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx]
    // Triangles without area, such as the second half of a gable's end, get a zero normal instead
    // of NaN.
    const length = Math.hypot(x, y, z) || 1
    normals.set([x / length, y / length, z / length], i / 3)
  }
  return normals
}
