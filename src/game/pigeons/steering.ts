import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { WorldConfig } from '@/state/worldConfig'
import type { FlockState } from './FlockState'
import { formationPoint } from './formations'
import { type Flat, type Pigeon, type PigeonState, randomSpeed } from './Pigeon'

const { clamp, lerp, randFloat, randFloatSpread } = MathUtils

/** Turn rate for each radian by which a pigeon is off its aim, in radians a second. */
const TURN_GAIN = 1.15
const MAX_BANK = 0.6
const MAX_SPEED = 45
/** Distance from the middle of its section up to which a pigeon isn't drawn home. */
const HOME_RANGE = 100
/** How far ahead of its slot in a formation a pigeon aims. */
const SLOT_VIEW = 25

/**
 * How a pigeon turns. `limit`: fastest turn, as a share of the base rate. `easing`: how quickly that is reached, per
 * second. `ownWill`: share of its own aim, against the pull of the flock.
 */
const FOLLOWING = { limit: 0.9, easing: 4, ownWill: 0.4 }
const WANDERING = { limit: 0.6, easing: 3, ownWill: 0.3 }
/** For the leader of a formation, which turns wide because others fly beside it. */
const LEADING = { limit: 0.15, easing: 1, ownWill: 0.3 }
const IN_FORMATION = { limit: 0.9, easing: 4, ownWill: 1 }

type Settings = FlockState['flockingSettings']

const slot: Flat = { x: 0, z: 0 }

/**
 * Updates the pull of the flock on a pigeon: away from neighbours that are too near, in their direction, towards their
 * middle, and home to its section. Without the last, the sky over a player who stays would be empty within a minute.
 */
export function feelFlock(grid: WorldConfig['grid'], { position, userData: state }: Pigeon): void {
  const { neighbors, flockForce, formationFollowers } = state
  const homeX = (state.gridX + 0.5) * grid.pointWidth - position.x
  const homeZ = (state.gridZ + 0.5) * grid.pointHeight - position.z
  const distance = Math.sqrt(homeX * homeX + homeZ * homeZ)
  const longing = distance > HOME_RANGE ? 1 / HOME_RANGE - 1 / distance : 0
  flockForce.x = homeX * longing
  flockForce.z = homeZ * longing
  if (state.isSoulmate || neighbors.length === 0 || formationFollowers.length > 0) return
  const { SEPARATION_WEIGHT, ALIGNMENT_WEIGHT, COHESION_WEIGHT, SEPARATION_RADIUS } = GameConstants.FLOCKING.BOIDS
  let awayX = 0
  let awayZ = 0
  let close = 0
  let alongX = 0
  let alongZ = 0
  let middleX = 0
  let middleZ = 0
  for (let i = 0; i < neighbors.length; i++) {
    const {
      position: other,
      userData: { heading },
    } = neighbors[i]
    const x = position.x - other.x
    const z = position.z - other.z
    const distance = Math.sqrt(x * x + z * z)
    if (distance < SEPARATION_RADIUS && distance > 0.03) {
      const push = 1 / distance - 1 / SEPARATION_RADIUS
      awayX += x * push
      awayZ += z * push
      close++
    }
    alongX += heading.x
    alongZ += heading.z
    middleX -= x
    middleZ -= z
  }
  const separation = close > 0 ? SEPARATION_WEIGHT / close : 0
  const alignment = ALIGNMENT_WEIGHT / neighbors.length
  const cohesion = COHESION_WEIGHT / Math.max(Math.sqrt(middleX * middleX + middleZ * middleZ), 0.001)
  flockForce.x += awayX * separation + alongX * alignment + middleX * cohesion
  flockForce.z += awayZ * separation + alongZ * alignment + middleZ * cohesion
}

export function steer(settings: Settings, pigeon: Pigeon, dt: number): void {
  const state = pigeon.userData
  const target = state.isFlocker ? state.flockTarget : null
  state.rotationTime += dt
  if (state.formationLeader) keepSlot(settings, pigeon, state.formationLeader, dt)
  else if (!target) wander(settings, pigeon, dt)
  else if (target.userData.isHit) state.turnVelocity = lerp(state.turnVelocity, 0, 1.5 * dt)
  else follow(settings, pigeon, target, dt)
}

/** Steers a pigeon to its slot in a formation, faster while it is behind. Near the slot it flies as the leader does. */
function keepSlot(settings: Settings, pigeon: Pigeon, leader: Pigeon, dt: number): void {
  const { userData: state, position } = pigeon
  const { heading, speed, baseHeight } = leader.userData
  const { x, z } = formationPoint(pigeon, leader, slot)
  const aheadX = x - position.x
  const aheadZ = z - position.z
  turnTowards(settings, pigeon, aheadX + SLOT_VIEW * heading.x, aheadZ + SLOT_VIEW * heading.z, IN_FORMATION, dt)
  const behind = aheadX * heading.x + aheadZ * heading.z
  state.targetSpeed = clamp(speed + 0.5 * behind, 0.5 * speed, MAX_SPEED)
  state.baseHeight = lerp(state.baseHeight, baseHeight, 0.8 * dt)
}

function follow(settings: Settings, pigeon: Pigeon, target: Pigeon, dt: number): void {
  const { userData: state, position } = pigeon
  const { influenceDistanceSquared } = settings
  const distance = target.position.distanceToSquared(position)
  if (distance >= influenceDistanceSquared) {
    state.flockTarget = null
    return
  }
  const { speed, baseHeight } = target.userData
  turnTowards(
    settings,
    pigeon,
    target.position.x - position.x,
    target.position.z - position.z,
    leads(state) ?? FOLLOWING,
    dt,
  )
  // The pigeon catches up. The limit is for two that follow each other, which would get faster and faster.
  state.targetSpeed = Math.min(speed * (1 + 0.5 * Math.sqrt(distance / influenceDistanceSquared)), MAX_SPEED)
  state.baseHeight = lerp(state.baseHeight, baseHeight, 0.8 * dt)
}

/** Lets a pigeon choose a new direction every few seconds. */
function wander(settings: Settings, pigeon: Pigeon, dt: number): void {
  const { userData: state, rotation } = pigeon
  if (state.rotationTime >= state.nextRotationTime) {
    state.targetRotation = rotation.y + randFloatSpread(Math.PI)
    state.rotationTime = 0
    state.nextRotationTime = randFloat(2, 7)
    state.targetSpeed = randomSpeed(state.isSoulmate)
  }
  const { targetRotation: aim, heading } = state
  const x = aim === null ? heading.x : Math.sin(aim)
  const z = aim === null ? heading.z : Math.cos(aim)
  const error = turnTowards(settings, pigeon, x, z, leads(state) ?? WANDERING, dt)
  if (Math.abs(error) < 0.1) state.targetRotation = null
  const { ROTATION_CHANGE_CHANCE, ROTATION_CHANGE_AMOUNT } = GameConstants.PIGEON
  if (Math.random() < ROTATION_CHANGE_CHANCE) {
    state.targetRotation = (state.targetRotation ?? rotation.y) + randFloatSpread(ROTATION_CHANGE_AMOUNT)
  }
}

const leads = ({ formationFollowers }: PigeonState) => (formationFollowers.length > 0 ? LEADING : null)

/** Turns a pigeon between its own aim and the pull of the flock. Returns the angle that is left, in radians. */
function turnTowards(
  settings: Settings,
  { userData: state }: Pigeon,
  aimX: number,
  aimZ: number,
  { limit, easing, ownWill }: typeof FOLLOWING,
  dt: number,
): number {
  const { heading, flockForce } = state
  const pull = Math.sqrt(flockForce.x * flockForce.x + flockForce.z * flockForce.z)
  if (ownWill < 1 && pull > 0.001) {
    const own = ownWill / Math.max(Math.sqrt(aimX * aimX + aimZ * aimZ), 0.001)
    aimX = own * aimX + ((1 - ownWill) / pull) * flockForce.x
    aimZ = own * aimZ + ((1 - ownWill) / pull) * flockForce.z
  }
  const error = Math.atan2(aimX * heading.z - aimZ * heading.x, aimX * heading.x + aimZ * heading.z)
  const fastest = 0.1 * settings.turnSpeed * limit
  state.turnVelocity = lerp(state.turnVelocity, clamp(error * TURN_GAIN, -fastest, fastest), easing * dt)
  return error
}

export function advance(settings: Settings, { position, rotation, userData: state }: Pigeon, dt: number) {
  const { heading, turnVelocity } = state
  state.speed = lerp(state.speed, state.targetSpeed, settings.speedLerpRate * dt)
  state.bank = lerp(state.bank, clamp(-0.35 * turnVelocity, -MAX_BANK, MAX_BANK), 6 * dt)
  const yaw = rotation.y + turnVelocity * dt
  rotation.set(0, yaw, state.bank)
  heading.x = Math.sin(yaw)
  heading.z = Math.cos(yaw)
  position.x += heading.x * state.speed * dt
  position.z += heading.z * state.speed * dt
}
