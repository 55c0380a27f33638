import { type Camera, MathUtils, type Object3D, type Scene, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { sectionKey } from '@/core/tileMaths'
import type { FlightReadouts } from '@/flight/bird/PlayerObject'
import type { WorldConfig } from '@/state/worldConfig'
import { sectionBounds } from '../sectionBounds'
import { Pickup } from './Pickup'
import { SeedSwarm } from './SeedSwarm'

const { randFloat, randInt, smoothstep } = MathUtils

/** Seeds over the city: they float, fade in as the bird comes near, and make its next coos stronger. */
export class PickupManager {
  /** Lets the seeds pulse, for the tutorial. */
  highlightPickups = false
  /** How far a dive of the bird carries the seeds up. */
  swoopFollowOffset = 0

  #pickups: Pickup[] = []
  readonly #swarm: SeedSwarm
  #seedsVisible = true
  #proximityScale = 1
  #time = 0 // seconds
  #lastBird: Vector3 | null = null
  readonly #flown = new Vector3()
  readonly #goal = new Vector3()
  readonly #body = new Vector3()

  constructor(
    scene: Scene,
    readonly camera: Camera,
    readonly worldConfig: WorldConfig,
    readonly onPickupCollected: (pickup: Pickup) => void,
  ) {
    this.#swarm = new SeedSwarm(scene)
  }

  getActivePickups(): readonly Pickup[] {
    return this.#pickups
  }

  /** Creates the seeds of a section, or none while seeds are hidden. */
  createPickupsForGridSection(gx: number, gz: number): void {
    if (!this.#seedsVisible) return
    const { COUNT_RANGE, CLUSTER } = GameConstants.PICKUP
    const { min_x, max_x, min_z, max_z } = sectionBounds(this.worldConfig, gx, gz)
    const spawn = (isCluster: boolean) => {
      const pickup = new Pickup(sectionKey(gx, gz), isCluster)
      pickup.position.set(randFloat(min_x, max_x), pickup.restHeight, randFloat(min_z, max_z))
      this.#pickups.push(pickup)
    }
    for (let left = randInt(COUNT_RANGE.min, COUNT_RANGE.max); left > 0; left--) spawn(false)
    if (Math.random() < CLUSTER.SPAWN_CHANCE) spawn(true)
  }

  removePickupsForGridSection(key: string): void {
    this.#pickups = this.#pickups.filter(({ gridKey }) => gridKey !== key)
  }

  /** Moves the seeds. Call once per frame. `heightOffset` is how far above its object the bird is drawn. */
  updatePickups(dt: number, bird: Vector3 | null, heightOffset = 0): void {
    this.#time += dt
    if (bird) this.#follow(bird, heightOffset)
    const scale = this.highlightPickups ? 1 + 2 * smoothstep(Math.sin(6 * this.#time), -1, 1) : this.#proximityScale
    for (let i = this.#pickups.length - 1; i >= 0; i--) {
      const pickup = this.#pickups[i] // backwards, since a pickup may be collected and removed here
      if (pickup.beingSucked && bird) this.#pull(pickup, dt)
      else {
        const bob = pickup.bobHeight * Math.sin(this.#time * pickup.bobSpeed)
        pickup.position.y = pickup.restHeight + bob + this.swoopFollowOffset
        pickup.rotation.z += pickup.rotationSpeed * dt
        pickup.scale.setScalar(scale)
      }
    }
    this.#swarm.show(this.#pickups, this.camera)
  }

  #follow(bird: Vector3, heightOffset: number): void {
    this.#lastBird ??= bird.clone()
    this.#flown.subVectors(bird, this.#lastBird)
    this.#lastBird.copy(bird)
    this.#goal.copy(bird).setY(bird.y + heightOffset)
  }

  /** Pulls seeds into the flying bird. */
  #pull(pickup: Pickup, dt: number): void {
    const { LANDMARK_SUCK_SPEED, LANDMARK_SUCK_COLLECT_DISTANCE } = GameConstants.PICKUP
    const progress = Math.min(1, pickup.suckProgress + LANDMARK_SUCK_SPEED * dt)
    pickup.suckProgress = progress
    pickup.position.add(this.#flown).lerp(this.#goal, Math.min(1, 5 * dt * progress ** 2))
    pickup.rotation.z += (3 * pickup.rotationSpeed + 10 * progress) * dt
    pickup.scale.setScalar(1 - 0.6 * progress)
    if (pickup.position.distanceTo(this.#goal) < LANDMARK_SUCK_COLLECT_DISTANCE) this.collectPickup(pickup)
  }

  /** Collects the seeds that the bird flies through. */
  checkPickupCollision({ position, userData: { bankOffset } }: Object3D & { userData: Partial<FlightReadouts> }): void {
    const { COLLECTION_DISTANCE } = GameConstants.PICKUP
    const body = this.#body.copy(position)
    if (bankOffset) body.add(bankOffset)
    for (let i = this.#pickups.length - 1; i >= 0; i--) {
      const pickup = this.#pickups[i]
      if (pickup.position.distanceToSquared(body) < COLLECTION_DISTANCE ** 2) this.collectPickup(pickup)
    }
  }

  collectPickup(pickup: Pickup): void {
    const place = this.#pickups.indexOf(pickup)
    if (place < 0) return
    this.#pickups.splice(place, 1)
    this.onPickupCollected(pickup)
  }

  /** Starts to pull all seeds within `radius` into the bird. Returns how many. */
  startLandmarkSuck(centre: Vector3, radius: number, heightOffset = 0): number {
    this.#goal.copy(centre).setY(centre.y + heightOffset)
    let count = 0
    for (const pickup of this.#pickups) {
      if (pickup.beingSucked || pickup.position.distanceToSquared(this.#goal) >= radius ** 2) continue
      pickup.beingSucked = true
      count++
    }
    return count
  }

  /** Shows or hides all seeds. Hidden ones can still be collected. */
  setSeedsVisible(visible: boolean): void {
    this.#seedsVisible = this.#swarm.visible = visible
  }

  /** Sets the size of the seeds: smaller while the camera is close to the bird. */
  setProximityScale(scale: number): void {
    this.#proximityScale = scale
  }

  resetSwoopFollow(): void {
    this.swoopFollowOffset = 0
  }

  dispose(): void {
    this.#pickups = []
    this.#swarm.dispose()
  }
}
