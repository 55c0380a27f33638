import type { Object3D } from 'three'

// Objects are on layer 0 unless stated otherwise, and some on others too. The main camera sees 0, 1, 3 and 6.

/** Objects that cover the picture's frame and the glow of windows. */
export const FOREGROUND_LAYER = 1
/** Buildings. They have outlines of their own, and windows that may glow. */
export const BUILDING_LAYER = 2
/** The posed bird when it shows its feathers. It is not on layer 0 then. */
export const SILHOUETTE_LAYER = 3
/** Pigeons. They keep their outlines when `sceneEdgesPigeonsOnly` removes those of other objects. */
export const PIGEON_EDGE_LAYER = 4

/** Objects that are just being saved without all others. */
export const ALONE_LAYER = 5

/** Letters with depth, soft lights and halos. They are on no other layer, and have no outlines. */
export const LETTER_LAYER = 6

export function enableLayers(object: Object3D, ...layers: number[]): void {
  object.traverse((part) => {
    for (const layer of layers) part.layers.enable(layer)
  })
}
