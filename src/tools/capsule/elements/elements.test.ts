/*
 * Checks two calculations without drawing anything: the shift of the bird across the screen, and
 * the direction and strength of the rim light. Screen positions come from projecting the bird's
 * parameters through the camera, which gives -1 to 1 from edge to edge.
 */
import { PerspectiveCamera, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { createParams } from '../params/applyLook'
import { moveAcrossScreen } from './moveAcrossScreen'
import { RimLight } from './rimLight/RimLight'

test('a bird moves across the screen and back, and not out of it', () => {
  const params = createParams('Library Hero', 'Arctic')
  const camera = new PerspectiveCamera(params.cameraFov, 3)
  camera.position.set(params.cameraX, params.cameraY, params.cameraZ)
  camera.lookAt(0, 0, 0)
  // `project` uses the camera's inverse world matrix, which nothing else updates here because no
  // frame is drawn.
  camera.updateMatrixWorld()
  const start = { flyingPigeonX: 0.5, flyingPigeonY: 0.4, flyingPigeonZ: -1, flyingPigeonScale: 2, flyingPigeonRotY: 1 }
  Object.assign(params, start)
  const onScreen = () => new Vector3(params.flyingPigeonX, params.flyingPigeonY, params.flyingPigeonZ).project(camera)
  const { x, y } = onScreen()

  moveAcrossScreen(params, 'flyingPigeon', camera)
  expect(onScreen().x).toBeCloseTo(x + 0.12)
  expect(onScreen().y).toBeCloseTo(y)
  moveAcrossScreen(params, 'flyingPigeon', camera, -0.12)
  // The way back must restore position, size and turn alike, apart from rounding.
  for (const [key, value] of Object.entries(start)) expect(params[key as keyof typeof start]).toBeCloseTo(value)

  // A step of 5 is wider than the whole screen, so the bird has to stop at 0.98, just inside the
  // edge. Another step from there must change nothing.
  moveAcrossScreen(params, 'flyingPigeon', camera, 5)
  const atEdge = { ...params }
  expect(onScreen().x).toBeCloseTo(0.98)
  moveAcrossScreen(params, 'flyingPigeon', camera)
  expect(params.flyingPigeonX).toBeCloseTo(atEdge.flyingPigeonX)
  expect(params.flyingPigeonScale).toBeCloseTo(atEdge.flyingPigeonScale)
})

// Angle 0 points along x and 90 along z. At an elevation of 90 the light comes straight from
// above, whatever the angle.
test.each([
  { angle: 0, elevation: 0, direction: [1, 0, 0] },
  { angle: 90, elevation: 0, direction: [0, 0, 1] },
  { angle: -122, elevation: 90, direction: [0, 1, 0] },
])('light from $angle° and $elevation° falls on edges', ({ angle, elevation, direction }) => {
  const params = { ...createParams('Main', 'Arctic'), rimLightEnabled: true, rimLightSignIntensity: 0.7 }
  Object.assign(params, { rimLightAngle: angle, rimLightElevation: elevation })
  const light = new RimLight(params, 'rimLightSignIntensity')
  light.uniforms.rimDir.value.toArray().forEach((value, i) => {
    expect(value).toBeCloseTo(direction[i])
  })
  expect(light.uniforms.rimIntensity.value).toBe(0.7)
  // Changing the parameter isn't enough: the uniform follows at the next `updateRimLight`.
  params.rimLightEnabled = false
  light.updateRimLight()
  expect(light.uniforms.rimIntensity.value).toBe(0)
})
