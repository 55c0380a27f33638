import { type Camera, type PerspectiveCamera, Vector3 } from 'three'
import type { CooEffect } from './CooEffect'

/** Distorts the picture around a coo. Positions are shares of the screen from the bottom left, sizes of its height. */
export interface ScreenRipple {
  setShockwave(x: number, y: number, radius: number, strength: number, width: number, time: number): void
  clearShockwave(): void
}

const middle = new Vector3()
const edge = new Vector3()

/** Distorts the picture around a coo for this frame. A coo without seeds is too weak to distort anything. */
export function rippleScreen(screen: ScreenRipple, camera: Camera, coo: CooEffect): void {
  middle.copy(coo.position).project(camera)
  if (middle.z >= 1) {
    screen.clearShockwave()
    return
  }
  edge
    .setFromMatrixColumn(camera.matrixWorld, 0)
    .normalize()
    .multiplyScalar(coo.reach)
    .add(coo.position)
    .project(camera)
  const { aspect = 1 } = camera as PerspectiveCamera
  const left = 1 - coo.progress
  screen.setShockwave(
    0.5 + middle.x / 2,
    0.5 + middle.y / 2,
    Math.hypot((edge.x - middle.x) * aspect, edge.y - middle.y) / 2,
    0.03 * left ** 2 * coo.strength ** 3,
    0.05 + 0.02 * left,
    coo.animationTime,
  )
}
