import { Euler, MathUtils, type Object3D, Quaternion, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { FlightReadouts } from '@/flight/bird/PlayerObject'
import { cooEffectConfig as config } from './cooEffectConfig'

const { clamp } = MathUtils

/** A bird that coos, this player's or another one's. It faces its own +z; its first child is the model. */
export type CooingBird = Object3D & { readonly velocity?: Vector3; userData: Partial<FlightReadouts> }

const forward = new Vector3()
const facing = new Quaternion()
const nod = new Quaternion()
const angles = new Euler(0, 0, 0, 'YXZ')

/** Writes the point at the distance `ahead` before the beak into `beak`, in world coordinates. */
export function findBeak(bird: CooingBird, ahead: number, beak: Vector3): Vector3 {
  const { headAnchorYSpeedBoost, worldUpOffset, worldUpOffsetSpeedBoost } = config
  const speed = speedShare(bird)
  const [model] = bird.children
  beak.copy(config.headAnchorLocal)
  beak.y += headAnchorYSpeedBoost * speed
  if (model) {
    model.updateWorldMatrix(true, false)
    model.localToWorld(beak)
    model.getWorldQuaternion(facing)
  } else {
    const { pitchAmount = 0, rollAmount = 0, bankOffset } = bird.userData
    facing.copy(bird.quaternion).multiply(nod.setFromEuler(angles.set(pitchAmount, 0, rollAmount)))
    beak.applyQuaternion(facing).add(bird.position)
    if (bankOffset) beak.add(bankOffset)
  }
  if (ahead) beak.addScaledVector(lookAhead(bird), ahead)
  beak.y += worldUpOffset + worldUpOffsetSpeedBoost * speed
  return beak
}

/** How far before the beak a coo starts: less in a bank, more at speed. */
export function beakOffset(bird: CooingBird): number {
  const { headForwardOffset, headForwardOffsetSpeedBoost, headForwardOffsetStraightBoost } = config
  if (!Number.isFinite(bird.velocity?.z)) return headForwardOffset
  const straightness = 1 - clamp(Math.abs(bird.userData.bankAmount ?? 0) / 0.65, 0, 1)
  return (
    headForwardOffset + headForwardOffsetSpeedBoost * speedShare(bird) + headForwardOffsetStraightBoost * straightness
  )
}

/** Direction in which the head points, with less pitch. */
function lookAhead({ userData }: CooingBird): Vector3 {
  const mouse = clamp(Math.abs(userData.mouseHeightOffset ?? 0) / 3, 0, 1)
  forward.set(0, 0, 1).applyQuaternion(facing)
  forward.y *= clamp(config.forwardPitchInfluence + config.forwardPitchInfluenceMouseBoost * mouse, 0, 1)
  return forward.normalize()
}

/** Speed of the bird as a share: 0 at cruising speed and below, 1 at top speed. */
function speedShare({ velocity }: CooingBird): number {
  const { DEFAULT_SPEED, MAX_SPEED } = GameConstants.PLAYER
  const speed = velocity?.z ?? Number.NaN
  return Number.isFinite(speed) ? clamp((speed - DEFAULT_SPEED) / Math.max(0.001, MAX_SPEED - DEFAULT_SPEED), 0, 1) : 0
}
