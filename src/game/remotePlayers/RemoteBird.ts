import {
  type AnimationAction,
  AnimationMixer,
  Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  type SkinnedMesh,
  SphereGeometry,
} from 'three'
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js'
import { clone } from 'three/addons/utils/SkeletonUtils.js'
import { fitModel } from '@/flight/bird/createBird'
import { meshesOf } from '@/flight/bird/skins'
import rimLight from './rimLight.glsl?raw'

/** Size compared to the player's own bird. */
const SIZE = 0.66

export type BirdModel = Pick<GLTF, 'scene' | 'animations'>

/** Copies a model in its current pose, before the animation of the player's own bird changes it. */
export const keepModel = ({ scene, animations }: BirdModel): BirdModel => ({ scene: clone(scene) as Group, animations })

/** The bird of another player. The group turns as a whole, and its model beats its wings. */
export class RemoteBird extends Group {
  readonly beat: AnimationAction | null = null
  readonly #mixer: AnimationMixer | null = null
  readonly #materials: Material[]
  #opacity = 1

  constructor(original: BirdModel | null, playerId: string) {
    super()
    this.rotation.order = 'YXZ' // rotates by heading, then pitch, then bank
    this.userData = { playerId, isRemotePlayer: true }
    const model = original ? copyModel(original.scene) : greySphere()
    this.add(model)
    this.#materials = meshesOf(model).map((mesh) => mesh.material as Material)
    if (!original?.animations.length) return
    this.#mixer = new AnimationMixer(model)
    this.beat = this.#mixer.clipAction(original.animations[0]).play()
  }

  fade(opacity: number): void {
    if (opacity === this.#opacity) return
    this.#opacity = opacity
    for (const material of this.#materials) {
      material.opacity = opacity
      material.depthWrite = opacity >= 0.999
    }
  }

  moveWings(dt: number): void {
    this.#mixer?.update(dt)
  }

  override dispose(): void {
    this.removeFromParent()
    this.#mixer?.stopAllAction()
    this.#mixer?.uncacheRoot(this.children[0])
    for (const material of this.#materials) material.dispose()
    // Geometries and textures belong to the player's own bird.
    for (const mesh of meshesOf(this)) (mesh as SkinnedMesh).skeleton?.dispose()
  }
}

function copyModel(original: Object3D): Object3D {
  const model = clone(original)
  for (const mesh of meshesOf(model)) mesh.material = featherMaterial(mesh.material as MeshStandardMaterial)
  fitModel(model)
  model.scale.multiplyScalar(SIZE)
  model.position.multiplyScalar(SIZE)
  return model
}

function featherMaterial({ map, side }: MeshStandardMaterial): Material {
  const material = new MeshStandardMaterial({
    map,
    side,
    color: 0x2f1a1a,
    roughness: 0.35,
    metalness: 0.35,
    emissive: 0x180d0d,
    emissiveIntensity: 0.1,
  })
  material.customProgramCacheKey = () => 'remote-bird'
  material.onBeforeCompile = (shader) => {
    shader.fragmentShader = `${rimLight}\n${shader.fragmentShader}`.replace(
      '#include <lights_fragment_end>',
      `#include <lights_fragment_end>
      reflectedLight.directDiffuse += rimLight(normal);`,
    )
  }
  return material
}

const sphere = new SphereGeometry(2, 16, 16)
const greySphere = () => new Mesh(sphere, new MeshStandardMaterial({ color: 0x333333, transparent: true }))

/** Colours the bird of a player who was found white. */
export function whiten(bird: Object3D): void {
  for (const { material } of meshesOf(bird)) {
    const feathers = material as MeshStandardMaterial
    feathers.map = null
    feathers.color.set(0xffffff)
    feathers.emissive?.set(0xffffff)
    feathers.emissiveIntensity = 0.35
    feathers.needsUpdate = true
  }
}
