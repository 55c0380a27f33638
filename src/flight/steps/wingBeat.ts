/*
 * Sets the playback speed and, while gliding, the position of the wing-beat clip. beatWings
 * depends on its order: runTimers fills in the frame values that chooseBeatRate reads, then
 * chooseGlide gives the glide wanted and settleGlide eases the stored amounts towards it.
 * driveClip finally blends between beating at the chosen rate and resting. The roll's phase and
 * tuck are only read here, so they have to be up to date before.
 */
import { type AnimationAction, MathUtils } from 'three'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'
import { chooseGlide, type Gliding, glideSetting, isClimbing, isSteering, restartRhythm } from './gliding'

const { clamp, euclideanModulo, lerp, smoothstep } = MathUtils

type WingBeat = Gliding &
  Pick<
    FlightState,
    | 'inputHandler'
    | 'animationActions'
    | 'tricks'
    | 'altitudeConfig'
    | 'minPlayerSpeed'
    | 'maxPlayerSpeed'
    | 'targetPlayerVelocity'
    | '_mouseHeightOffset'
    | '_rollPhaseFrac'
    | '_clapTimer'
    | '_glideOscillation'
    | '_glideIntentBlend'
    | '_wasGlideIntent'
    | '_descentBiasPeak'
    | '_pulloutTimer'
  > & { changeAnimation(name: string): void }

/** Decides how fast the wings beat and when they rest, and drives the clip of the wing beat that way. */
export function beatWings(flight: WingBeat, bird: PlayerObject, frame: FlightFrame): void {
  flight.changeAnimation('primary')
  const clip = flight.animationActions.primary
  // Without the clip the timers below stand still too, and the frame values they set are not
  // written.
  if (!clip) return
  runTimers(flight, frame)
  const beatRate = chooseBeatRate(flight, frame)
  const target = chooseGlide(flight, bird, frame)
  settleGlide(flight, target, frame.dt)
  driveClip(flight, clip, beatRate, frame.dt)
}

function runTimers(flight: WingBeat, frame: FlightFrame): void {
  const { dt, braking } = frame
  const { speedFeel, tricks, minPlayerSpeed, maxPlayerSpeed } = flight
  // Uses the target speed, not the current one: with limits of 10 and 30, a target of 25 gives
  // 0.75.
  frame.speedShare = clamp((flight.targetPlayerVelocity.z - minPlayerSpeed) / (maxPlayerSpeed - minPlayerSpeed), 0, 1)
  const key = braking ? 0 : (flight.inputHandler?.getKeyboardFlightIntentY() ?? 0)
  frame.diveKey = key > 0 ? 1 : 0

  // The peak is 1 while the dive key is held and then drains by 1.5 per second, so it stays above
  // 0.45 for about 0.37 s after release. A pull-out can begin only in that time, and only if the
  // bird is still pitched into the dive.
  flight._descentBiasPeak = Math.max(frame.diveKey, flight._descentBiasPeak - 1.5 * dt)
  // Braking also sets diveKey to 0, so it is ruled out here; otherwise it would pass for a release
  // of the key.
  if (flight._descentBiasPeak > 0.45 && frame.diveKey === 0 && flight._swoopPitch > 0.15 && !braking) {
    flight._pulloutTimer = speedFeel.pulloutDuration
    // Clearing the peak keeps the next frame from starting the same pull-out again.
    flight._descentBiasPeak = 0
    restartRhythm(flight, 'beating')
  }
  flight._pulloutTimer = Math.max(0, flight._pulloutTimer - dt)
  frame.pullout = speedFeel.pulloutDuration > 0 ? flight._pulloutTimer / speedFeel.pulloutDuration : 0
  flight._clapTimer = Math.max(0, flight._clapTimer - dt)
  frame.clap = tricks.clapDuration > 0 ? flight._clapTimer / tricks.clapDuration : 0

  const climbing = key < 0 ? 1 : 0
  // The blend rises faster than it falls. The cut at 0.001 ends a fade that would otherwise only
  // approach 0.
  const blend = lerp(flight._ascentFlapBlend, climbing, dt * (climbing > flight._ascentFlapBlend ? 7.5 : 4.8))
  flight._ascentFlapBlend = blend < 0.001 ? 0 : blend
}

/**
 * Playback rate of the wing-beat clip; 1 is its own speed. Turns, climbs, pull-outs, claps and rolls beat harder, dives
 * more softly.
 */
function chooseBeatRate(flight: WingBeat, frame: FlightFrame): number {
  const { tricks, _ascentFlapBlend: climb } = flight
  const { thrusting, diveKey, pullout, clap } = frame
  const steering = isSteering(frame)
  const height = clamp(flight._mouseHeightOffset / flight.altitudeConfig.maxAscentOffset, 0, 1)
  const lift = 0.75 * climb + 0.25 * height

  // A full climb without thrust or steering gives 1.28. With a lift of 0.75 the next line makes
  // that about 1.43.
  let effort = lerp(1, 0.86, diveKey) * lerp(1, thrusting || steering ? 1.12 : 1.28, climb)
  if (!thrusting && lift > 0.01) effort *= lerp(1, 1.16, lift)
  const gliding = flight._glideLocked || flight._bankedGlideTimer > 0
  if (steering && !gliding) effort *= glideSetting(flight, 'turnFlapBoost')
  effort *= lerp(1, flight.speedFeel.pulloutFlapBoost, pullout)
  // This cap comes before the claps and rolls, so that these can still go beyond it, up to 2.4.
  effort = Math.min(effort, thrusting && (steering || isClimbing(flight)) ? 1.45 : 1.7)
  effort = Math.min(effort * lerp(1, tricks.clapFlapBoost, clap), 2.4)
  effort = Math.min(effort * rollBoost(flight), 2.4)
  // The rate is lowest in the middle of the speed range: 1.3 at a share of 0.5, and 2.05 at either
  // end, before effort.
  return (1.3 + 1.5 * Math.abs(frame.speedShare - 0.5)) * effort
}

function rollBoost({ tricks, _rollPhase, _rollPhaseFrac, _rollTuckBlend }: WingBeat): number {
  // The sine is 0 at both ends of the wind-up and 1 halfway, so the boost comes and goes without a
  // jump. In the recovery it grows as the wings open and fades out by the end.
  if (_rollPhase === 'windup') return lerp(1, tricks.rollWindupFlapBoost, Math.sin(Math.PI * _rollPhaseFrac))
  if (_rollPhase !== 'recovery') return 1
  return lerp(1, tricks.rollRecoveryFlapBoost, (1 - _rollPhaseFrac) * (1 - _rollTuckBlend))
}

function settleGlide(flight: WingBeat, target: number, dt: number): void {
  const wanted = flight._glideLocked || target > 0.001
  // Each new glide restarts the waver at sin(0), so it begins with no offset.
  if (wanted && !flight._wasGlideIntent) flight._glideOscillation = 0
  flight._wasGlideIntent = wanted
  const blend = lerp(flight._glideIntentBlend, wanted ? 1 : 0, dt * (wanted ? 14 : 7))
  flight._glideIntentBlend = blend < 0.005 ? 0 : blend

  const entering = flight._fastReleaseGlideTimer > 0 ? 'releaseEnterSpeed' : 'enterSpeed'
  // Targets of 0.5 or less are approached at the exit speed, even when they lie above the present
  // amount.
  const rate = glideSetting(flight, target > 0.5 ? entering : 'exitSpeed')
  flight._glideAmount = lerp(flight._glideAmount, target, dt * rate)
}

function driveClip(flight: WingBeat, clip: AnimationAction, beatRate: number, dt: number): void {
  const { _glideAmount: glide, _glideIntentBlend: intent, _rollTuckBlend: tuck } = flight
  if (glide <= 0.01 && !flight._wasGlideIntent) {
    clip.timeScale = lerp(clip.timeScale, beatRate, 6.5 * dt)
    return
  }
  const { duration } = clip.getClip()
  // Intent raises the pull to a floor while the glide amount is still small, so the wings head for
  // rest at once. A full tuck overrides both with 1.
  const pull = lerp(lerp(glide, Math.max(glide, glideSetting(flight, 'restPullFloor')), intent), 1, tuck)
  const most = glideSetting(flight, 'maxRestStep') * duration
  const step = clamp(gapToRest(flight, clip.time, duration, dt), -most, most)
  // The exponential keeps the share of the step below 1, so the clip does not overshoot, and makes
  // the easing depend little on the frame rate.
  clip.time += step * (1 - Math.exp(-glideSetting(flight, 'restPullSpeed') * pull * dt))

  const resting = lerp(glideSetting(flight, 'glideTimeScale'), 0.12, tuck)
  const rest = lerp(glide, Math.max(glide, 0.95), intent)
  clip.timeScale = lerp(clip.timeScale, lerp(beatRate, resting, rest), 12 * dt)
}

/**
 * Returns by how many seconds the clip of the wing beat has to move until the wings reach their resting position, which
 * wavers a little. It is negative only if they have just passed it: otherwise they finish the beat.
 */
function gapToRest(flight: WingBeat, time: number, duration: number, dt: number): number {
  const { _glideAmount: glide, _rollTuckBlend: tuck } = flight
  flight._glideOscillation += dt
  // The waver fades in between glide amounts of 0.25 and 0.9, and a full tuck removes it.
  const waver =
    Math.sin(flight._glideOscillation * glideSetting(flight, 'oscillationSpeed')) *
    glideSetting(flight, 'oscillationAmount') *
    smoothstep(glide, 0.25, 0.9) *
    (1 - tuck)
  const rest = tuck > 0.01 ? flight.tricks.rollWingFraction : glideSetting(flight, 'restFraction')
  // Wraps the gap to the nearer way round, from -0.5 up to 0.5: a rest at 0.1 with the clip at 0.9
  // gives 0.2, not -0.8.
  const gap = euclideanModulo(rest + waver - time / duration + 0.5, 1) - 0.5
  // A gap of -0.1 stays, so the wings move back a little; -0.3 becomes 0.7, so they go on
  // forwards.
  return (gap < -0.18 ? gap + 1 : gap) * duration
}
