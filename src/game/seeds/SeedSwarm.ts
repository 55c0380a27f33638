import { type Camera, InstancedMesh, type Scene, ShaderMaterial, SphereGeometry, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { streamed, uploadFirst } from '../streamed'
import type { Pickup } from './Pickup'
import seedFragment from './seed.frag.glsl?raw'
import seedVertex from './seed.vert.glsl?raw'

const at = new Vector3()

/** At once. More are not within sight. */
const MOST_SEEN = 1024

/** Every seed of the city in one draw call. */
export class SeedSwarm {
  readonly mesh: InstancedMesh<SphereGeometry, ShaderMaterial>
  readonly #traits = streamed(2, MOST_SEEN)
  readonly #inSight: Pickup[] = []

  constructor(scene: Scene) {
    const { FADE_START_DISTANCE, FADE_END_DISTANCE } = GameConstants.PICKUP
    const material = new ShaderMaterial({
      vertexShader: seedVertex,
      fragmentShader: seedFragment,
      uniforms: { fadeStart: { value: FADE_START_DISTANCE }, fadeEnd: { value: FADE_END_DISTANCE } },
      transparent: true,
      depthWrite: false,
    })
    const grain = new SphereGeometry(1, 6, 4).setAttribute('traits', this.#traits)
    this.mesh = new InstancedMesh(grain, material, 0)
    this.mesh.instanceMatrix = streamed(16, MOST_SEEN)
    this.mesh.frustumCulled = false // its bounds are taken once, and seeds come and go
    scene.add(this.mesh)
  }

  /** Puts on the graphics card what this camera may see, far to near: seeds fade with distance and write no depth. */
  show(pickups: readonly Pickup[], { position: viewer }: Camera): void {
    const inSight = this.#inSight
    inSight.length = 0
    for (const pickup of pickups) {
      pickup.distance = viewer.distanceTo(pickup.position)
      if (pickup.distance < GameConstants.PICKUP.FADE_START_DISTANCE) inSight.push(pickup)
    }
    sortFarFirst(inSight)
    let count = 0
    for (const pickup of inSight) {
      pickup.updateMatrix()
      for (const seed of pickup.seeds) {
        seed.world.multiplyMatrices(pickup.matrix, seed.place)
        seed.distance = viewer.distanceToSquared(at.setFromMatrixPosition(seed.world))
      }
      sortFarFirst(pickup.seeds)
      for (const seed of pickup.seeds) {
        if (count === MOST_SEEN) break
        this.#traits.setXY(count, seed.shade, pickup.isCluster ? 0.65 : 0.4)
        this.mesh.setMatrixAt(count++, seed.world)
      }
    }
    this.mesh.count = count
    uploadFirst(this.mesh.instanceMatrix, count)
    uploadFirst(this.#traits, count)
  }

  dispose(): void {
    this.mesh.removeFromParent()
    this.mesh.geometry.dispose()
    this.mesh.material.dispose()
    this.mesh.dispose()
  }
}

/** In place, by insertion: from one frame to the next little changes. */
function sortFarFirst(things: { distance: number }[]): void {
  for (let i = 1; i < things.length; i++) {
    const thing = things[i]
    let j = i
    for (; j > 0 && things[j - 1].distance < thing.distance; j--) things[j] = things[j - 1]
    things[j] = thing
  }
}
