/** File in the asset tree with the part of New York behind the start menu. Every build for computers carries it. */
export const TITLE_TILE = 'tiles/nyc-final/optimized/14_4825_6157.glb'
