import { MathUtils, Vector3 } from 'three'
import { clamp, mix, smoothstep, wrapAngle } from '@/core/maths'

const { randFloat } = MathUtils

const WANDERINGS = ['orbit', 'ahead', 'height', 'lateral'] as const
type Wandering = (typeof WANDERINGS)[number]

/** Flight of a dove beside a bird. Angles are in radians; one unit of velocity is ten metres a second. */
export interface DoveFlight {
  /** Phases of the slow swings around the bird. */
  readonly phase: Record<Wandering, number>
  /** Speeds of these swings, in radians a second. */
  readonly speeds: Readonly<Record<Wandering, number>>
  readonly position: Vector3
  readonly currentVelocity: Vector3
  readonly smoothedTargetPosition: Vector3
  yaw: number
  /** Tilt of the wings. Negative: left wing down. */
  bankAmount: number
  _bankVelocity: number
  _smoothedTurnRate: number
  _yawAnticipation: number
  pitchAmount: number
  _elapsedTime: number
}

const randomPhase = () => randFloat(0, 2 * Math.PI)

/** A dove at the origin. Its swings are random, so that no two doves fly alike. */
export const restingDove = (): DoveFlight => ({
  phase: { orbit: randomPhase(), ahead: randomPhase(), height: randomPhase(), lateral: randomPhase() },
  speeds: {
    orbit: randFloat(0.3, 0.5),
    ahead: randFloat(0.8, 1.2),
    height: randFloat(0.7, 0.9),
    lateral: randFloat(0.4, 0.6),
  },
  position: new Vector3(),
  currentVelocity: new Vector3(),
  smoothedTargetPosition: new Vector3(),
  yaw: 0,
  bankAmount: 0,
  _bankVelocity: 0,
  _smoothedTurnRate: 0,
  _yawAnticipation: 0,
  pitchAmount: 0,
  _elapsedTime: 100 * Math.random(),
})

/** Largest tilt of the wings, in radians. */
export const MOST_BANK = Math.PI / 4.2
/** Distance from the point that it follows beyond which the dove flies faster, in metres. */
const STRAY = 4.5

/** Tilt of the wings as a share: 0 level, 1 at `MOST_BANK`. */
export const bankShare = ({ bankAmount }: DoveFlight): number => Math.min(Math.abs(bankAmount) / MOST_BANK, 1)
/** Speed of the dove as a share: 0 at rest, 1 at full speed. */
export const speedShare = ({ currentVelocity }: DoveFlight): number => Math.min(currentVelocity.length() / 8, 1)

/** Moves the dove by `dt` seconds, beside a bird with this position and direction. */
export function flyAlong(dove: DoveFlight, bird: Vector3, birdYaw: number, dt: number): void {
  dove._elapsedTime += dt
  for (const name of WANDERINGS) dove.phase[name] += dt * dove.speeds[name]
  chase(dove, bird, birdYaw, dt)
  turn(dove, dt)
  bank(dove, dt)
  pitch(dove, dt)
}

/** Flies after a point that swings around the bird: mostly a little ahead, above or below it. */
function chase(dove: DoveFlight, bird: Vector3, yaw: number, dt: number): void {
  const { phase, smoothedTargetPosition: target, currentVelocity: velocity } = dove
  const { orbit, ahead, height, lateral } = phase
  const forward = 4 * Math.cos(orbit) + 5 * Math.sin(ahead) + 4 * Math.sin(1.7 * ahead) + 3 * Math.sin(0.4 * ahead) + 4
  const aside =
    4 * Math.sin(orbit) + 2.5 * Math.sin(lateral) + 1.5 * Math.sin(2.3 * lateral) + 2 * Math.sin(0.6 * lateral)
  const up = 2.5 * Math.sin(height) + 2 * Math.sin(0.7 * height) + Math.sin(1.9 * height)
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)]
  const pull = 1.5 * dt
  target.x = mix(target.x, bird.x + aside * cos + forward * sin, pull)
  target.y = mix(target.y, bird.y + up, pull)
  target.z = mix(target.z, bird.z - aside * sin + forward * cos, pull)

  const distance = target.distanceTo(dove.position)
  if (distance <= 0.1) return
  const speed = 2 + clamp(1.2 * (distance - STRAY), 0, 12)
  const share = speed / distance
  velocity.x = mix(velocity.x, (target.x - dove.position.x) * share, 4 * dt)
  velocity.y = mix(velocity.y, (target.y - dove.position.y) * share, 4 * dt)
  velocity.z = mix(velocity.z, (target.z - dove.position.z) * share, 4 * dt)
  dove.position.addScaledVector(velocity, 10 * dt)
}

function turn(dove: DoveFlight, dt: number): void {
  const { x, z } = dove.currentVelocity
  const isMoving = dove.currentVelocity.lengthSq() > 0.01
  const error = isMoving ? wrapAngle(Math.atan2(x, z) - dove.yaw) : 0
  dove.yaw += 5 * error * dt
  dove._smoothedTurnRate = mix(dove._smoothedTurnRate, error, 10 * dt)
}

/** Tilts the wings into the curve as a spring would, a little too far at first. The head turns before the body does. */
function bank(dove: DoveFlight, dt: number): void {
  const wish = clamp(dove._smoothedTurnRate / 0.6, -1, 1)
  const strength = wish * (0.5 + 0.5 * Math.abs(wish))
  dove._bankVelocity += (-35 * (dove.bankAmount + strength * MOST_BANK) - 9 * dove._bankVelocity) * dt
  dove.bankAmount += dove._bankVelocity * dt
  const lead = -strength * (Math.PI / 11) * (1 - smoothstep(0.15, 0.65, bankShare(dove)))
  dove._yawAnticipation = mix(dove._yawAnticipation, lead, 8 * dt)
  const slip = -1.8 * dove._bankVelocity * Math.max(dove.currentVelocity.length() / 4, 0.7) * dt
  dove.position.x += slip * Math.cos(dove.yaw)
  dove.position.z -= slip * Math.sin(dove.yaw)
}

function pitch(dove: DoveFlight, dt: number): void {
  const [banked, t] = [bankShare(dove), 2 * Math.PI * dove._elapsedTime]
  const breath = (0.018 * Math.sin(0.18 * t) + 0.01 * Math.sin(0.43 * t)) * (1 - banked)
  const wish = Math.PI / 24 + 0.15 * speedShare(dove) + 0.12 * banked + 0.025 * Math.abs(dove._bankVelocity) + breath
  dove.pitchAmount = mix(dove.pitchAmount, wish, 2 * dt)
}
