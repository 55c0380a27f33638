import type { Object3D } from 'three'

// All things are on layer 0, and some on others too. The main camera sees 0, 1, 3 and 6.

/** No frame and no glow of windows covers it. */
export const FOREGROUND_LAYER = 1
/** It has outlines of its own, and windows that may glow. */
export const BUILDING_LAYER = 2
/** The posed bird when it shows its feathers: it has left layer 0, and with it that layer's light. */
export const SILHOUETTE_LAYER = 3
/** It keeps its outline where only pigeons have one. */
export const PIGEON_EDGE_LAYER = 4

/** It is saved by itself. */
export const ALONE_LAYER = 5

/** Letters that stand out, and soft lights. They are only here, and have no outlines. */
export const LETTER_LAYER = 6

export function enableLayers(object: Object3D, ...layers: number[]): void {
  object.traverse((part) => {
    for (const layer of layers) part.layers.enable(layer)
  })
}
