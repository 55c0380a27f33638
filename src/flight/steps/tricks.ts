/*
 * Turns the pilot's requests into barrel rolls and wing claps, and works out the pose of a running
 * roll from its elapsed time. startTricks sets `_rollTime` to 0 and stores the side; advanceRoll
 * adds dt to that time and derives phase, angle and tuck from it afresh. A negative `_rollTime`
 * means that no roll is running, and both functions rely on this.
 */
import { MathUtils } from 'three'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'
import type { FlightStore } from '../neighbours'

const { degToRad, lerp, smootherstep, smoothstep } = MathUtils

type Tricks = Pick<
  FlightState,
  | 'inputHandler'
  | 'tricks'
  | 'hoverSpeed'
  | 'minPlayerSpeed'
  | 'maxPlayerSpeed'
  | 'targetPlayerVelocity'
  | '_rollTime'
  | '_rollDir'
  | '_wasMovingForward'
> & { triggerWingClap(): void }

/** Starts the tricks that the pilot asks for. A trick that can't be flown now is dropped, not put off. */
export function startTricks(flight: Tricks, bird: PlayerObject, { braking, thrusting }: FlightFrame): void {
  const roll = flight.inputHandler?.consumeRollRequest() ?? 0
  const clap = flight.inputHandler?.consumeClapRequest() ?? false
  const target = flight.targetPlayerVelocity
  if (roll !== 0 && flight._rollTime < 0 && !braking && bird.velocity.z > 26) {
    flight._rollTime = 0
    flight._rollDir = roll
    // The cost can't push the target speed below hoverSpeed; a target that was already lower is
    // raised to it.
    target.z = Math.max(flight.hoverSpeed, target.z - flight.tricks.rollSpeedCost)
  }
  if (clap && !braking) {
    flight.triggerWingClap()
    target.z = Math.min(flight.maxPlayerSpeed, target.z + 2.5)
  }

  // With a minPlayerSpeed of 10, speeds below 8 count as slow. Thrusting from there claps the
  // wings only while `_wasMovingForward` is still false.
  const slow = bird.velocity.z < 0.6 * flight.minPlayerSpeed + 2
  if (thrusting && !flight._wasMovingForward && slow) flight.triggerWingClap()
}

type Roll = Pick<
  FlightState,
  | 'tricks'
  | '_rollTime'
  | '_rollDir'
  | '_rollPhase'
  | '_rollPhaseFrac'
  | '_rollAngle'
  | '_rollTuckBlend'
  | '_rollSpinFrac'
> & { readonly store: Pick<FlightStore, 'recordBarrelRoll'> | null }

/** A barrel roll winds up a little the other way, spins once with its wings tucked, and spreads them again. */
export function advanceRoll(flight: Roll, dt: number): void {
  // Resetting first lets the branches below set only what differs, and leaves a level bird when
  // the roll ends.
  levelRoll(flight)
  if (flight._rollTime < 0) return
  flight._rollTime += dt

  const { tricks, _rollTime: time, _rollDir: side } = flight
  const spinStart = tricks.rollWindup
  const spinEnd = spinStart + tricks.rollDuration
  const end = spinEnd + tricks.rollRecovery
  const windup = -side * degToRad(tricks.rollAnticipationDeg)
  if (time >= end) {
    flight._rollTime = -1
    flight.store?.recordBarrelRoll()
    return
  }
  if (time < spinStart) {
    flight._rollPhase = 'windup'
    flight._rollPhaseFrac = time / Math.max(0.001, tricks.rollWindup)
    flight._rollAngle = windup * smoothstep(time, 0, spinStart)
  } else if (time < spinEnd) {
    flight._rollPhase = 'roll'
    flight._rollPhaseFrac = flight._rollSpinFrac = (time - spinStart) / Math.max(0.001, tricks.rollDuration)
    // The spin starts from the wind-up angle, so nothing jumps, and ends at a full turn. That
    // looks the same as 0, which is why the recovery can leave the angle reset.
    flight._rollAngle = lerp(windup, side * 2 * Math.PI, smootherstep(flight._rollSpinFrac, 0, 1))
  } else {
    flight._rollPhase = 'recovery'
    flight._rollPhaseFrac = (time - spinEnd) / Math.max(0.001, tricks.rollRecovery)
  }

  const tucked = spinStart + tricks.rollDuration * tricks.rollFoldInFrac
  const opening = spinStart + tricks.rollDuration * tricks.rollFoldOutFrac
  const open = spinEnd + tricks.rollRecovery * tricks.rollFoldSpreadFrac
  // The tuck rises from the start of the spin, holds at 1 until `opening`, then falls into the
  // recovery. This needs rollFoldInFrac to be no larger than rollFoldOutFrac, or the value would
  // jump at `tucked`.
  flight._rollTuckBlend = time <= tucked ? smoothstep(time, spinStart, tucked) : 1 - smoothstep(time, opening, open)
}

/** Resets what a barrel roll changes about the bird. */
function levelRoll(flight: Roll): void {
  flight._rollPhase = 'none'
  flight._rollPhaseFrac = 0
  flight._rollAngle = 0
  flight._rollTuckBlend = 0
  flight._rollSpinFrac = -1
}
