import { type Camera, Frustum, Matrix4, type Sphere } from 'three'

const frustum = new Frustum()
const toPicture = new Matrix4()

/**
 * Tells which spheres a camera sees. Hundreds are checked in each frame, and this takes half as long as with a
 * `Frustum`.
 */
export class SphereCulling {
  /** The six sides of the visible space, as four numbers each: a normal that points inwards, and its distance. */
  readonly #sides = new Float64Array(24)

  /** Sets the camera, and the world matrix of the object to which the spheres belong. */
  setView(camera: Camera, matrixWorld: Matrix4): void {
    toPicture.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).multiply(matrixWorld)
    frustum.setFromProjectionMatrix(toPicture, camera.coordinateSystem, camera.reversedDepth)
    frustum.planes.forEach(({ normal, constant }, i) => {
      normal.toArray(this.#sides, 4 * i)
      this.#sides[4 * i + 3] = constant
    })
  }

  sees({ center: { x, y, z }, radius }: Sphere): boolean {
    const sides = this.#sides
    for (let i = 0; i < 24; i += 4)
      if (sides[i] * x + sides[i + 1] * y + sides[i + 2] * z + sides[i + 3] < -radius) return false
    return true
  }
}
