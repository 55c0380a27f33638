/*
 * Shows short bursts of sparks from a fixed pool, so that no objects are created while the game
 * runs. `triggerEffect` restarts the burst whose turn it is with random velocities, and `update`
 * moves the sparks of the running bursts relative to their origin. Their matrices and opacities
 * are packed at the front of two instance buffers under one shared index, and the mesh's `count`
 * keeps the GPU from drawing what lies behind it.
 */
import {
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedMesh,
  Matrix4,
  type Scene,
  ShaderMaterial,
  SphereGeometry,
  Vector3,
} from 'three'
import fragmentShader from './spark.frag.glsl?raw'
import vertexShader from './spark.vert.glsl?raw'

/** Number of sparks in a burst. */
const PARTICLES = 12
/** Greatest number of bursts at the same time. Another one replaces the oldest. */
const MOST_BURSTS = 12
const DURATION = 0.5
const SPEED = 60
const GRAVITY = -120

interface Burst {
  /** Seconds since the burst began. It ends at `DURATION`. */
  elapsed: number
  readonly origin: Vector3
  scale: number
  readonly places: readonly Vector3[]
  readonly velocities: readonly Vector3[]
}

/**
 * Rises from 0 to 1, quickly at first: a share of 0.5 gives 0.75.
 */
const easeOut = (share: number) => share * (2 - share)

/** Shows golden sparks where seeds are collected, all in one draw call. */
export class PickupEffectManager {
  readonly #bursts = Array.from({ length: MOST_BURSTS }, createBurst)
  readonly #sparks: InstancedMesh<SphereGeometry, ShaderMaterial>
  readonly #opacity = new InstancedBufferAttribute(new Float32Array(PARTICLES * MOST_BURSTS), 1)
  readonly #matrix = new Matrix4()
  #next = 0

  constructor(scene: Scene) {
    const geometry = new SphereGeometry(0.3, 6, 4)
    geometry.setAttribute('opacity', this.#opacity.setUsage(DynamicDrawUsage))
    const material = new ShaderMaterial({ vertexShader, fragmentShader, transparent: true })
    this.#sparks = new InstancedMesh(geometry, material, PARTICLES * MOST_BURSTS)
    this.#sparks.frustumCulled = false
    this.#sparks.count = 0
    scene.add(this.#sparks)
  }

  /** Starts a burst of sparks. `scale` is its size: clusters have a larger one. */
  triggerEffect(place: Vector3, scale = 1): void {
    // The remainder walks round the pool: the thirteenth call has index 12, and 12 % 12 takes slot
    // 0 again, even if its sparks are still flying.
    const burst = this.#bursts[this.#next++ % MOST_BURSTS]
    burst.elapsed = 0
    burst.scale = scale
    // Copied, so the burst stays where it began if the caller changes its vector afterwards.
    burst.origin.copy(place)
    burst.velocities.forEach((velocity, i) => {
      burst.places[i].set(0, 0, 0)
      const around = 2 * Math.PI * Math.random()
      const fromTop = 0.7 * Math.acos(2 * Math.random() - 1)
      const speed = SPEED * (0.6 + 0.4 * Math.random()) * scale
      // The absolute value and the added 30 make each spark start upwards, before gravity pulls it
      // down.
      const up = Math.abs(Math.sin(fromTop) * Math.sin(around)) * speed + 30 * scale
      velocity.set(Math.sin(fromTop) * Math.cos(around) * speed, up, Math.cos(fromTop) * speed)
    })
  }

  /** Moves the sparks. Call once per frame. */
  update(dt: number): void {
    let count = 0
    for (const burst of this.#bursts) {
      if (burst.elapsed >= DURATION) continue
      burst.elapsed += dt
      const age = Math.min(1, burst.elapsed / DURATION)
      // Opaque for the first 0.4 of the time, then fading. At age 0.7 the share is 0.5, which
      // leaves an opacity of 0.25.
      const opacity = age <= 0.4 ? 1 : 1 - easeOut((age - 0.4) / 0.6)
      const size = 0.5 * (1 - 0.5 * easeOut(age)) * burst.scale
      for (let i = 0; i < PARTICLES; i++) {
        const velocity = burst.velocities[i]
        velocity.y += GRAVITY * dt
        // The exponent makes the drag independent of the frame rate: one step of 1/30 s slows a
        // spark as much as two of 1/60 s, by 0.98 ** 2.
        velocity.multiplyScalar(0.98 ** (60 * dt))
        const { x, y, z } = burst.places[i].addScaledVector(velocity, dt)
        const { origin } = burst
        this.#matrix.makeScale(size, size, size).setPosition(origin.x + x, origin.y + y, origin.z + z)
        this.#sparks.setMatrixAt(count, this.#matrix)
        this.#opacity.array[count++] = opacity
      }
    }
    // With no burst running, one more pass must still set the mesh's count to 0, or the last
    // sparks would stay. Only after that are the uploads skipped.
    if (!count && !this.#sparks.count) return
    this.#sparks.count = count
    this.#sparks.instanceMatrix.needsUpdate = this.#opacity.needsUpdate = true
  }

  dispose(): void {
    this.#sparks.removeFromParent()
    this.#sparks.geometry.dispose()
    this.#sparks.material.dispose()
    this.#sparks.dispose()
  }
}

function createBurst(): Burst {
  const vectors = () => Array.from({ length: PARTICLES }, () => new Vector3())
  // A new burst counts as already over, so `update` skips it until it is triggered.
  return { elapsed: DURATION, origin: new Vector3(), scale: 1, places: vectors(), velocities: vectors() }
}
