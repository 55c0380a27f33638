/*
 * Checks where `cameraFit` rests the camera, from wide to upright windows, and that the glide ends
 * exactly there.
 */
import { PerspectiveCamera } from 'three'
import { expect, test } from 'vitest'
import { cameraFit, fitCamera, glideCamera } from './camera'
import { MENU_PARAMS } from './params'

// At 5000 by 1000 the formula gives about 2.27, so the lower limit 2.5 applies.
test.each([
  [1600, 900, 3.814],
  [1200, 900, 4.404],
  [900, 900, 5.872],
  [5000, 1000, 2.5],
  [900, 1950, 7.5],
  [900, 1600, 8.276],
])('in a window of %i by %i the camera stands %f away', (width, height, z) => {
  expect(cameraFit(width / height, MENU_PARAMS).z).toBeCloseTo(z, 2)
})

test.each([
  [16 / 9, 1.95, -1.26],
  [9 / 16, 1.4, -0.5],
])('in a window of aspect ratio %f the camera glides to its place within three seconds', (aspect, x, y) => {
  const camera = new PerspectiveCamera()
  fitCamera(camera, aspect, MENU_PARAMS)
  glideCamera(camera, 0, MENU_PARAMS)
  expect(camera.position.x).toBeCloseTo(x - 0.2)
  // After three seconds the rest of the glide is exactly 0, so `toEqual` needs no tolerance.
  glideCamera(camera, 3, MENU_PARAMS)
  expect([camera.position.x, camera.position.y]).toEqual([x, y])
})
