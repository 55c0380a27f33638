import { MathUtils, type PerspectiveCamera, Vector3 } from 'three'
import type { CapsuleParams } from '../params/capsuleParams'

/** Greatest distance from the picture's middle, as a share of half its width. */
const FARTHEST = 0.98

/**
 * Moves a bird to the right on the screen. It keeps its apparent size, and shows the viewer the same side. `step` is a
 * share of half the picture's width.
 */
export function moveAcrossScreen(
  params: CapsuleParams,
  bird: 'flyingPigeon' | 'pigeonSilhouette',
  camera: PerspectiveCamera,
  step = 0.12,
): void {
  const place = new Vector3(params[`${bird}X`], params[`${bird}Y`], params[`${bird}Z`])
  const before = lineOfSight(place, camera)
  place.project(camera)
  place.x = MathUtils.clamp(place.x + step, -FARTHEST, FARTHEST)
  place.unproject(camera)
  const after = lineOfSight(place, camera)

  params[`${bird}X`] = place.x
  params[`${bird}Y`] = place.y
  params[`${bird}Z`] = place.z
  if (before.distance > 1e-6) params[`${bird}Scale`] *= after.distance / before.distance
  params[`${bird}RotX`] += after.pitch - before.pitch
  params[`${bird}RotY`] += after.yaw - before.yaw
}

function lineOfSight(from: Vector3, { position }: PerspectiveCamera) {
  const { x, y, z } = position.clone().sub(from)
  return { distance: Math.hypot(x, y, z), yaw: Math.atan2(x, z), pitch: Math.atan2(-y, Math.hypot(x, z)) }
}
