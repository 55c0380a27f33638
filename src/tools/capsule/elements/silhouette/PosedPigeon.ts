import { Box3, BoxGeometry, Group, type Material, Mesh, type Object3D, type Texture } from 'three'
import { Belongings } from '@/core/Belongings'
import { isMesh, isSkinnedMesh } from '@/core/threeKinds'
import { freeMaterial, materialsOf } from '@/world/tiles/freeTile'
import type { CapsuleParams } from '../../params/capsuleParams'
import { enableLayers, FOREGROUND_LAYER, PIGEON_EDGE_LAYER, SILHOUETTE_LAYER } from '../../picture/layers'
import { makeDraggable } from '../dragging'
import { createFeatherLook, createFlatLook, type Look } from './looks'
import { PigeonGlow } from './PigeonGlow'

/** The mouse takes hold of a bird a little beside it too. */
const GRIP = 1.25
const SMALLEST = 0.1

/** One bird from one file, which is its own from then on. */
export class PosedPigeon {
  readonly object = new Group()
  readonly #mine = new Belongings()
  readonly #glow: PigeonGlow
  readonly #proxy = new Mesh(this.#mine.keep(new BoxGeometry()))
  readonly #bounds = new Box3()
  /** What each mesh wore in its file. */
  readonly #sources = new Map<Mesh, Mesh['material']>()
  #look: Look | undefined
  /** What it is dressed in. Undefined: one colour. */
  #feathers: Texture | null | undefined

  constructor(
    readonly model: Object3D,
    readonly params: CapsuleParams,
  ) {
    this.#glow = this.#mine.keep(new PigeonGlow(params))
    this.#proxy.visible = false // only the mouse finds it
    this.object.add(this.#proxy, this.#glow.object, model)
    makeDraggable(this.#proxy, 'pigeonSilhouette', model)
    model.traverse((part) => {
      if (!isMesh(part)) return
      this.#mine.keep(part.geometry)
      if (isSkinnedMesh(part)) this.#mine.keep(part.skeleton)
      for (const material of materialsOf(part)) this.#mine.onDispose(() => freeMaterial(material))
      this.#sources.set(part, part.material)
    })
  }

  /** Null: there are no feathers yet. */
  updatePigeonSilhouette(feathers: Texture | null): void {
    const { params, model } = this
    model.position.set(params.pigeonSilhouetteX, params.pigeonSilhouetteY, params.pigeonSilhouetteZ)
    model.scale.setScalar(params.pigeonSilhouetteScale)
    model.rotation.x = params.pigeonSilhouetteRotX
    model.rotation.y = params.pigeonSilhouetteRotY
    const wanted = params.pigeonSilhouetteVtuberLook ? feathers : undefined
    if (!this.#look || wanted !== this.#feathers) this.#dress(wanted)
    this.#look?.refresh()
    this.#bounds.setFromObject(model, true)
    this.#updatePigeonSilhouetteProxy()
    this.#glow.updatePigeonSilhouetteGlow(this.#bounds)
  }

  dispose(): void {
    this.object.removeFromParent()
    this.#look?.dispose()
    this.#mine.dispose()
  }

  #dress(feathers: Texture | null | undefined): void {
    const isFeathered = feathers !== undefined
    const look = isFeathered ? createFeatherLook(this.params, feathers) : createFlatLook(this.params)
    const dress = (source: Material) => look.dress(source)
    for (const [mesh, source] of this.#sources) {
      mesh.material = Array.isArray(source) ? source.map(dress) : dress(source)
      mesh.layers.set(isFeathered ? SILHOUETTE_LAYER : 0)
      enableLayers(mesh, FOREGROUND_LAYER, PIGEON_EDGE_LAYER)
    }
    this.#look?.dispose()
    this.#look = look
    this.#feathers = feathers
  }

  #updatePigeonSilhouetteProxy(): void {
    this.#proxy.layers.mask = this.#bounds.isEmpty() ? 0 : 1 // nobody grabs a file without a bird
    this.#bounds.getCenter(this.#proxy.position)
    this.#bounds.getSize(this.#proxy.scale).multiplyScalar(GRIP).clampScalar(SMALLEST, Infinity)
  }
}
