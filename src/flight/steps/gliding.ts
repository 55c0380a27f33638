/*
 * Decides each frame how far the wings rest instead of beating. Timers for turns and released
 * thrust are updated first, then the rhythm of beating and gliding, which reads both. The result
 * is combined with the glide that diving and speed ask for, and finally limited by climbing,
 * clapping, pullouts and rolls. The timers, the phase clock and the dive blend live in the flight
 * state and carry over between frames.
 */
import { MathUtils } from 'three'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'
import { glide as defaults } from '../tuning'

const { clamp, lerp, smoothstep } = MathUtils

export type Gliding = Pick<
  FlightState,
  | 'speedFeel'
  | 'rotationMomentum'
  | '_wasMovingForward'
  | '_presentationSpeed'
  | '_swoopPitch'
  | '_rollPhase'
  | '_rollTuckBlend'
  | '_glideSettings'
  | '_glideLocked'
  | '_glideAmount'
  | '_cycleTime'
  | '_isGlidePhase'
  | '_nextFlapDuration'
  | '_nextGlideDuration'
  | '_randomFlapDuration'
  | '_randomGlideDuration'
  | '_bankedGlideTimer'
  | '_fastReleaseGlideTimer'
  | '_ascentFlapBlend'
  | '_swoopWingSetBlend'
>

/**
 * Settings on the flight override the tuned defaults one by one. An explicit 0 counts as a
 * setting, because only null and undefined fall back.
 */
export function glideSetting({ _glideSettings }: Gliding, key: keyof typeof defaults): number {
  return _glideSettings?.[key] ?? defaults[key]
}

export function isSteering({ steer }: FlightFrame): boolean {
  return Math.abs(steer) > 0.01
}

export function isClimbing({ _ascentFlapBlend }: Gliding): boolean {
  return _ascentFlapBlend > 0.12
}

export function restartRhythm(flight: Gliding, phase: 'beating' | 'gliding'): void {
  flight._isGlidePhase = phase === 'gliding'
  flight._cycleTime = 0
}

/** How far the wings should rest, 0..1. */
export function chooseGlide(flight: Gliding, bird: PlayerObject, frame: FlightFrame): number {
  holdGlideInTurn(flight, frame)
  // This must precede keepRhythm: its timer is what lets a fast bird keep the glide phase that was
  // just started, instead of being sent back to beating.
  glideOnRelease(flight, frame)
  const alternating = keepRhythm(flight, frame)
  const hardTurn = turnHardness(flight)
  let glide = 0
  if (flight._glideLocked || flight._bankedGlideTimer > 0) glide = 1
  else if (alternating && flight._isGlidePhase) {
    // A hard turn moves the resting glide from 1 towards maxHardTurnGlide. With a setting of 0.4
    // and half hardness the wings rest at 0.7.
    glide = lerp(1, clamp(glideSetting(flight, 'maxHardTurnGlide'), 0, 1), hardTurn)
  }
  glide = Math.max(glide, glideOfSpeed(flight, bird, frame, hardTurn))
  return limitByEffort(flight, frame, glide)
}

/** Lets a glide last up to 2 s into a turn without thrust, unless the bank gets extreme. */
function holdGlideInTurn(flight: Gliding, frame: FlightFrame): void {
  let left = flight._bankedGlideTimer
  if (left === 0 && flight._glideAmount > 0.3) left = 2
  const holds = isSteering(frame) && !flight._glideLocked && !frame.thrusting && frame.bankFraction <= 0.85
  // When a condition fails the timer drops to 0 at once, so thrust or an extreme bank ends the
  // held glide without delay.
  flight._bankedGlideTimer = holds ? Math.max(0, left - frame.dt) : 0
}

/** Starts a glide at once when the pilot stops thrusting at high speed. */
function glideOnRelease(flight: Gliding, frame: FlightFrame): void {
  const released = flight._wasMovingForward && !frame.thrusting && !frame.braking && !isSteering(frame)
  if (released && frame.speedShare > glideSetting(flight, 'releaseMinSpeed')) {
    flight._fastReleaseGlideTimer = glideSetting(flight, 'releaseBoostDuration')
    restartRhythm(flight, 'gliding')
  }
  flight._fastReleaseGlideTimer = Math.max(0, flight._fastReleaseGlideTimer - frame.dt)
}

/** Lets spells of beating and gliding take turns in calm flight. Returns whether they do. */
function keepRhythm(flight: Gliding, frame: FlightFrame): boolean {
  const bankedGlide = flight._bankedGlideTimer > 0
  const calm = !frame.thrusting && !frame.braking && !isClimbing(flight) && (!isSteering(frame) || bankedGlide)
  const slow = frame.speedShare < glideSetting(flight, 'speedThreshold')
  // Leaving calm flight resets the clock, so the next calm spell starts with a full period of
  // beating.
  if (!calm || !(slow || bankedGlide || flight._fastReleaseGlideTimer > 0)) {
    restartRhythm(flight, 'beating')
    return false
  }
  // The clock stands still during a held glide, and the rhythm later resumes where it stopped.
  if (bankedGlide) return true
  flight._cycleTime += frame.dt
  const duration = flight._isGlidePhase ? flight._nextGlideDuration : flight._nextFlapDuration
  if (flight._cycleTime >= duration) {
    // Subtracting the duration carries the overshoot into the next phase: 2.03 s in a phase of 2 s
    // leaves 0.03 s.
    flight._cycleTime -= duration
    flight._isGlidePhase = !flight._isGlidePhase
    if (flight._isGlidePhase) flight._nextGlideDuration = flight._randomGlideDuration()
    else flight._nextFlapDuration = flight._randomFlapDuration()
  }
  return true
}

/**
 * Returns 0 below the soft threshold and 1 from the hard one. If no soft threshold is set it is
 * half the hard one, so with a hard threshold of 0.8 a momentum of 0.6 gives 0.5.
 */
function turnHardness(flight: Gliding): number {
  const settings = flight._glideSettings
  const hard = settings?.hardTurnThreshold ?? settings?.turnThreshold ?? defaults.hardTurnThreshold
  return smoothstep(Math.abs(flight.rotationMomentum), settings?.softTurnThreshold ?? hard / 2, hard)
}

/** How far a dive or high speed makes the wings rest, 0..1. */
function glideOfSpeed(flight: Gliding, bird: PlayerObject, frame: FlightFrame, hardTurn: number): number {
  const { speedFeel } = flight
  const { dt, braking, thrusting, diveKey } = frame
  const set = !braking && diveKey > 0 ? 1 : 0
  // The wings set for a dive five times faster than they let go. At 60 frames per second that
  // closes 10 % of the gap per frame against 2 %.
  const blend = lerp(flight._swoopWingSetBlend, set, Math.min(1, dt * (set > flight._swoopWingSetBlend ? 6 : 1.2)))
  flight._swoopWingSetBlend = blend < 0.005 ? 0 : blend
  // The return comes after the blend update, so the blend keeps easing while the glide is locked
  // or the bird brakes.
  if (flight._glideLocked || braking) return 0

  const swoop = smoothstep(flight._swoopPitch, 0.06, 0.5) * speedFeel.diveGlideFloor * (1 - 0.5 * hardTurn)
  let glide = swoop * flight._swoopWingSetBlend
  if (!isSteering(frame)) glide = Math.max(glide, 0.55 * diveKey)
  if (!thrusting) {
    const speed = flight._presentationSpeed ?? bird.velocity.z
    // Speed adds glide from 44 and reaches its full share at 68. At 56 the result is 0.3 times
    // glideBias.
    glide = Math.max(glide, clamp((speed - 44) / 24, 0, 1) * speedFeel.glideBias * 0.6)
  }
  return glide
}

/** Reduces the glide of a bird that climbs, claps or pulls out of a dive. A rolling bird keeps its wings tucked. */
function limitByEffort(flight: Gliding, { pullout, clap }: FlightFrame, wanted: number): number {
  const { _rollPhase, _rollTuckBlend, _ascentFlapBlend } = flight
  let glide = flight._glideLocked ? wanted : Math.min(wanted, lerp(1, 0.08, _ascentFlapBlend))
  if (isClimbing(flight) || clap > 0.3 || _rollPhase === 'windup') glide = 0
  // The roll tuck is applied last as a lower bound, so it outranks climbing, clapping and the
  // pullout. A pullout of 0.7 otherwise caps the glide at 0.3.
  return Math.max(Math.min(glide, 1 - pullout), _rollTuckBlend)
}
