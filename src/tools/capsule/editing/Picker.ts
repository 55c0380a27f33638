import { Mesh, type Object3D, Raycaster, type Scene, type Vector3 } from 'three'
import { acceleratedRaycast, MeshBVH } from 'three-mesh-bvh'
import { isMesh } from '@/core/threeKinds'
import type { DragMark } from '../elements/dragging'

/** A draggable element under the mouse, and the point where the mouse touches it. */
export interface Hit extends DragMark {
  readonly point: Vector3
}

/** Finds the draggable element under the mouse. `makeDraggable` marks these elements. */
export class Picker {
  readonly raycaster = new Raycaster()
  /** The draggable meshes of the scene. Collected again after an object was added or removed. */
  #meshes: readonly Mesh[] | undefined

  constructor(readonly scene: Scene) {
    this.raycaster.firstHitOnly = true
  }

  /** Returns the nearest visible element, or if there is none the nearest hidden one, which can be dragged too. */
  pick(): Hit | undefined {
    this.#meshes ??= this.#collect()
    const hits = this.raycaster
      .intersectObjects(this.#meshes as Mesh[], false)
      .map(({ object, point }) => ({ ...(object.userData as DragMark), point }))
    return hits.find(({ dragParent }) => isShown(dragParent)) ?? hits[0]
  }

  #collect(): Mesh[] {
    const meshes: Mesh[] = []
    this.scene.traverse((object) => {
      object.addEventListener('childadded', this.#forget)
      object.addEventListener('childremoved', this.#forget)
      if (!isMesh(object) || !object.userData.dragType) return
      meshes.push(object)
      if (object.raycast === Mesh.prototype.raycast) object.raycast = raycastTree
    })
    return meshes
  }

  readonly #forget = (): void => {
    this.#meshes = undefined
  }
}

function isShown(thing: Object3D): boolean {
  return thing.visible && (!thing.parent || isShown(thing.parent))
}

/** Replaces the `raycast` of a mesh, which tests every triangle. The search tree is built on first use. */
function raycastTree(this: Mesh, ...[raycaster, hits]: Parameters<Mesh['raycast']>): void {
  this.geometry.boundsTree ??= new MeshBVH(this.geometry, { indirect: true }) // keeps the order of the triangles
  acceleratedRaycast.call(this, raycaster, hits)
}
