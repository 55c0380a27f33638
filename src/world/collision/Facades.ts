import { type BuildingForcefield, createWall } from './BuildingForcefield'
import type { ForcefieldConfig } from './forcefieldConfig'

/** Sums of the normals of all walls on a line, separately for walls that face to its left and to its right. */
interface Faces {
  leftX: number
  leftZ: number
  rightX: number
  rightZ: number
}

/**
 * The ground line of one or more walls from a to b, with their lowest and highest point. Coordinates are multiples of 1
 * / `facadeSegmentWeldScale`. a is the end with the smaller x, or with the smaller z if x is the same.
 */
interface Edge extends Faces {
  ax: number
  az: number
  bx: number
  bz: number
  yMin: number
  yMax: number
}

/** Walls on one straight line with the same bottom and top. */
interface Line {
  dx: number
  dz: number
  offset: number
  yMin: number
  yMax: number
  spans: Span[]
}

interface Span extends Faces {
  from: number
  to: number
}

/** Collinear walls are merged if the gap between them is not larger than this. */
const GAP = 0.15

/** Collects the vertical triangles of a tile and merges them into few long walls. */
export class Facades {
  /** All edges. Those with the same ground line share a list. */
  readonly #edges: Edge[][] = []
  readonly #byStart = new Map<number, Edge[][]>()

  constructor(
    readonly config: ForcefieldConfig,
    /** How far a dive has raised the city. It is subtracted from all heights. */
    readonly raised: number,
  ) {}

  /** Adds triangles. `corners` holds world positions. Without an `index` every three corners are a triangle. */
  add(corners: Float64Array, index: ArrayLike<number> | null, fromTriangle: number, toTriangle: number): void {
    const {
      facadeSegmentMaxNormalY: flattest,
      facadeSegmentMinLength: shortest,
      facadeSegmentMinHeight: lowest,
    } = this.config
    for (let i = 3 * fromTriangle; i < 3 * toTriangle; i += 3) {
      const a = 3 * (index ? index[i] : i)
      const b = 3 * (index ? index[i + 1] : i + 1)
      const c = 3 * (index ? index[i + 2] : i + 2)
      const yMin = Math.min(corners[a + 1], corners[b + 1], corners[c + 1]) - this.raised
      const yMax = Math.max(corners[a + 1], corners[b + 1], corners[c + 1]) - this.raised
      if (!(yMax - yMin >= lowest)) continue

      const [abx, aby, abz] = [
        corners[b] - corners[a],
        corners[b + 1] - corners[a + 1],
        corners[b + 2] - corners[a + 2],
      ]
      const [acx, acy, acz] = [
        corners[c] - corners[a],
        corners[c + 1] - corners[a + 1],
        corners[c + 2] - corners[a + 2],
      ]
      const nx = aby * acz - abz * acy
      const ny = abz * acx - abx * acz
      const nz = abx * acy - aby * acx
      const area = Math.sqrt(nx * nx + ny * ny + nz * nz)
      const across = Math.sqrt(nx * nx + nz * nz)
      if (!(area >= 1e-8 && across >= 1e-8) || Math.abs(ny) / area > flattest) continue

      const ab = abx * abx + abz * abz
      const ac = acx * acx + acz * acz
      const bc = (acx - abx) ** 2 + (acz - abz) ** 2
      const from = bc > Math.max(ab, ac) ? b : a
      const to = ac > ab || from === b ? c : b
      if (Math.max(ab, ac, bc) < shortest * shortest) continue
      this.#weld(corners[from], corners[from + 2], corners[to], corners[to + 2], yMin, yMax, nx / across, nz / across)
    }
  }

  #weld(fromX: number, fromZ: number, toX: number, toZ: number, yMin: number, yMax: number, nx: number, nz: number) {
    const scale = this.config.facadeSegmentWeldScale
    let [ax, az, bx, bz] = [
      Math.round(fromX * scale),
      Math.round(fromZ * scale),
      Math.round(toX * scale),
      Math.round(toZ * scale),
    ]
    if (ax === bx && az === bz) return
    if (ax > bx || (ax === bx && az > bz)) [ax, az, bx, bz] = [bx, bz, ax, az]

    const start = ax * 2 ** 26 + az
    const sameStart = this.#byStart.get(start)
    let onLine = sameStart?.find(([edge]) => edge.bx === bx && edge.bz === bz)
    if (!onLine) {
      onLine = []
      this.#edges.push(onLine)
      if (sameStart) sameStart.push(onLine)
      else this.#byStart.set(start, [onLine])
    }
    let edge = onLine.find((known) => yMin <= known.yMax + 0.25 && yMax >= known.yMin - 0.25)
    if (!edge) {
      edge = { ax, az, bx, bz, yMin, yMax, leftX: 0, leftZ: 0, rightX: 0, rightZ: 0 }
      onLine.push(edge)
    }
    edge.yMin = Math.min(edge.yMin, yMin)
    edge.yMax = Math.max(edge.yMax, yMax)
    if (nz * (bx - ax) - nx * (bz - az) >= 0) {
      edge.leftX += nx
      edge.leftZ += nz
    } else {
      edge.rightX += nx
      edge.rightZ += nz
    }
  }

  merge(): BuildingForcefield[] {
    const { minReachableYMax } = this.config
    const lines = new Map<string, Line>()
    for (const onLine of this.#edges) {
      for (const edge of onLine) {
        // Walls are merged only if their tops differ by less than 0.1. So lower edges can't be part of a wall that a
        // bird reaches.
        if (edge.yMax >= minReachableYMax - 0.1) this.#joinLine(edge, lines)
      }
    }
    const walls: BuildingForcefield[] = []
    for (const line of lines.values()) this.#cutLine(line, walls)
    return walls
  }

  #joinLine(edge: Edge, lines: Map<string, Line>): void {
    const { facadeSegmentWeldScale: scale, facadeSegmentMinLength } = this.config
    const { yMin, yMax, leftX, leftZ, rightX, rightZ } = edge
    const [ax, az, bx, bz] = [edge.ax / scale, edge.az / scale, edge.bx / scale, edge.bz / scale]
    const length = Math.hypot(bx - ax, bz - az)
    if (length < facadeSegmentMinLength) return
    const [dx, dz] = [(bx - ax) / length, (bz - az) / length]
    const offset = dx * az - dz * ax
    const key = `${Math.round(1000 * dx)},${Math.round(1000 * dz)},${Math.round(scale * offset)},${Math.round(10 * yMin)},${Math.round(10 * yMax)}`
    let line = lines.get(key)
    if (!line) {
      line = { dx, dz, offset, yMin, yMax, spans: [] }
      lines.set(key, line)
    }
    line.yMin = Math.min(line.yMin, yMin)
    line.yMax = Math.max(line.yMax, yMax)
    line.spans.push({ from: dx * ax + dz * az, to: dx * bx + dz * bz, leftX, leftZ, rightX, rightZ })
  }

  #cutLine({ dx, dz, offset, yMin, yMax, spans }: Line, out: BuildingForcefield[]): void {
    const { facadeSegmentMinLength, padding } = this.config
    const close = ({ from, to, leftX, leftZ, rightX, rightZ }: Span) => {
      if (to - from < facadeSegmentMinLength) return
      const [x, z] = [-dz * offset, dx * offset]
      const [ax, az, bx, bz] = [from * dx + x, from * dz + z, to * dx + x, to * dz + z]
      // The walls of two adjoining buildings may overlap only partly, so the merged wall blocks from both sides.
      const isShared = (leftX || leftZ) && (rightX || rightZ)
      const [nx, nz] = isShared ? [0, 0] : [leftX + rightX, leftZ + rightZ]
      out.push(createWall(ax, az, bx, bz, nx, nz, yMin, yMax, padding))
    }
    const [first, ...rest] = spans.sort((a, b) => a.from - b.from)
    let open = first
    for (const span of rest) {
      if (span.from > open.to + GAP) {
        close(open)
        open = span
        continue
      }
      open.to = Math.max(open.to, span.to)
      open.leftX += span.leftX
      open.leftZ += span.leftZ
      open.rightX += span.rightX
      open.rightZ += span.rightZ
    }
    close(open)
  }
}
