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

/** Drawn before clouds, and these before birds, seeds and weather. */
export const FARTHEST = -2

type Airy = Mesh<BufferGeometry, ShaderMaterial> | Points<BufferGeometry, ShaderMaterial>

/** For what hangs in the air: it hides nothing, and its shader knows the fog. */
export const airMaterial = ({ uniforms, ...look }: ShaderMaterialParameters): ShaderMaterial =>
  new ShaderMaterial({
    uniforms: { ...uniforms, fogColor: { value: new Color() }, fogDensity: { value: 0 } },
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    fog: true,
    ...look,
  })

/** Its shader decides where it is, mostly around the camera: so it is never out of sight. */
export function hang<Thing extends Airy>(scene: Scene, thing: Thing): Thing {
  thing.frustumCulled = false
  scene.add(thing)
  return thing
}

export function takeDown(thing: Airy): void {
  thing.removeFromParent()
  thing.geometry.dispose()
  thing.material.dispose()
}
