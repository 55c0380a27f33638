import { Vector3 } from 'three'

export interface Lens {
  eye: Vector3
  /** Degrees by which the camera looks to the right. */
  turn: number
  /** Degrees by which the camera looks down. */
  dip: number
  /** Degrees by which the camera is tilted clockwise. */
  roll?: number
  /** Field of view from the picture's top to its bottom, degrees. */
  height: number
}

/** Finds for every pixel the nearest of many triangles, and its distance. */
export class View {
  readonly eye: Vector3
  readonly right: Vector3
  readonly up: Vector3
  readonly ahead: Vector3
  /** Focal length: pixels for one unit at a distance of one unit. */
  readonly focus: number
  /** For every pixel the number of the triangle seen there, -1 for none. */
  readonly seen: Int32Array
  /** For every pixel 1 / depth of what is seen there. Depth is measured along the camera's axis. */
  readonly nearness: Float32Array

  constructor(
    readonly width: number,
    readonly height: number,
    { eye, turn, dip, roll = 0, height: opening }: Lens,
  ) {
    const rad = Math.PI / 180
    this.eye = eye
    this.ahead = new Vector3(
      Math.sin(turn * rad) * Math.cos(dip * rad),
      -Math.sin(dip * rad),
      Math.cos(turn * rad) * Math.cos(dip * rad),
    )
    this.right = new Vector3(Math.cos(turn * rad), 0, -Math.sin(turn * rad))
    this.up = new Vector3().crossVectors(this.ahead, this.right)
    this.right.applyAxisAngle(this.ahead, -roll * rad)
    this.up.applyAxisAngle(this.ahead, -roll * rad)
    this.focus = height / 2 / Math.tan((opening / 2) * rad)
    this.seen = new Int32Array(width * height).fill(-1)
    this.nearness = new Float32Array(width * height)
  }

  /** A point's position in the picture, in pixels, and its depth. */
  project(x: number, y: number, z: number): [x: number, y: number, depth: number] {
    const { eye, right, up, ahead, focus } = this
    const dx = x - eye.x
    const dy = y - eye.y
    const dz = z - eye.z
    const depth = dx * ahead.x + dy * ahead.y + dz * ahead.z
    return [
      this.width / 2 + (focus * (dx * right.x + dy * right.y + dz * right.z)) / depth,
      this.height / 2 - (focus * (dx * up.x + dy * up.y + dz * up.z)) / depth,
      depth,
    ]
  }

  /**
   * Draws triangles of three corners each, nine numbers a triangle, and numbers them from `first` on.
   * Those that reach behind the eye are left out.
   */
  draw(corners: ArrayLike<number>, first = 0): void {
    const { width, height, seen, nearness } = this
    for (let i = 0; i < corners.length; i += 9) {
      const [ax, ay, az] = this.project(corners[i], corners[i + 1], corners[i + 2])
      const [bx, by, bz] = this.project(corners[i + 3], corners[i + 4], corners[i + 5])
      const [cx, cy, cz] = this.project(corners[i + 6], corners[i + 7], corners[i + 8])
      if (az < 0.5 || bz < 0.5 || cz < 0.5) continue
      const area = (bx - ax) * (cy - ay) - (by - ay) * (cx - ax)
      if (area === 0) continue
      const left = Math.max(0, Math.ceil(Math.min(ax, bx, cx) - 0.5))
      const end = Math.min(width - 1, Math.floor(Math.max(ax, bx, cx) - 0.5))
      const top = Math.max(0, Math.ceil(Math.min(ay, by, cy) - 0.5))
      const bottom = Math.min(height - 1, Math.floor(Math.max(ay, by, cy) - 0.5))
      // The weights of the corners b and c, and with them the nearness, change evenly across the picture.
      const bStep = (cy - ay) / area
      const cStep = (ay - by) / area
      const bDown = (ax - cx) / area
      const cDown = (bx - ax) / area
      const a = 1 / az
      const toB = 1 / bz - a
      const toC = 1 / cz - a
      for (let y = top; y <= bottom; y++) {
        const down = y + 0.5 - ay
        let b = (left + 0.5 - ax) * bStep + down * bDown
        let c = (left + 0.5 - ax) * cStep + down * cDown
        for (let pixel = y * width + left; pixel <= y * width + end; pixel++, b += bStep, c += cStep) {
          if (b < 0 || c < 0 || b + c > 1) continue
          const near = a + b * toB + c * toC
          if (near <= nearness[pixel]) continue
          nearness[pixel] = near
          seen[pixel] = first + i / 9
        }
      }
    }
  }
}
