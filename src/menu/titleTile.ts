/** Of the asset tree: the part of New York that stands behind the start menu. Every build for computers carries it. */
export const TITLE_TILE = 'tiles/nyc-final/optimized/14_4825_6157.glb'
