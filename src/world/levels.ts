import { GameConstants } from '@/core/GameConstants'

/** World height of the ground planes while nobody dives: just beneath the tiles' own ground at −300. */
export const TERRAIN_HEIGHT = -305
/** The same in the city's container. */
export const TERRAIN_LEVEL_Y = TERRAIN_HEIGHT - GameConstants.SCENE.GROUND_LEVEL_OFFSET
/** Of streets in the city's container: a little above the tiles' own ground. */
export const STREET_LEVEL_Y = GameConstants.SCENE.GROUND_LEVEL_OFFSET + 2

/** When to draw what stands on the ground: after the roads, which would cover its foot. */
export const ORDER_ON_ROADS = 200
