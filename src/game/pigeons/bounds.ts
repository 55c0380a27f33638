/*
 * Keeps pigeons within a rectangle by moving them just inside the edge they crossed and giving
 * them a new heading. Flight calls it with the world's bounds, and a second time with narrower
 * ones for the soulmate.
 */
import type { WorldBounds } from '@/core/GridCoverage'
import { leaveFormation } from './formations'
import type { Pigeon } from './Pigeon'

/** Puts a pigeon that has left these bounds back, turns it inwards and takes it out of its formation. */
export function keepInside(pigeon: Pigeon, { min_x, max_x, min_z, max_z }: WorldBounds): void {
  const { position, userData: state } = pigeon
  const inwardX = inward(position.x, min_x, max_x)
  const inwardZ = inward(position.z, min_z, max_z)
  if (!inwardX && !inwardZ) return
  if (inwardX) position.x = inwardX > 0 ? min_x + EDGE : max_x - EDGE
  if (inwardZ) position.z = inwardZ > 0 ? min_z + EDGE : max_z - EDGE
  // Sine and cosine of the yaw are the x and z parts of the heading. Only the part across a
  // crossed edge gets its sign forced inwards: at the lower z edge, yaw 3 becomes about 0.14, give
  // or take 0.175.
  const x = inwardX ? inwardX * Math.abs(Math.sin(pigeon.rotation.y)) : Math.sin(pigeon.rotation.y)
  const z = inwardZ ? inwardZ * Math.abs(Math.cos(pigeon.rotation.y)) : Math.cos(pigeon.rotation.y)
  const heading = Math.atan2(x, z) + 0.35 * (Math.random() - 0.5)
  pigeon.rotation.set(0, heading, 0)
  state.targetRotation = heading
  state.turnVelocity = state.bank = 0
  state.flockTarget = null
  state.neighbors.length = 0
  leaveFormation(pigeon)
}

const EDGE = 0.01

const inward = (at: number, min: number, max: number): number => (at < min + EDGE ? 1 : at > max - EDGE ? -1 : 0)
