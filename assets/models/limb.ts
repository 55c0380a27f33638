import { Vector3 } from 'three'
import { through } from './curve'
import type { Bones, Surface } from './Surface'

/** Adds a round limb through a few points, each with its radius: x, y, z, radius. */
export function addLimb(surface: Surface, path: readonly number[][], bones: Bones, rows = 9, around = 7): void {
  const line = through(path.map((row, i) => [i, ...row]))
  const point = (t: number) => new Vector3(...line(Math.min(path.length - 1, Math.max(0, t))))
  surface.rings(rows, around, (row, step) => {
    const t = ((path.length - 1) * row) / (rows - 1)
    const ahead = point(t + 0.05)
      .sub(point(t - 0.05))
      .normalize()
    const out = new Vector3(1, 0, 0).cross(ahead).normalize()
    const at = point(t).addScaledVector(out.applyAxisAngle(ahead, (2 * Math.PI * step) / around), line(t)[3])
    return { at, bones }
  })
}
