import { Group } from 'three'

/**
 * A group whose contents don't move relative to it after a call of `standStill`. From then on the renderer doesn't
 * update their matrices in each frame.
 */
export class StillGroup extends Group {
  #isStill = false

  standStill(): void {
    this.traverse((part) => {
      part.updateMatrix()
      part.matrixAutoUpdate = false
    })
    this.#isStill = true
  }

  override updateMatrixWorld(force?: boolean): void {
    if (!this.#isStill || force || this.matrixWorldNeedsUpdate) super.updateMatrixWorld(force)
  }
}
