import type { PerspectiveCamera } from 'three'
import { clamp } from '@/core/maths'
import { type MenuParams, portraitParams } from './params'

/** Aspect ratio of the window for which `MENU_PARAMS` are made. */
const WIDE = 16 / 9
/** Aspect ratio of the window for which `portraitParams` are made. */
const UPRIGHT = 9 / 19.5
/** Aspect ratio below which the picture gets no narrower, so that no board is cut. */
const NARROWEST = 4 / 3

export const isPortrait = (aspect: number): boolean => aspect < 1

/** Where the camera rests in a window of this aspect ratio. It steps back until both posts are in the picture. */
export function cameraFit(aspect: number, params: MenuParams) {
  if (isPortrait(aspect)) {
    const { cameraX: x, cameraY: y, cameraZ, cameraFov: fov, lookAtX, lookAtY } = portraitParams
    return { x, y, z: cameraZ * Math.sqrt(aspect / UPRIGHT), fov, lookAtX, lookAtY }
  }
  const { cameraX: x, cameraY: y, cameraZ, cameraFov: fov, lookAtX, lookAtY } = params
  const stepBack = Math.sqrt((WIDE / aspect) * Math.max(1, NARROWEST / aspect))
  return { x, y, z: clamp(cameraZ * stepBack, 2.5, 6), fov, lookAtX, lookAtY }
}

export function fitCamera(camera: PerspectiveCamera, aspect: number, params: MenuParams): void {
  const { x, y, z, fov, lookAtX, lookAtY } = cameraFit(aspect, params)
  camera.aspect = aspect
  camera.fov = fov
  camera.position.set(x, y, z)
  camera.lookAt(lookAtX, lookAtY, 0)
  camera.updateProjectionMatrix()
}

const GLIDE_TIME = 3 // s
const GLIDE_X = -0.2
const GLIDE_Y = 0.05

/** Moves the camera in the short glide with which the scene begins. `time`: seconds since the beginning. */
export function glideCamera(camera: PerspectiveCamera, time: number, params: MenuParams): void {
  const { x, y } = cameraFit(camera.aspect, params)
  const left = Math.max(0, 1 - time / GLIDE_TIME) ** 3
  camera.position.x = x + GLIDE_X * left
  camera.position.y = y + GLIDE_Y * left
}
