import {
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  MathUtils,
  Mesh,
  type Scene,
  type ShaderMaterial,
  Vector3,
} from 'three'
import { addToScene, airMaterial, FARTHEST, removeFromScene } from './air'
import fragmentShader from './contrail.frag.glsl?raw'
import vertexShader from './contrail.vert.glsl?raw'

const { randFloat, randFloatSpread } = MathUtils

const PLANES = 4
const MAX_RADIUS = 360 // m around the camera
const POINT_SPACING = 4 // m
const MAX_POINTS = 80
const FEWEST_POINTS = 19
const HALF_WIDTH = 0.85 // m
const FADE_RATE = 3 // per second

/** An aeroplane that crosses the sky. Its positions are relative to the camera. */
interface Plane {
  readonly head: Vector3
  /** Direction of flight in radians: the aeroplane moves along (cos, 0, sin). */
  heading: number
  turnRate: number
  speed: number
  /** Points of the contrail, from the oldest to the one at the aeroplane. */
  points: Vector3[]
}

/**
 * Contrails high in the sky, for players whose bird sits on a roof. Nothing moves until `setActive` switches them on.
 */
export class PlaneTrails {
  readonly mesh: Mesh<BufferGeometry, ShaderMaterial>
  readonly planes: Plane[] = Array.from({ length: PLANES }, (_, i) => startCrossing(i / PLANES))
  #opacity = 0
  #targetOpacity = 0

  constructor(scene: Scene) {
    const uniforms = { opacity: { value: 0 }, maxRadius: { value: MAX_RADIUS } }
    this.mesh = addToScene(scene, new Mesh(createRibbons(), airMaterial({ uniforms, vertexShader, fragmentShader })))
    this.mesh.renderOrder = FARTHEST
    this.mesh.visible = false
  }

  /** Fades the contrails in or out. */
  setActive(on: boolean): void {
    this.#targetOpacity = on ? 1 : 0
    if (on) this.mesh.visible = true
  }

  update(dt: number): void {
    if (!this.mesh.visible) return
    this.#opacity = MathUtils.damp(this.#opacity, this.#targetOpacity, FADE_RATE, dt)
    this.mesh.material.uniforms.opacity.value = this.#opacity
    this.mesh.visible = this.#targetOpacity === 1 || this.#opacity >= 0.01
    for (let i = 0; i < PLANES; i++) {
      fly(this.planes[i], dt)
      if (hasCrossed(this.planes[i])) this.planes[i] = startCrossing()
      drawRibbon(this.mesh.geometry, i, this.planes[i].points)
    }
  }

  dispose(): void {
    removeFromScene(this.mesh)
  }
}

/** Creates an aeroplane. `progress`: how much of the sky it has crossed already, 0 to 1. */
function startCrossing(progress = 0): Plane {
  let heading = randFloat(0, 2 * Math.PI)
  const turnRate = randFloat(0.012, 0.034) * (Math.random() < 0.5 ? -1 : 1)
  const speed = randFloat(9, 18)
  const aside = randFloatSpread(1.2 * MAX_RADIUS)
  const head = new Vector3(
    -MAX_RADIUS * Math.cos(heading) - aside * Math.sin(heading),
    randFloat(90, 190),
    -MAX_RADIUS * Math.sin(heading) + aside * Math.cos(heading),
  )
  const turn = (turnRate * POINT_SPACING) / speed
  const steps = Math.floor((2 * MAX_RADIUS * progress) / POINT_SPACING)
  for (let step = 0; step < steps; step++) {
    heading += turn
    advance(head, heading, POINT_SPACING)
  }
  const points = [head.clone()]
  const length = MathUtils.clamp(steps, FEWEST_POINTS, MAX_POINTS)
  for (let back = heading; points.length < length; back -= turn) {
    points.unshift(advance(points[0].clone(), back, -POINT_SPACING))
  }
  return { head, heading, turnRate, speed, points }
}

const advance = (place: Vector3, heading: number, distance: number) => {
  place.x += Math.cos(heading) * distance
  place.z += Math.sin(heading) * distance
  return place
}

function fly(plane: Plane, dt: number): void {
  const { head, points, speed } = plane
  plane.heading += plane.turnRate * dt
  advance(head, plane.heading, speed * dt)
  const newest = points[points.length - 1]
  newest.copy(head)
  if (newest.distanceTo(points[points.length - 2]) < POINT_SPACING) return
  const next = points.length === MAX_POINTS ? (points.shift() as Vector3) : new Vector3()
  points.push(next.copy(head))
}

/** Whether an aeroplane and its whole contrail have left the visible sky. False while it is still approaching. */
function hasCrossed({ head, heading, points }: Plane): boolean {
  const isLeaving = head.x * Math.cos(heading) + head.z * Math.sin(heading) > 0
  return isLeaving && isOutside(head) && isOutside(points[0])
}

const isOutside = ({ x, z }: Vector3) => Math.hypot(x, z) > MAX_RADIUS

/** Creates a strip of vertex pairs for each aeroplane. */
function createRibbons(): BufferGeometry {
  const index: number[] = []
  for (let pair = 0; pair < PLANES * MAX_POINTS; pair++) {
    if (pair % MAX_POINTS === MAX_POINTS - 1) continue
    const i = 2 * pair
    index.push(i, i + 2, i + 1, i + 1, i + 2, i + 3)
  }
  const vertices = 2 * PLANES * MAX_POINTS
  const across = Float32Array.from({ length: vertices }, (_, i) => (i % 2 ? 1 : -1))
  const moving = (itemSize: number) =>
    new BufferAttribute(new Float32Array(itemSize * vertices), itemSize).setUsage(DynamicDrawUsage)
  return new BufferGeometry()
    .setAttribute('position', moving(3))
    .setAttribute('aAlong', moving(1))
    .setAttribute('aAcross', new BufferAttribute(across, 1))
    .setIndex(index)
}

const side = new Vector3()

/**
 * Updates the strip of an aeroplane. It faces the camera and is wider at its old end. Unused vertices collapse to a
 * point at the aeroplane.
 */
function drawRibbon(geometry: BufferGeometry, plane: number, points: readonly Vector3[]): void {
  const { position, aAlong } = geometry.attributes as Record<string, BufferAttribute>
  const last = points.length - 1
  for (let i = 0; i < MAX_POINTS; i++) {
    const point = points[Math.min(i, last)]
    const along = Math.min(i / last, 1)
    side.subVectors(points[Math.min(i + 1, last)], points[Math.max(Math.min(i, last) - 1, 0)])
    side.cross(point).setLength(i > last ? 0 : HALF_WIDTH * (1.5 - along))
    const vertex = 2 * (plane * MAX_POINTS + i)
    position.setXYZ(vertex, point.x - side.x, point.y - side.y, point.z - side.z)
    position.setXYZ(vertex + 1, point.x + side.x, point.y + side.y, point.z + side.z)
    aAlong.setX(vertex, along)
    aAlong.setX(vertex + 1, along)
  }
  position.needsUpdate = aAlong.needsUpdate = true
}
