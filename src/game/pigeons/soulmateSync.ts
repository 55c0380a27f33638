import { MathUtils } from 'three'
import type { Vec3 } from '@/core/cities/values'
import type { Flat, Pigeon, PigeonState } from './Pigeon'

/** Stores where the host reports the soulmate. Late and repeated reports are dropped. */
export function takeServerState(
  soulmate: PigeonState,
  { x, y, z }: Vec3,
  velocity: Partial<Flat> | undefined,
  seq: number,
): void {
  if (soulmate.serverTarget && seq <= soulmate.serverSeq) return
  soulmate.serverTarget = { x, y, z }
  soulmate.serverVelocity = { x: velocity?.x ?? 0, z: velocity?.z ?? 0 }
  soulmate.serverSeq = seq
}

/** Moves the soulmate smoothly to where the host has reported it. */
export function followServer({ position, userData: { serverTarget } }: Pigeon, dt: number): void {
  if (!serverTarget) return
  const share = Math.min(5 * dt, 1)
  position.x = MathUtils.lerp(position.x, serverTarget.x, share)
  position.y = MathUtils.lerp(position.y, serverTarget.y, share)
  position.z = MathUtils.lerp(position.z, serverTarget.z, share)
}
