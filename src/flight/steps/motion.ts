/*
 * Brings the bird's heading and speed towards their targets, then changes its position. The steps
 * communicate through the bird object and the frame's speed, which must be worked out before the
 * move. Clamping to the world belongs after the move, since it corrects the new position.
 */
import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'
import type { FlightWorld } from '../neighbours'

const { clamp, damp } = MathUtils

export function followTargets(
  flight: Pick<FlightState, 'steering' | 'targetPlayerRotation' | 'targetPlayerVelocity'>,
  bird: PlayerObject,
  dt: number,
): void {
  // The exponential damping gives the same approach at different frame rates.
  bird.rotation.y = damp(bird.rotation.y, flight.targetPlayerRotation, flight.steering.headingLerp, dt)
  bird.velocity.z = damp(bird.velocity.z, flight.targetPlayerVelocity.z, 3.5, dt)
}

/** Moves the bird forward, and sideways while its bank changes or it rolls. */
export function moveBird(
  flight: Pick<FlightState, 'tricks' | '_bankVelocity' | '_rollDir' | '_rollSpinFrac'>,
  bird: PlayerObject,
  { dt, speed }: FlightFrame,
): void {
  const { DEFAULT_SPEED } = GameConstants.PLAYER
  let toRight = -flight._bankVelocity * 2.2 * Math.max(speed / DEFAULT_SPEED, 0.7)
  if (flight._rollSpinFrac >= 0) {
    // The sine is 0 at the start and end of the spin and largest halfway, so the drift begins and
    // ends without a jump. A negative fraction means no spin.
    toRight += flight._rollDir * flight.tricks.rollLateralDrift * speed * Math.sin(Math.PI * flight._rollSpinFrac)
  }
  const sin = Math.sin(bird.rotation.y)
  const cos = Math.cos(bird.rotation.y)
  // At yaw 0 forward is +z and right is -x.
  bird.position.x += (sin * speed - cos * toRight) * dt
  bird.position.z += (cos * speed + sin * toRight) * dt
}

/** Keeps the bird within the world: at an edge it slides along. */
export function stayInWorld(
  { worldConfig }: { readonly worldConfig: Pick<FlightWorld, 'world'> },
  { position }: PlayerObject,
): void {
  const { min_x, max_x, min_z, max_z } = worldConfig.world
  position.x = clamp(position.x, min_x, max_x - 0.01)
  position.z = clamp(position.z, min_z, max_z - 0.01)
}
