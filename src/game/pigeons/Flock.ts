import {
  BoxGeometry,
  type BufferGeometry,
  Frustum,
  type Group,
  InstancedMesh,
  Matrix4,
  type PerspectiveCamera,
  type Scene,
  type ShaderMaterial,
  Sphere,
} from 'three'
import { GameConstants } from '@/core/GameConstants'
import { shapeOf } from '@/render/models'
import { dynamicAttribute, uploadFirst } from '../dynamicAttribute'
import type { Pigeon } from './Pigeon'

/** Number of distance ranges by which pigeons are sorted. */
const SHELLS = 256
/** Number of pigeons that are drawn at most. There are never more in sight. */
const MOST_SEEN = 4096
/** Radius of a pigeon with spread wings, in world units. */
const REACH = 5

export interface PigeonSize {
  /** World units per unit of the model. */
  npcScale: number
  /** Additional factor: below 1 while the camera is close to the player's bird. */
  proximityScale: number
}

/** Draws all pigeons of the city in one draw call. */
export class Flock {
  readonly mesh: InstancedMesh<BufferGeometry, ShaderMaterial>
  readonly #scene: Scene
  readonly #size: PigeonSize
  readonly #traits = dynamicAttribute(4, MOST_SEEN)
  readonly #frustum = new Frustum()
  readonly #matrix = new Matrix4()
  readonly #sphere = new Sphere(undefined, REACH)
  /** For each range of distances, the nearest first: index of the first pigeon in its linked list, or -1. */
  readonly #shells = new Int32Array(SHELLS)
  /** For each pigeon the index of the next one in its linked list, or -1. */
  readonly #next: number[] = []

  constructor(scene: Scene, model: Group | null, material: ShaderMaterial, size: PigeonSize) {
    this.#scene = scene
    this.#size = size
    const bird = shapeOf(model) ?? new BoxGeometry(0.5, 0.5, 0.8)
    this.mesh = new InstancedMesh(bird.setAttribute('traits', this.#traits), material, 0)
    this.mesh.instanceMatrix = dynamicAttribute(16, MOST_SEEN)
    this.mesh.renderOrder = GameConstants.PIGEON.RENDER_ORDER
    this.mesh.frustumCulled = false // three.js computes the bounds only once, but pigeons fly
    scene.add(this.mesh)
  }

  setElapsedTime(seconds: number): void {
    this.mesh.material.uniforms.time.value = seconds
  }

  /**
   * Uploads the pigeons that this camera sees, from far to near: they are transparent and write no depth. Call it for
   * each camera before that draws.
   */
  show(pigeons: readonly Pigeon[], camera: PerspectiveCamera): void {
    this.#sort(pigeons, camera)
    const { instanceMatrix, material } = this.mesh
    const matrices = instanceMatrix.array
    const traits = this.#traits.array
    let count = 0
    for (let shell = SHELLS - 1; shell >= 0; shell--) {
      for (let i = this.#shells[shell]; i >= 0 && count < MOST_SEEN; i = this.#next[i]) {
        const pigeon = pigeons[i]
        const { wingPhase, speed, glide, look, materialVariant } = pigeon.userData
        pigeon.updateMatrix()
        pigeon.matrix.toArray(matrices, 16 * count)
        traits[4 * count] = wingPhase
        traits[4 * count + 1] = Math.min(Math.max((speed - 10) / 20, 0), 1)
        traits[4 * count + 2] = glide
        traits[4 * count + 3] = 3 * look + materialVariant
        count++
      }
    }
    this.mesh.count = count
    material.uniforms.size.value = this.#size.npcScale * this.#size.proximityScale
    uploadFirst(instanceMatrix, count)
    uploadFirst(this.#traits, count)
  }

  /** Sorts the pigeons that the camera sees by distance. */
  #sort(pigeons: readonly Pigeon[], camera: PerspectiveCamera): void {
    camera.updateMatrixWorld()
    const frustum = this.#frustum.setFromProjectionMatrix(
      this.#matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    )
    const farthest = this.mesh.material.uniforms.fadeInStartDistance.value
    this.#shells.fill(-1)
    for (let i = 0; i < pigeons.length; i++) {
      const { position } = pigeons[i]
      const distance = camera.position.distanceTo(position)
      if (distance >= farthest) continue
      this.#sphere.center = position
      if (!frustum.intersectsSphere(this.#sphere)) continue
      const shell = Math.floor((SHELLS * distance) / farthest)
      this.#next[i] = this.#shells[shell]
      this.#shells[shell] = i
    }
  }

  dispose(): void {
    this.#scene.remove(this.mesh)
    this.mesh.geometry.dispose()
    this.mesh.dispose()
  }
}
