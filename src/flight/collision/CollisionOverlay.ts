import { BufferGeometry, Float32BufferAttribute, LineBasicMaterial, LineSegments, type Scene } from 'three'
import type { BuildingForcefield } from '@/world/collision/BuildingForcefield'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import { isBox, isMask, isWall } from './shapes'
import { birdRadius, blocksAt, flightHeight } from './surroundings'

type Rgb = readonly [red: number, green: number, blue: number]

const BLOCKS: Rgb = [1, 0.04, 0.02]
const TOO_LOW_OR_HIGH: Rgb = [0.04, 0.42, 1]
const BIRD: Rgb = [1, 0.95, 0]

/** Time between two updates of the lines, s. */
const INTERVAL = 0.05

type Shown = Pick<FlightState, 'cityGrid' | 'avoidanceConfig' | 'deltaTime' | '_mouseHeightOffset'>

/**
 * Draws the solid shapes around the bird as lines at its height: red if they block it there, blue if they are too low
 * or too high. It only works with `?ffdebug=1` in the page's address.
 */
export class CollisionOverlay {
  #lines: LineSegments<BufferGeometry, LineBasicMaterial> | null = null
  readonly #near: BuildingForcefield[] = []
  #positions: number[] = []
  #colors: number[] = []
  #wait = INTERVAL

  constructor(scene: Scene) {
    if (new URLSearchParams(globalThis.location?.search).get('ffdebug') !== '1') return
    this.#lines = addLines(scene)
    console.info('[CollisionDebug] enabled (red=active facade, blue=height-rejected facade, yellow=collision point)')
  }

  update(flight: Shown, bird: PlayerObject): void {
    const { cityGrid, avoidanceConfig, deltaTime } = flight
    if (!this.#lines) return
    this.#wait += deltaTime || 0.016
    if (this.#wait < INTERVAL || !cityGrid) return
    this.#wait = 0
    const { x, z } = bird.position
    const y = flightHeight(flight, bird)
    const radius = birdRadius(flight, cityGrid)
    this.#positions = []
    this.#colors = []
    for (const field of cityGrid.getNearbyBuildingForcefields(x, z, avoidanceConfig.queryRadius, this.#near)) {
      const blocks = blocksAt(flight, field, y - cityGrid.getBuildingForcefieldYOffset())
      this.#draw(field, radius, y + 0.35, blocks ? BLOCKS : TOO_LOW_OR_HIGH)
    }
    const arm = Math.max(2, radius)
    this.#line(x - arm, z, x + arm, z, y + 0.35, BIRD)
    this.#line(x, z - arm, x, z + arm, y + 0.35, BIRD)

    const { geometry } = this.#lines
    geometry.dispose() // the buffers can't grow, and the number of lines changes
    geometry.setAttribute('position', new Float32BufferAttribute(this.#positions, 3))
    geometry.setAttribute('color', new Float32BufferAttribute(this.#colors, 3))
  }

  dispose(): void {
    this.#lines?.removeFromParent()
    this.#lines?.geometry.dispose()
    this.#lines?.material.dispose()
    this.#lines = null
  }

  #draw(field: BuildingForcefield, radius: number, y: number, color: Rgb): void {
    if (isWall(field)) {
      this.#line(field.segmentAX, field.segmentAZ, field.segmentBX, field.segmentBZ, y, color)
    } else if (isMask(field)) {
      const { maskRects: rects, maskPadding } = field
      const grown = radius + maskPadding
      for (let i = 0; i < rects.length; i += 4) {
        this.#outline(rects[i], rects[i + 1], rects[i + 2] + grown, rects[i + 3] + grown, y, color)
      }
    } else if (isBox(field)) {
      this.#outline(field.x, field.z, field.halfX + radius, field.halfZ + radius, y, color)
    } else {
      const at = (i: number) => [
        field.x + (field.r + radius) * Math.cos((i * Math.PI) / 10),
        field.z + (field.r + radius) * Math.sin((i * Math.PI) / 10),
      ]
      for (let i = 0; i < 20; i++) {
        const [[ax, az], [bx, bz]] = [at(i), at(i + 1)]
        this.#line(ax, az, bx, bz, y, color)
      }
    }
  }

  #outline(x: number, z: number, halfX: number, halfZ: number, y: number, color: Rgb): void {
    const [left, right, top, bottom] = [x - halfX, x + halfX, z - halfZ, z + halfZ]
    this.#line(left, top, right, top, y, color)
    this.#line(right, top, right, bottom, y, color)
    this.#line(right, bottom, left, bottom, y, color)
    this.#line(left, bottom, left, top, y, color)
  }

  #line(ax: number, az: number, bx: number, bz: number, y: number, color: Rgb): void {
    this.#positions.push(ax, y, az, bx, y, bz)
    this.#colors.push(...color, ...color)
  }
}

function addLines(scene: Scene): LineSegments<BufferGeometry, LineBasicMaterial> {
  const material = new LineBasicMaterial({ vertexColors: true, transparent: true, opacity: 0.95 })
  material.depthTest = material.depthWrite = material.toneMapped = false
  const lines = new LineSegments(new BufferGeometry(), material)
  lines.name = 'building-collision-debug'
  lines.frustumCulled = false
  lines.renderOrder = 10000
  scene.add(lines)
  return lines
}
