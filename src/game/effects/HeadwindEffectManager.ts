import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  LineBasicMaterial,
  LineSegments,
  type Scene,
  type Vector3,
} from 'three'
import { GameConstants } from '@/core/GameConstants'
import { clamp, mix } from '@/core/maths'

/** A streak of air, in metres and seconds. */
interface Streak {
  x: number
  y: number
  z: number
  vx: number
  vy: number
  vz: number
  /** Time until the streak ends. */
  life: number
  /** Time that the streak lasts in all. */
  span: number
  length: number
}

/** Shows headwind: streaks of air that start ahead of the bird and fly past it with the wind. */
export class HeadwindEffectManager {
  headwindIntensity = 0
  targetIntensity = 0
  readonly mesh: LineSegments<BufferGeometry, LineBasicMaterial>
  readonly #streaks = Array.from(
    { length: GameConstants.WIND.HEADWIND_LINE_COUNT },
    (): Streak => ({ x: 0, y: 0, z: 0, vx: 0, vy: 0, vz: 0, life: 0, span: 0, length: 0 }),
  )
  /** Three vertices for each streak: end, middle, end. */
  readonly #points = new BufferAttribute(new Float32Array(9 * this.#streaks.length), 3).setUsage(DynamicDrawUsage)
  /** Colour of each vertex: white, and transparent at the ends of a streak. */
  readonly #colors = new BufferAttribute(
    new Float32Array(this.#streaks.flatMap(() => [1, 1, 1, 0, 1, 1, 1, 1, 1, 1, 1, 0])),
    4,
  ).setUsage(DynamicDrawUsage)
  /** Number of streaks that are due. It grows by fractions; at 1 the next streak starts. */
  #due = 0

  constructor(scene: Scene) {
    const material = new LineBasicMaterial({
      transparent: true,
      opacity: 0,
      depthWrite: false,
      blending: AdditiveBlending,
      vertexColors: true,
    })
    const geometry = new BufferGeometry().setAttribute('position', this.#points).setAttribute('color', this.#colors)
    geometry.setIndex(this.#streaks.flatMap((_, i) => [3 * i, 3 * i + 1, 3 * i + 1, 3 * i + 2]))
    this.mesh = new LineSegments(geometry, material)
    this.mesh.frustumCulled = false
    this.mesh.renderOrder = 999
    scene.add(this.mesh)
  }

  setHeadwindIntensity(value: number): void {
    this.targetIntensity = clamp(value, 0, 1)
  }

  /** Moves the streaks. Call once per frame. `heading` is the bird's direction, `wind` that of the wind, in radians. */
  update(dt: number, bird: Vector3, heading: number, wind: number): void {
    const wasSeen = this.headwindIntensity >= 0.02
    this.headwindIntensity = mix(this.headwindIntensity, this.targetIntensity, Math.min(1, 4 * dt))
    this.mesh.material.opacity = 0.5 * this.headwindIntensity
    if (this.headwindIntensity < 0.02) {
      if (wasSeen) this.#clear()
      return
    }
    this.#due += 12 * this.headwindIntensity * dt
    for (; this.#due >= 1; this.#due--) {
      const free = this.#streaks.find(({ life }) => life <= 0)
      if (free) startStreak(free, bird, heading, wind)
    }
    for (let i = 0; i < this.#streaks.length; i++) this.#move(this.#streaks[i], i, dt)
    this.#points.needsUpdate = this.#colors.needsUpdate = true
  }

  dispose(): void {
    this.mesh.removeFromParent()
    this.mesh.geometry.dispose()
    this.mesh.material.dispose()
  }

  #clear(): void {
    for (const streak of this.#streaks) streak.life = 0
    this.#due = 0
    this.#points.array.fill(0)
    this.#points.needsUpdate = true
  }

  #move(streak: Streak, i: number, dt: number): void {
    if (streak.life <= 0) return
    streak.life -= dt
    streak.x += streak.vx * dt
    streak.y += streak.vy * dt
    streak.z += streak.vz * dt
    const half = streak.life > 0 ? streak.length / 2 / Math.hypot(streak.vx, streak.vy, streak.vz) : 0
    const { x, y, z, vx, vy, vz } = streak
    this.#points.setXYZ(3 * i, x - vx * half, y - vy * half, z - vz * half)
    this.#points.setXYZ(3 * i + 1, x, y, z)
    this.#points.setXYZ(3 * i + 2, x + vx * half, y + vy * half, z + vz * half)
    this.#colors.setW(3 * i + 1, Math.max(0, Math.sin((Math.PI * streak.life) / streak.span))) // fades in and out
  }
}

function startStreak(streak: Streak, bird: Vector3, heading: number, wind: number): void {
  const { WIND } = GameConstants
  const ahead = WIND.HEADWIND_SPAWN_DISTANCE + WIND.HEADWIND_SPAWN_RANGE * Math.random()
  const aside = 2 * (Math.random() - 0.5) * WIND.HEADWIND_SPREAD
  const speed = WIND.HEADWIND_LINE_SPEED * (0.7 + 0.6 * Math.random())
  streak.life = streak.span = WIND.HEADWIND_LINE_LIFE * (0.6 + 0.8 * Math.random())
  streak.length = mix(WIND.HEADWIND_LINE_LENGTH_MIN, WIND.HEADWIND_LINE_LENGTH_MAX, Math.random())
  streak.x = bird.x + Math.sin(heading) * ahead + Math.cos(heading) * aside
  streak.y = bird.y + 0.8 * (Math.random() - 0.5) * WIND.HEADWIND_SPREAD
  streak.z = bird.z + Math.cos(heading) * ahead - Math.sin(heading) * aside
  streak.vx = Math.sin(wind) * speed
  streak.vy = 3 * (Math.random() - 0.5)
  streak.vz = Math.cos(wind) * speed
}
