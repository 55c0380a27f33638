import { Group, MathUtils, Vector3 } from 'three'
import type { Vec3 } from '@/core/cities/values'
import { GameConstants } from '@/core/GameConstants'
import { beakOffset, type CooingBird, findBeak } from './beak'
import { cooEffectConfig as config } from './cooEffectConfig'
import { planeScale } from './growth'

const { clamp, smoothstep } = MathUtils

/** A coo that flies along its own +z. It is heard within `reach` of the line from its position to its first ring. */
export class CooEffect extends Group {
  isAnimating = false
  animationTime = 0 // seconds since the coo began
  /** Strength of the coo: 0 without seeds, 1 with as many as have an effect. */
  strength = 0
  /** Additional glow of very strong coos, 0 to 1. */
  bloom = 0
  reach = 0
  /** Distance from the coo's position to its first ring. */
  ringFrontZ = 0

  #isProjectile = true // true if the coo flies ahead, false if it stays at the beak
  /** Direction of flight, always level. */
  readonly #direction = new Vector3()
  #speed = 0
  #turn = 0 // radians a second by which the bird turned when it cooed

  get progress(): number {
    return Math.min(this.animationTime / config.duration, 1)
  }

  launch(bird: CooingBird, cooRadius: number): void {
    const { BASE_RADIUS, MAX_RADIUS } = GameConstants.COO
    this.isAnimating = this.visible = true
    this.animationTime = 0
    this.strength = clamp((cooRadius - BASE_RADIUS) / Math.max(0.01, MAX_RADIUS - BASE_RADIUS), 0, 1)
    this.bloom = clamp((cooRadius - config.bloomThreshold) / (MAX_RADIUS - config.bloomThreshold), 0, 1)
    this.reach = (config.planeSize / 2) * config.scaleFactors[0]
    this.ringFrontZ = 0

    const { yawRate = 0, rotationMomentum = 0 } = bird.userData
    this.#isProjectile = config.alwaysProjectile || Math.abs(rotationMomentum) < 0.3
    this.#speed = bird.velocity?.z || GameConstants.PLAYER.DEFAULT_SPEED
    const { turnDeadZone, turnDeadZoneRamp } = config
    this.#turn = yawRate * smoothstep(Math.abs(yawRate), turnDeadZone, turnDeadZone + Math.max(0.001, turnDeadZoneRamp))
    this.#face(bird.rotation.y + this.#turn * config.aimLead)
    findBeak(bird, beakOffset(bird), this.position)
  }

  /** Moves the coo by `dt` seconds: as fast as the bird flew when it cooed, and for a while along the same curve. */
  fly(bird: CooingBird, dt: number): void {
    const { EFFECT_FORWARD_DISTANCE } = GameConstants.COO
    const before = this.progress
    this.animationTime += dt
    const { progress } = this
    if (this.#isProjectile) {
      const left = Math.exp(-this.animationTime / Math.max(0.01, config.turnInheritDecay))
      this.#face(this.rotation.y + this.#turn * config.turnInherit * left * dt)
      this.position.addScaledVector(this.#direction, this.#speed * dt + (progress - before) * EFFECT_FORWARD_DISTANCE)
    } else {
      findBeak(bird, beakOffset(bird) + progress * EFFECT_FORWARD_DISTANCE, this.position)
      this.#face(bird.rotation.y)
    }
    this.reach = (config.planeSize / 2) * planeScale(0, this)
  }

  /** True if the coo is heard at this place. */
  reaches(place: Vec3): boolean {
    const { position: from, reach } = this
    const x = place.x - from.x
    const y = place.y - from.y
    const z = place.z - from.z
    const ahead = clamp(x * this.#direction.x + z * this.#direction.z, 0, this.ringFrontZ)
    return (x - ahead * this.#direction.x) ** 2 + y ** 2 + (z - ahead * this.#direction.z) ** 2 <= reach ** 2
  }

  #face(heading: number): void {
    this.rotation.y = heading
    this.#direction.set(Math.sin(heading), 0, Math.cos(heading))
  }
}

export type CooCallback = (coo: CooEffect) => void
