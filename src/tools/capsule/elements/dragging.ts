import type { Object3D } from 'three'
import { isMesh } from '@/core/threeKinds'

export type DragType = 'sign' | 'cityscape' | 'tree' | 'pigeonSilhouette' | 'flyingPigeon' | 'pole' | 'pole2'

/** Marks a mesh by which the mouse can drag an element. It is stored in the mesh's `userData`. */
export interface DragMark {
  readonly dragType: DragType
  /** The object that the mouse moves, turns and resizes. */
  readonly dragParent: Object3D
}

export function makeDraggable(handle: Object3D, dragType: DragType, dragParent: Object3D): void {
  handle.traverse((part) => {
    if (isMesh(part)) part.userData = { dragType, dragParent } satisfies DragMark
  })
}
