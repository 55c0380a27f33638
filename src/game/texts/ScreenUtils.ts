import { type Camera, Vector3, type Vector3Like } from 'three'
import { GameConstants } from '@/core/GameConstants'

const projected = new Vector3()
const onScreen = { x: 0, y: 0 }

/** Position of a point on the screen in CSS pixels; null if off screen. The next call reuses the returned object. */
export function worldToScreen(point: Vector3Like, camera: Camera): { x: number; y: number } | null {
  projected.copy(point).project(camera)
  if (projected.z > 1) return null
  const { SCREEN_BUFFER: buffer } = GameConstants.HTML_TEXT
  const { innerWidth: width, innerHeight: height } = window
  onScreen.x = ((projected.x + 1) * width) / 2
  onScreen.y = ((1 - projected.y) * height) / 2
  const { x, y } = onScreen
  return x < -buffer || x > width + buffer || y < -buffer || y > height + buffer ? null : onScreen
}

export const easeOutCubic = (t: number): number => 1 - (1 - t) ** 3
