import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  Mesh,
  MeshBasicMaterial,
  Vector3,
} from 'three'

/**
 * A thin tube through the latest positions of a bird, solid at its far end and fading towards the bird. Its buffers
 * have room for `maxPoints` from the start.
 */
export class TrailTube extends Mesh<BufferGeometry, MeshBasicMaterial> {
  readonly points: Vector3[] = [] // positions of the bird, oldest first
  readonly gaps: boolean[] = [] // for each point, whether the tube has a gap there
  changed = false // whether points have changed since the last refill
  readonly #spare: Vector3[] = []
  readonly #centres: Vector3[]
  #sides: number

  constructor(
    readonly maxPoints: number,
    sides: number,
    opacity: number,
  ) {
    const look = { transparent: true, vertexColors: true, depthWrite: false, blending: AdditiveBlending, opacity }
    super(tubeGeometry(maxPoints, sides), new MeshBasicMaterial(look))
    this.#sides = sides
    this.#centres = Array.from({ length: maxPoints }, () => new Vector3())
    this.frustumCulled = false
    this.visible = false
  }

  addPoint(point: Vector3, isGap: boolean): void {
    if (this.points.length === this.maxPoints) this.dropOldest()
    this.points.push((this.#spare.pop() ?? new Vector3()).copy(point))
    this.gaps.push(isGap)
    this.changed = true
  }

  dropOldest(): void {
    const oldest = this.points.shift()
    if (!oldest) return
    this.#spare.push(oldest)
    this.gaps.shift()
    this.changed = true
  }

  refill(radius: number, sides: number): void {
    if (sides !== this.#sides) {
      this.geometry.dispose()
      this.geometry = tubeGeometry(this.maxPoints, sides)
      this.#sides = sides
    }
    const last = this.points.length - 1
    this.geometry.setDrawRange(0, Math.max(0, last) * sides * 6)
    if (last < 1) return
    spreadEvenly(this.points, this.#centres)
    const { position, color } = this.geometry.attributes as Record<string, BufferAttribute>
    let vertex = 0
    for (let ring = 0; ring <= last; ring++) {
      turnFrame(this.#centres, ring, last)
      const alpha = this.gaps[ring] ? 0 : 1 - ring / last
      const { x, y, z } = this.#centres[ring]
      for (let side = 0; side <= sides; side++, vertex++) {
        const angle = (2 * Math.PI * side) / sides
        const n = -Math.cos(angle) * radius
        const b = Math.sin(angle) * radius
        position.setXYZ(
          vertex,
          x + n * normal.x + b * binormal.x,
          y + n * normal.y + b * binormal.y,
          z + n * normal.z + b * binormal.z,
        )
        color.setW(vertex, alpha)
      }
    }
    position.needsUpdate = color.needsUpdate = true
  }

  empty(): void {
    while (this.points.length > 0) this.dropOldest()
    this.changed = false
    this.visible = false
    this.geometry.setDrawRange(0, 0)
  }

  override dispose(): void {
    this.removeFromParent()
    this.geometry.dispose()
    this.material.dispose()
  }
}

/** A white tube of rings that have `sides` + 1 vertices each and are joined in order. */
function tubeGeometry(rings: number, sides: number): BufferGeometry {
  const vertices = rings * (sides + 1)
  const index = new Uint32Array((rings - 1) * sides * 6)
  let i = 0
  for (let ring = 0; ring < rings - 1; ring++) {
    for (let side = 0; side < sides; side++) {
      const here = ring * (sides + 1) + side
      const next = here + sides + 1
      index.set([here, next, here + 1, next, next + 1, here + 1], i)
      i += 6
    }
  }
  const geometry = new BufferGeometry()
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(vertices * 3), 3).setUsage(DynamicDrawUsage))
  geometry.setAttribute(
    'color',
    new BufferAttribute(new Float32Array(vertices * 4).fill(1), 4).setUsage(DynamicDrawUsage),
  )
  geometry.setIndex(new BufferAttribute(index, 1))
  geometry.setDrawRange(0, 0)
  return geometry
}

/**
 * Places as many centres as there are points at equal distances along the curve through them. The points lie so close
 * together that their straight distances measure the curve.
 */
function spreadEvenly(points: Vector3[], centres: Vector3[]): void {
  const last = points.length - 1
  let length = 0
  for (let i = 0; i < last; i++) length += points[i].distanceTo(points[i + 1])

  let segment = 0
  let start = 0 // distance of the segment from the far end
  let span = points[0].distanceTo(points[1])
  for (let i = 0; i <= last; i++) {
    const wanted = (length * i) / last
    while (segment < last - 1 && start + span < wanted) {
      segment++
      start += span
      span = points[segment].distanceTo(points[segment + 1])
    }
    const share = span > 0 ? Math.min(1, (wanted - start) / span) : 0
    findOnCurve(points, segment, share, centres[i])
  }
}

const before = new Vector3()
const after = new Vector3()

/**
 * Finds the place at `share` of the way from point `i` to the next, on a centripetal Catmull-Rom curve through all points.
 * `CatmullRomCurve3` of three.js finds the same, but leaves 300 bytes of garbage for each place.
 */
function findOnCurve(points: Vector3[], i: number, share: number, out: Vector3): void {
  const from = points[i]
  const to = points[i + 1]
  const first = i > 0 ? points[i - 1] : before.copy(from).multiplyScalar(2).sub(to)
  const last = i + 2 < points.length ? points[i + 2] : after.copy(to).multiplyScalar(2).sub(from)
  const span = Math.sqrt(from.distanceTo(to)) || 1
  const spanBefore = Math.sqrt(first.distanceTo(from)) || span
  const spanAfter = Math.sqrt(to.distanceTo(last)) || span
  const leaving = share * (1 - share) ** 2 // weight of the direction at `from`
  const arriving = share ** 2 * (share - 1) // and at `to`
  const a = leaving * (span / (spanBefore + span) - span / spanBefore)
  const d = arriving * (span / spanAfter - span / (span + spanAfter))
  const c =
    share ** 2 * (3 - 2 * share) + leaving * (spanBefore / (spanBefore + span)) + arriving * (1 - span / spanAfter)
  const b = 1 - a - c - d
  out.x = a * first.x + b * from.x + c * to.x + d * last.x
  out.y = a * first.y + b * from.y + c * to.y + d * last.y
  out.z = a * first.z + b * from.z + c * to.z + d * last.z
}

const tangent = new Vector3()
const normal = new Vector3()
const binormal = new Vector3()

/**
 * Sets `normal` and `binormal` for a ring. They turn on from those of the ring before, so that the tube never twists.
 */
function turnFrame(centres: Vector3[], ring: number, last: number): void {
  tangent.subVectors(centres[Math.min(ring + 1, last)], centres[Math.max(ring - 1, 0)]).normalize()
  if (ring === 0) {
    const x = Math.abs(tangent.x)
    const y = Math.abs(tangent.y)
    const z = Math.abs(tangent.z)
    normal.set(x <= y && x <= z ? 1 : 0, y < x && y <= z ? 1 : 0, z < x && z < y ? 1 : 0)
  }
  normal.addScaledVector(tangent, -normal.dot(tangent)).normalize()
  binormal.crossVectors(tangent, normal)
}
