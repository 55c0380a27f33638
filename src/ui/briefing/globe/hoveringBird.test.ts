/*
 * Checks both ends of the bird's flight, in page pixels. `hover` reads the window's size from
 * globals, which are therefore set before each test and restored after it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { HAND_OVER } from '@/ui/intro/screenPose'
import { hover } from './hoveringBird'

beforeEach(() => {
  vi.stubGlobal('innerWidth', 1000)
  vi.stubGlobal('innerHeight', 800)
})
afterEach(() => vi.unstubAllGlobals())

const picture = { left: 300, top: 200, width: 400, height: 400 }
const birdAt = (seconds: number, leaving: number) => {
  const pose = { x: 0, y: 0, sizePx: 0, bank: 0, pitch: 0, opacity: 1 }
  hover(pose, picture, 30, seconds, leaving, HAND_OVER)
  return pose
}

it('hovers in front of the globe, and arrives where the intro map takes over', () => {
  const resting = birdAt(0, 0)
  expect(resting.x).toBe(500)
  // At 0 seconds `y` is 0.05 and `half` about 1.33, which puts the bird some 7.5 pixels above the
  // middle.
  expect(Math.abs(resting.y - 400)).toBeLessThan(10)
  expect(resting.sizePx).toBeCloseTo(0.283 * picture.height, 0)
  expect(birdAt(0, 0.55)).toMatchObject({ x: 500, y: 320, sizePx: 150, bank: 0 })
})
