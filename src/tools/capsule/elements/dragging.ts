import type { Object3D } from 'three'
import { isMesh } from '@/core/threeKinds'

export type DragType = 'sign' | 'cityscape' | 'tree' | 'pigeonSilhouette' | 'flyingPigeon' | 'pole' | 'pole2'

/** Stands in the `userData` of each mesh that the mouse can take hold of. */
export interface DragMark {
  readonly dragType: DragType
  /** What moves then: place and turn are its own. */
  readonly dragParent: Object3D
}

export function makeDraggable(handle: Object3D, dragType: DragType, dragParent: Object3D): void {
  handle.traverse((part) => {
    if (isMesh(part)) part.userData = { dragType, dragParent } satisfies DragMark
  })
}
