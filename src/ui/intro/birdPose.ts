import { easeInOutCubic } from '@/core/maths'
import { HAND_OVER, type PigeonScreenPose } from './screenPose'

/**
 * Writes into `pose` where the bird is over the intro map. While `share` grows from 0 to 1 it hops to `cell`, a point
 * of the page in CSS pixels.
 */
export function poseOverMap(pose: PigeonScreenPose, cell: { x: number; y: number }, share: number): void {
  const way = easeInOutCubic(share)
  const startX = HAND_OVER.x * innerWidth
  const startY = HAND_OVER.y * innerHeight
  pose.x = startX + (cell.x + 0.02 * innerWidth - startX) * way
  pose.y = startY + (cell.y - 0.06 * innerHeight - startY) * way - 0.11 * innerHeight * Math.sin(Math.PI * way)
  pose.sizePx = HAND_OVER.sizePx * (1 + 0.36 * way)
  pose.bank = 0.2 * way
  pose.pitch = -0.14 * way
}
