import {
  type BufferGeometry,
  Color,
  DoubleSide,
  type Mesh,
  type Points,
  type Scene,
  ShaderMaterial,
  type ShaderMaterialParameters,
} from 'three'

/** `renderOrder` of stars and contrails. Clouds are drawn next, then birds, seeds and weather. */
export const FARTHEST = -2

type AirObject = Mesh<BufferGeometry, ShaderMaterial> | Points<BufferGeometry, ShaderMaterial>

/**
 * Creates a transparent material for objects in the air. It writes no depth, and its shader gets the fog's uniforms.
 */
export const airMaterial = ({ uniforms, ...look }: ShaderMaterialParameters): ShaderMaterial =>
  new ShaderMaterial({
    uniforms: { ...uniforms, fogColor: { value: new Color() }, fogDensity: { value: 0 } },
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    fog: true,
    ...look,
  })

/**
 * Adds an object to the scene and turns frustum culling off: the object's shader decides where it is, mostly around the
 * camera.
 */
export function addToScene<T extends AirObject>(scene: Scene, object: T): T {
  object.frustumCulled = false
  scene.add(object)
  return object
}

export function removeFromScene(object: AirObject): void {
  object.removeFromParent()
  object.geometry.dispose()
  object.material.dispose()
}
