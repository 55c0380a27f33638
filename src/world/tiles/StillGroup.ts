import { Group } from 'three'

/** A group whose parts don't move within it, once they all are there. From then on the renderer passes them by. */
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
