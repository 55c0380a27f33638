/*
 * Converts stick or key input into smoothed turning and forward momentum. The turn has to be
 * gathered first, because key steering reads the combined turn from the frame, while a stick
 * supplies its own value and adds only avoidance. The unsmoothed wish and a decaying impulse are
 * stored beside the momentum, and turnHeading uses them for an immediate response. Across these
 * steps a positive turn means left.
 */
import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'

const { clamp, damp, lerp } = MathUtils

type Turning = Pick<FlightState, '_idleWobbleTime' | '_idleWobbleBlend' | '_hoverTurnBlend' | 'steering'>

/** Adds up what turns the bird: the pilot's steering, or else the idle wobble, and the avoidance of buildings. */
export function gatherTurn(flight: Turning, frame: FlightFrame): void {
  const { steer, braking, dt } = frame
  const wobble = idleWobble(flight, frame)
  frame.turn = clamp((steer === 0 ? wobble : steer) + frame.avoidance, -1, 1)
  // The hover turn scale fades in at rate 6 while braking and out at rate 9 afterwards, so the
  // turn rate doesn't jump.
  flight._hoverTurnBlend = damp(flight._hoverTurnBlend, braking ? 1 : 0, braking ? 6 : 9, dt)
  frame.turnScale = lerp(1, flight.steering.hoverTurnScale, flight._hoverTurnBlend)
}

/** The gentle drift left and right of a bird that nobody steers; positive turns left. */
function idleWobble(flight: Turning, { steer, braking, dt }: FlightFrame): number {
  const { enabled, amplitude, enterSpeed, exitSpeed } = GameConstants.PLAYER.IDLE_WOBBLE
  const idle = enabled && steer === 0 && !braking
  // The clock also runs while the pilot steers; only the blend fades, so the wobble returns
  // smoothly.
  flight._idleWobbleTime += dt
  flight._idleWobbleBlend = lerp(flight._idleWobbleBlend, idle ? 1 : 0, dt * (idle ? enterSpeed : exitSpeed))
  const phase = 2 * Math.PI * flight._idleWobbleTime
  // The four weights add up to 1, which keeps the drift within -1 and 1. The uneven frequencies
  // keep it from looking like a plain swing.
  const drift =
    0.55 * Math.sin(0.23 * phase) +
    0.25 * Math.sin(0.71 * phase) +
    0.12 * Math.sin(1.37 * phase) +
    0.08 * Math.sin(0.091 * phase)
  return drift * amplitude * flight._idleWobbleBlend
}

type Momentum = Pick<
  FlightState,
  | 'controlConfig'
  | 'steering'
  | 'rotationMomentum'
  | 'forwardMomentum'
  | 'turnSensitivity'
  | '_turnCeilingScale'
  | '_rawSteerInput'
  | '_turnImpulse'
  | '_wasTurnNeutral'
>

export function scaleTurns(
  flight: Pick<FlightState, 'turnSensitivity' | '_turnCeilingScale'>,
  sensitivity: number,
): void {
  flight.turnSensitivity = sensitivity > 0 ? sensitivity : 1
  // Only 60 % of a change in sensitivity reaches the turn ceiling, within 0.7 to 1.3: a
  // sensitivity of 1.2 gives 1.12, and 2 gives 1.3. Zero or negative input counts as 1.
  flight._turnCeilingScale = clamp(1 + (flight.turnSensitivity - 1) * 0.6, 0.7, 1.3)
}

/** Smooths steering and thrust. Steering follows faster when it changes sides. */
export function followControls(flight: Momentum, { stick, steer, turn, avoidance, thrusting, dt }: FlightFrame): void {
  const { controlConfig: config, turnSensitivity, rotationMomentum: momentum } = flight
  // The stick's x axis is positive to the right, hence the subtraction.
  const wish = stick ? clamp(avoidance - stick.stickX, -1, 1) : turn
  // A centred stick also counts as reversing while momentum exceeds 0.05, because the sign of 0
  // differs from both others. It then straightens at a rate of 14.4 times the sensitivity, whereas
  // released keys use the plain deceleration.
  const reversing = Math.sign(wish) !== Math.sign(momentum) && Math.abs(momentum) > 0.05
  let rate = config.rotationDeceleration
  if (stick) rate = 6 * (reversing ? 2.4 : 1) * turnSensitivity
  else if (wish !== 0) rate = config.rotationAcceleration * (reversing ? 2.8 : 1) * turnSensitivity
  const target = wish * config.maxRotationMomentum * flight._turnCeilingScale
  flight.rotationMomentum = damp(momentum, target, rate, dt)
  flight._rawSteerInput = wish

  if (stick) {
    // Only negative stickY gives thrust; pulling the other way counts as 0.
    const thrust = Math.max(0, -stick.stickY) * config.maxForwardMomentum
    flight.forwardMomentum = damp(flight.forwardMomentum, thrust, 5, dt)
  } else if (thrusting) {
    flight.forwardMomentum = damp(flight.forwardMomentum, config.maxForwardMomentum, config.forwardAcceleration, dt)
  } else {
    flight.forwardMomentum = damp(flight.forwardMomentum, 0, config.forwardDeceleration, dt)
  }

  // The kick looks at the pilot's input alone, so avoidance or the wobble can't trigger it.
  kickIntoTurn(flight, stick ? stick.stickX : steer, dt)
}

/** Adds a short kick to a turn that starts from straight flight, so that it feels immediate. */
function kickIntoTurn(flight: Momentum, steer: number, dt: number): void {
  const neutral = Math.abs(steer) < 0.08
  // The impulse is set only on the step out of neutral. It then decays even if the control is
  // held, and needs a return to neutral before it can fire again.
  if (flight._wasTurnNeutral && !neutral) flight._turnImpulse = 1
  flight._turnImpulse = Math.max(0, flight._turnImpulse - dt * flight.steering.turnImpulseDecay)
  flight._wasTurnNeutral = neutral
}
