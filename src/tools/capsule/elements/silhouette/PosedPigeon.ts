import { Box3, BoxGeometry, Group, type Material, Mesh, type Object3D, type Texture } from 'three'
import { Belongings } from '@/core/Belongings'
import { isMesh, isSkinnedMesh } from '@/core/threeKinds'
import { freeMaterial, materialsOf } from '@/world/tiles/freeTile'
import type { CapsuleParams } from '../../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER, PIGEON_EDGE_LAYER, SILHOUETTE_LAYER } from '../../picture/layers'
import { makeDraggable } from '../dragging'
import { createFeatherLook, createFlatLook, type Look } from './looks'
import { PigeonGlow } from './PigeonGlow'

/** Size of the box by which the mouse drags the bird, as a multiple of the bird's own size. */
const PICK_BOX_SCALE = 1.25
/** Smallest side of the box by which the mouse drags the bird. */
const LEAST_PICK_BOX = 0.1

/** The posed bird. It owns the model, and frees it on `dispose`. */
export class PosedPigeon {
  readonly object = new Group()
  readonly #disposables = new Belongings()
  readonly #glow: PigeonGlow
  readonly #proxy = new Mesh(this.#disposables.keep(new BoxGeometry()))
  readonly #bounds = new Box3()
  /** The original material of each mesh, from the model's file. */
  readonly #sources = new Map<Mesh, Mesh['material']>()
  #look: Look | undefined
  /** Texture of the current look. Null for feathers without a texture, undefined for a look in one colour. */
  #feathers: Texture | null | undefined

  constructor(
    readonly model: Object3D,
    readonly params: CapsuleParams,
  ) {
    this.#glow = this.#disposables.keep(new PigeonGlow(params))
    this.#proxy.visible = false // only there for the mouse
    this.object.add(this.#proxy, this.#glow.object, model)
    makeDraggable(this.#proxy, 'pigeonSilhouette', model)
    model.traverse((part) => {
      if (!isMesh(part)) return
      this.#disposables.keep(part.geometry)
      if (isSkinnedMesh(part)) this.#disposables.keep(part.skeleton)
      for (const material of materialsOf(part)) this.#disposables.onDispose(() => freeMaterial(material))
      this.#sources.set(part, part.material)
    })
  }

  /** Applies all parameters. `feathers` is null until the texture is loaded. */
  updatePigeonSilhouette(feathers: Texture | null): void {
    const { params, model } = this
    model.position.set(params.pigeonSilhouetteX, params.pigeonSilhouetteY, params.pigeonSilhouetteZ)
    model.scale.setScalar(params.pigeonSilhouetteScale)
    model.rotation.x = params.pigeonSilhouetteRotX
    model.rotation.y = params.pigeonSilhouetteRotY
    const wanted = params.pigeonSilhouetteVtuberLook ? feathers : undefined
    if (!this.#look || wanted !== this.#feathers) this.#applyLook(wanted)
    this.#look?.refresh()
    this.#bounds.setFromObject(model, true)
    this.#updatePigeonSilhouetteProxy()
    this.#glow.updatePigeonSilhouetteGlow(this.#bounds)
  }

  dispose(): void {
    this.object.removeFromParent()
    this.#look?.dispose()
    this.#disposables.dispose()
  }

  #applyLook(feathers: Texture | null | undefined): void {
    const isFeathered = feathers !== undefined
    const look = isFeathered ? createFeatherLook(this.params, feathers) : createFlatLook(this.params)
    const replace = (source: Material) => look.createMaterial(source)
    for (const [mesh, source] of this.#sources) {
      mesh.material = Array.isArray(source) ? source.map(replace) : replace(source)
      mesh.layers.set(isFeathered ? SILHOUETTE_LAYER : 0)
      enableLayers(mesh, FOREGROUND_LAYER, PIGEON_EDGE_LAYER)
    }
    this.#look?.dispose()
    this.#look = look
    this.#feathers = feathers
  }

  #updatePigeonSilhouetteProxy(): void {
    this.#proxy.layers.mask = this.#bounds.isEmpty() ? 0 : 1 // an empty model can't be dragged
    this.#bounds.getCenter(this.#proxy.position)
    this.#bounds.getSize(this.#proxy.scale).multiplyScalar(PICK_BOX_SCALE).clampScalar(LEAST_PICK_BOX, Infinity)
  }
}
