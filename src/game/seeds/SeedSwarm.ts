import {
  type BufferGeometry,
  type Camera,
  InstancedMesh,
  Matrix4,
  PlaneGeometry,
  type Scene,
  ShaderMaterial,
  SphereGeometry,
  Vector3,
} from 'three'
import { GameConstants } from '@/core/GameConstants'
import { dynamicAttribute, uploadFirst } from '../dynamicAttribute'
import glowFragment from './glow.frag.glsl?raw'
import glowVertex from './glow.vert.glsl?raw'
import type { Pickup } from './Pickup'
import seedFragment from './seed.frag.glsl?raw'
import seedVertex from './seed.vert.glsl?raw'

/** Number of seeds that are drawn at most. There are never more in sight. */
const MOST_SEEN = 1024

const at = new Vector3()
const matrix = new Matrix4()

/** Draws all seeds of the city in one draw call, and the glow around each group in another. */
export class SeedSwarm {
  readonly #seeds: InstancedMesh
  readonly #glows: InstancedMesh
  readonly #traits = dynamicAttribute(2, MOST_SEEN)
  readonly #inSight: Pickup[] = []

  constructor(scene: Scene) {
    this.#glows = instances(new PlaneGeometry(2, 2), glowVertex, glowFragment)
    this.#seeds = instances(new SphereGeometry(1, 8, 6).setAttribute('traits', this.#traits), seedVertex, seedFragment)
    this.#seeds.renderOrder = 1 // drawn over the glow
    scene.add(this.#glows, this.#seeds)
  }

  set visible(visible: boolean) {
    this.#glows.visible = this.#seeds.visible = visible
  }

  /** Uploads the seeds that this camera may see, from far to near: they are transparent and write no depth. */
  show(pickups: readonly Pickup[], { position: viewer }: Camera): void {
    const inSight = this.#inSight
    let seen = 0
    for (const pickup of pickups) {
      pickup.distance = viewer.distanceTo(pickup.position)
      if (pickup.distance < GameConstants.PICKUP.FADE_START_DISTANCE) inSight[seen++] = pickup
    }
    inSight.length = seen
    sortFarFirst(inSight)
    const traits = this.#traits.array
    let count = 0
    for (let i = 0; i < inSight.length; i++) {
      const { position, scale, hitRadius, seeds, isCluster } = inSight[i]
      const shine = 2 * hitRadius * scale.x
      this.#glows.setMatrixAt(i, matrix.makeScale(shine, shine, shine).setPosition(position))
      inSight[i].updateMatrix()
      for (const seed of seeds) {
        seed.world.multiplyMatrices(inSight[i].matrix, seed.place)
        seed.distance = viewer.distanceTo(at.setFromMatrixPosition(seed.world))
      }
      sortFarFirst(seeds)
      for (const seed of seeds) {
        if (count === MOST_SEEN) break
        traits[2 * count] = seed.shade
        traits[2 * count + 1] = isCluster ? 0.65 : 0.4
        this.#seeds.setMatrixAt(count++, seed.world)
      }
    }
    this.#seeds.count = count
    this.#glows.count = inSight.length
    uploadFirst(this.#seeds.instanceMatrix, count)
    uploadFirst(this.#traits, count)
    uploadFirst(this.#glows.instanceMatrix, inSight.length)
  }

  dispose(): void {
    for (const mesh of [this.#glows, this.#seeds]) {
      mesh.removeFromParent()
      mesh.geometry.dispose()
      for (const material of [mesh.material].flat()) material.dispose()
      mesh.dispose()
    }
  }
}

function instances(geometry: BufferGeometry, vertexShader: string, fragmentShader: string): InstancedMesh {
  const { FADE_START_DISTANCE, FADE_END_DISTANCE } = GameConstants.PICKUP
  const uniforms = { fadeStart: { value: FADE_START_DISTANCE }, fadeEnd: { value: FADE_END_DISTANCE } }
  const material = new ShaderMaterial({ vertexShader, fragmentShader, uniforms, transparent: true, depthWrite: false })
  const mesh = new InstancedMesh(geometry, material, 0)
  mesh.instanceMatrix = dynamicAttribute(16, MOST_SEEN)
  mesh.frustumCulled = false // three.js computes the bounds only once, but seeds come and go
  return mesh
}

/** Sorts in place, the farthest first. Insertion sort is fast here, since little changes from frame to frame. */
function sortFarFirst(things: { distance: number }[]): void {
  for (let i = 1; i < things.length; i++) {
    const thing = things[i]
    let j = i
    for (; j > 0 && things[j - 1].distance < thing.distance; j--) things[j] = things[j - 1]
    things[j] = thing
  }
}
