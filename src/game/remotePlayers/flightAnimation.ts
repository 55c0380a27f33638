import { type AnimationAction, type Euler, MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { wrapAngle } from '@/core/maths'

const { clamp, lerp } = MathUtils

/** Settings for the animation of other players' birds, which follows from their path. Radians, world units, seconds. */
export const REMOTE_FLIGHT_ANIM = {
  RATE_SMOOTHING: 6, // per second, as all other smoothings
  MAX_BANK: Math.PI / 4.2,
  FULL_BANK_TURN_RATE: 2.4,
  BANK_SMOOTHING: 5,
  PITCH_GAIN: 0.018, // pitch per unit a second up or down
  PITCH_MAX_UP: 0.35,
  PITCH_MAX_DOWN: 0.5,
  PITCH_SMOOTHING: 2.8,
  CLIMB_RATE_FULL: 20,
  CLIMB_FLAP_BOOST: 0.45, // share by which wings beat faster at the full climb rate
  GLIDE_DESCENT_RATE: 4, // a bird that sinks faster glides
  GLIDE_TIME_SCALE: 0.41,
  GLIDE_REST_FRACTION: 0.39, // share of the animation at which the wings rest
  FLAP_SMOOTHING: 8,
}

export interface RemoteFlight {
  speed: number
  vert: number
  turn: number
  bank: number
  pitch: number
  glide: number
  /** Whether the members that begin with `prev` hold the values of the last step. False before the first one. */
  hasPrev: boolean
  prevX: number
  prevZ: number
  prevVert: number
  prevRot: number
}

export const startRemoteFlight = (): RemoteFlight => ({
  speed: 0,
  vert: 0,
  turn: 0,
  bank: 0,
  pitch: 0,
  glide: 0,
  hasPrev: false,
  prevX: 0,
  prevZ: 0,
  prevVert: 0,
  prevRot: 0,
})

interface Place {
  readonly x: number
  readonly z: number
  readonly height: number
  readonly rotation: number
}

/** Banks a bird into turns, and pitches it with climbs and dives. `jumped`: it was moved there and didn't fly. */
export function leanBird(flight: RemoteFlight, place: Place, dt: number, jumped: boolean, rotation: Euler): void {
  const tuning = REMOTE_FLIGHT_ANIM
  const { x, z, height, rotation: heading } = place
  if (jumped || !flight.hasPrev || dt <= 0) flight.speed = flight.vert = flight.turn = 0
  else {
    const share = Math.min(1, dt * tuning.RATE_SMOOTHING)
    flight.speed += (Math.hypot(x - flight.prevX, z - flight.prevZ) / dt - flight.speed) * share
    flight.vert += ((height - flight.prevVert) / dt - flight.vert) * share
    flight.turn += (wrapAngle(heading - flight.prevRot) / dt - flight.turn) * share
  }
  flight.hasPrev = true
  flight.prevX = x
  flight.prevZ = z
  flight.prevVert = height
  flight.prevRot = heading

  flight.bank = lerp(flight.bank, -turnShare(flight) * tuning.MAX_BANK, Math.min(1, dt * tuning.BANK_SMOOTHING))
  const pitch = clamp(-flight.vert * tuning.PITCH_GAIN, -tuning.PITCH_MAX_UP, tuning.PITCH_MAX_DOWN)
  flight.pitch = lerp(flight.pitch, pitch, Math.min(1, dt * tuning.PITCH_SMOOTHING))
  rotation.set(flight.pitch, heading, flight.bank)
}

const turnShare = ({ turn }: RemoteFlight) => clamp(turn / REMOTE_FLIGHT_ANIM.FULL_BANK_TURN_RATE, -1, 1)

/** Moves the wings: faster for a climb, a high or a low speed. A bird that sinks straight ahead glides. */
export function beatRemoteWings(flight: RemoteFlight, beat: AnimationAction, dt: number): void {
  const { MIN_SPEED, MAX_SPEED } = GameConstants.PLAYER
  const tuning = REMOTE_FLIGHT_ANIM
  const share = clamp((flight.speed - MIN_SPEED) / (MAX_SPEED - MIN_SPEED), 0, 1)
  const climb = clamp(flight.vert / tuning.CLIMB_RATE_FULL, 0, 1)
  const flap = (1.3 + 1.5 * Math.abs(share - 0.5)) * (1 + climb * tuning.CLIMB_FLAP_BOOST)

  const isGliding = flight.vert < -tuning.GLIDE_DESCENT_RATE && Math.abs(turnShare(flight)) < 0.5
  flight.glide = lerp(flight.glide, isGliding ? 1 : 0, Math.min(1, dt * (isGliding ? 2.5 : 4)))
  if (flight.glide > 0.01) restWings(flight, beat, dt)
  const speed = lerp(flap, tuning.GLIDE_TIME_SCALE, flight.glide)
  beat.timeScale = lerp(beat.timeScale, speed, Math.min(1, dt * tuning.FLAP_SMOOTHING))
}

/** Eases the animation to the pose in which the wings rest: forwards, unless it is a short way back. */
function restWings({ glide }: RemoteFlight, beat: AnimationAction, dt: number): void {
  const { duration } = beat.getClip()
  const now = MathUtils.euclideanModulo(beat.time, duration)
  let way = REMOTE_FLIGHT_ANIM.GLIDE_REST_FRACTION * duration - now
  if (way >= duration / 2) way -= duration
  if (way < -0.18 * duration) way += duration
  beat.time += clamp(way, -0.12 * duration, 0.12 * duration) * (1 - Math.exp(-14 * glide * dt))
}
