import { GameConstants } from '@/core/GameConstants'

/** World height of the ground planes while no dive raises the city. It is just below the tiles' own ground at −300. */
export const TERRAIN_HEIGHT = -305
/** Height of the ground planes in the city's container. */
export const TERRAIN_LEVEL_Y = TERRAIN_HEIGHT - GameConstants.SCENE.GROUND_LEVEL_OFFSET
/** Height of streets in the city's container, a little above the tiles' own ground. */
export const STREET_LEVEL_Y = GameConstants.SCENE.GROUND_LEVEL_OFFSET + 2

/**
 * `renderOrder` of the ground planes. They are drawn after the houses, which hide most of them, and before the roads,
 * which write no depth.
 */
export const ORDER_BELOW_ROADS = 50

/**
 * `renderOrder` of objects on the ground. They are drawn after the roads, which would otherwise cover their lower ends.
 */
export const ORDER_ON_ROADS = 200
