import { Mesh, type Object3D, Raycaster, type Scene, type Vector3 } from 'three'
import { acceleratedRaycast, MeshBVH } from 'three-mesh-bvh'
import { isMesh } from '@/core/threeKinds'
import type { DragMark } from '../elements/dragging'

/** A thing under the mouse, and where it was touched. */
export interface Grip extends DragMark {
  readonly point: Vector3
}

/** Finds what the mouse can take. What has been made draggable, it finds by itself. */
export class Picker {
  readonly raycaster = new Raycaster()
  /** Anew once something has come or gone. */
  #meshes: readonly Mesh[] | undefined

  constructor(readonly scene: Scene) {
    this.raycaster.firstHitOnly = true
  }

  /** What is hidden can be taken too, but nothing behind it is out of reach. */
  pick(): Grip | undefined {
    this.#meshes ??= this.#collect()
    const grips = this.raycaster
      .intersectObjects(this.#meshes as Mesh[], false)
      .map(({ object, point }) => ({ ...(object.userData as DragMark), point }))
    return grips.find(({ dragParent }) => isShown(dragParent)) ?? grips[0]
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

/** In place of the mesh's own: it doesn't ask every triangle. The tree grows when the mouse first comes by. */
function raycastTree(this: Mesh, ...[raycaster, hits]: Parameters<Mesh['raycast']>): void {
  this.geometry.boundsTree ??= new MeshBVH(this.geometry, { indirect: true }) // leaves the shape as it is
  acceleratedRaycast.call(this, raycaster, hits)
}
